/*
 * Reads market news as a user would, from the news screen to an article in a sheet and on to a
 * related one, then by sector and through the search. The second test scrolls a long article by
 * dragging and checks that it can return to its top. Texts are read from the page and compared
 * later, so neither test depends on particular headlines except for the one on Infosys.
 */
import { back, begin, expect, openMenu, screen, sheet, tap, test } from '../app'
import { drag } from '../ui/drag'

test('news is read by scrip and by sector, and searched; the back key closes the article first', async ({
  page,
}) => {
  // The broker decides what its menu leads to.
  await page.route('**/dynamicmenu.json*', async (route) => {
    // The real menu is fetched and a single target changed, so the other entries stay as the
    // broker sends them.
    const menu = (await (await route.fetch()).json()) as { displayName: string; menuUrl: string }[]
    menu.find(({ displayName }) => displayName === 'Branches')!.menuUrl = '/marketnews'
    await route.fulfill({ json: menu })
  })
  await begin(page)
  await openMenu(page)
  await tap(page, 'Branches')
  const view = screen(page)
  await view.getByRole('group', { name: '1 of' }).getByRole('button').click()
  const heading = sheet(page).locator('article h2')
  const first = await heading.textContent()
  await sheet(page)
    .getByRole('listitem')
    .filter({ hasText: 'Capital Market News' })
    .first()
    .getByRole('button')
    .click()
  await expect(heading).not.toHaveText(first!)
  await back(page)
  await expect(sheet(page)).toBeHidden()

  await view.getByRole('tab', { name: 'News', exact: true }).click()
  await expect(view.getByText('Sector:')).toBeVisible()
  const headline = view.getByRole('listitem').getByRole('button').first()
  const text = (await headline.textContent())!
  await tap(page, 'Search news')
  // The screen beneath may still be in the page, so the search screen is picked by its own field.
  const search = screen(page).filter({ has: page.getByPlaceholder('Search news') })
  // Twelve lower-case characters are enough to show that the search takes part of a headline and
  // ignores case.
  await search.getByPlaceholder('Search news').fill(text.slice(0, 12).toLowerCase())
  await search.getByRole('listitem').filter({ hasText: text }).getByRole('button').click()
  await expect(heading).toContainText(text.slice(0, 12))
})

test('a long article scrolls down, and up again', async ({ signedIn: page }) => {
  await screen(page).getByRole('link', { name: 'Market' }).click()
  await tap(page, 'Search news')
  await page.getByPlaceholder('Search news').fill('a')
  await tap(page, /^Infosys/)
  await tap(sheet(page), 'Show more')
  // Measured from the top of the window, so it turns negative once the start of the article has
  // scrolled out of view.
  const top = async () => (await sheet(page).locator('article').boundingBox())?.y
  const start = await top()
  await drag(page, [180, 700], [180, 300])
  await expect.poll(top).toBeLessThan(0)
  // Several times: right after the first drag, the sheet itself would ignore another one.
  await expect(async () => {
    // Each try drags down 150 pixels, less than the 400 dragged up before, and tries repeat until
    // the article is exactly where it began.
    await drag(page, [180, 300], [180, 450])
    await expect.poll(top, { timeout: 1000 }).toBe(start)
  }).toPass()
})
