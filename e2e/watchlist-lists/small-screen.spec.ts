/*
 * Uses the app at 360 by 640 pixels with its large font class, and checks that buttons stay wholly
 * in view and that long texts don't stretch the layout.
 */
import { expect, screen, tap, test } from '../app'
import { choose, rows, showList } from './steps'

test.use({ viewport: { width: 360, height: 640 } })

test('with the large font on a small screen, nothing is covered or pushed out', async ({
  signedIn: page,
}) => {
  await page.evaluate(() => document.body.classList.add('fontsize-lg'))
  await rows(page).first().click()
  for (const name of ['Buy', 'Sell'])
    await expect(page.getByRole('button', { name, exact: true }).first()).toBeInViewport({ ratio: 1 })
  await tap(page, 'MY STOCKS')

  await showList(page, 'F&O')
  const title = screen(page).getByRole('heading', { level: 1 }).first()
  // Measured while the short name F&O is shown, as the height that the longest name tried below
  // must keep.
  const { height } = (await title.boundingBox())!
  await choose(page, 'Rename watchlist')
  const field = page.getByLabel('Name', { exact: true })
  await field.fill('banks')
  await tap(page, 'Rename')
  await expect(field).toHaveAccessibleDescription(/^Looks like this watchlist already exists/)
  await expect(page.locator('ion-toast')).toHaveCount(0)

  await field.fill('W'.repeat(20))
  await tap(page, 'Rename')
  await expect(title).toHaveText('W'.repeat(20))
  expect((await title.boundingBox())!.height).toBe(height)

  await choose(page, 'Share watchlist')
  await tap(page, 'Zolt')
  // Lengthens the shown address by 2000 characters without a break, which must not push Cancel out
  // of view.
  await page.getByText(/https?:\/\//).evaluate((link) => link.append('x'.repeat(2000)))
  await expect(page.getByRole('button', { name: 'Cancel' })).toBeInViewport({ ratio: 1 })
})
