/*
 * Makes the search fail in three places: at the first request, after a change of tab, and while
 * more hits are loaded. Each time the failure must be shown as such, and Try again must bring the
 * hits. The faults are set just before the step that runs into them.
 */
import { expect, screen, tap, test } from '../app'
import { openSearch } from './steps'

test('a failing gateway is not "no matches", and a failed page is not the end of the list', async ({
  signedIn: page,
  broker,
}) => {
  const box = screen(page).getByRole('searchbox')
  const hits = screen(page).locator('.hit .z-name')
  const failure = screen(page).getByText('Error in searching contracts')
  await openSearch(page)

  await broker.cause('fault', { call: 'getScripLookUp', status: 503 })
  await box.fill('maruti')
  await expect(failure).toBeVisible()
  await expect(screen(page).getByText('No matches found')).toHaveCount(0)
  await broker.cause('faults/clear')
  await tap(screen(page), 'Try again')
  await expect(hits.first()).toHaveText(/^MARUTI/)

  // Here the gateway does answer, with status 200, but the body reports a refusal. The app must
  // not take that for an empty result.
  const refusal = { status: 200, body: { status: false }, encrypted: true }
  await broker.cause('fault', { call: '/0/1000/true', ...refusal, times: 1 })
  await screen(page).getByRole('tab', { name: 'Futures' }).click()
  await expect(screen(page).getByText('kindly try again or contact administrator.')).toBeVisible()
  await tap(screen(page), 'Try again')
  await expect(screen(page).getByRole('listitem').first()).toContainText('MARUTI')

  await broker.cause('fault', { call: '/25/25/true', status: 503 })
  await box.fill('itc')
  await expect(hits.first()).toHaveText(/^ITC/)
  // Loading more hits can move the end of the list, so scrolling is repeated until the failure is
  // in view.
  await expect(async () => {
    await screen(page)
      .locator('ion-content')
      .evaluate((content: HTMLIonContentElement) => content.scrollToBottom())
    await expect(failure).toBeInViewport({ timeout: 500 })
  }).toPass()
  const lastHit = (await hits.last().textContent())!
  await broker.cause('faults/clear')
  // The wait for the response is set up together with the tap, so a quick answer is not missed.
  await Promise.all([page.waitForResponse('**/25/25/true'), tap(screen(page), 'Try again')])
  await expect(failure).toHaveCount(0)
  // A different last hit proves that the list has grown, not just that the message has gone.
  await expect(hits.last()).not.toHaveText(lastHit)
})
