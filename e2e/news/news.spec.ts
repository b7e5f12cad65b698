import { back, begin, expect, openMenu, screen, sheet, tap, test } from '../app'

test('news is read by scrip and by sector, and searched; the back key closes the article first', async ({
  page,
}) => {
  // The broker decides what its menu leads to.
  await page.route('**/dynamicmenu.json*', async (route) => {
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
  const search = screen(page).filter({ has: page.getByPlaceholder('Search news') })
  await search.getByPlaceholder('Search news').fill(text.slice(0, 12).toLowerCase())
  await search.getByRole('listitem').filter({ hasText: text }).getByRole('button').click()
  await expect(heading).toContainText(text.slice(0, 12))
})
