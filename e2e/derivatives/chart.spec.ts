/*
 * Follows a chart from its opening to an order or an option chain, once with the app's own chart
 * and once with an outside page in a frame. The app's chart is read through its `aria-label`,
 * which names the scrip and the range shown. The outside one is judged by its heading and by the
 * messages that reach it.
 */
import { back, begin, expect, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { heading } from '../watchlist/steps'

test('a share is charted by day and by year, bought, and still on show afterwards', async ({
  signedIn: page,
  broker,
}) => {
  // Fails a single call, so the first look at 'Historic' shows the error and the retry gets its
  // data.
  await broker.cause('fault', { call: 'getHistoricChartData', status: 500, times: 1 })
  await page.getByText('RELIANCE').first().click()
  // The sheet has a card of each scrip.
  await sheet(page).getByRole('button', { name: 'Chart', exact: true }).first().click()
  const view = screen(page)
  const chart = view.getByRole('figure')
  // The time of day in the label tells that the chart opens on a single day's trades.
  await expect(chart).toHaveAttribute('aria-label', /^RELIANCE: from [\d,.]+ on .*\d\d:\d\d to /)
  await view.getByRole('radio', { name: 'Historic' }).click()
  await expect(view.getByText('Unable to show chart data')).toBeVisible()
  await tap(view, /Try again|Retry/)
  await tap(view, '5D')
  await sheet(page).getByRole('radio', { name: '1Y' }).click()
  await tap(view, 'Candle')
  await sheet(page).getByRole('radio', { name: 'Area' }).click()
  const aYear = await chart.getAttribute('aria-label')
  await expectAccessible(page, 'chart')

  await tap(view, 'Buy')
  await expect(heading(page)).toContainText('Buy RELIANCE')
  await back(page)
  // The same label means that the year was kept while the ticket was open.
  await expect(chart).toHaveAttribute('aria-label', aYear!)
  await expect(view.getByRole('button', { name: 'Area' })).toBeVisible()
})

test("an outside chart gets the index's trades; an added index is charted, and has its options", async ({
  page,
  broker,
}) => {
  await broker.cause('setting', { key: 'APP_CHART_URL', value: '{http}/pages/chart?' })
  await begin(page)
  await tap(page, /^NIFTY 50/)
  await tap(screen(page), 'Chart')
  const frame = page.frameLocator('iframe').last()
  await expect(frame.getByRole('heading', { name: 'NIFTY 50' })).toBeVisible()
  // Not awaited here: the promise settles with the first message to reach the frame after the
  // listener is in place.
  const received = frame
    .locator('body')
    .evaluate(
      () =>
        new Promise<unknown>((resolve) =>
          addEventListener('message', ({ data }) => resolve((data as { data: unknown }).data)),
        ),
    )
  // Other fields of the message are ignored; the token ties the trade to the index.
  expect(await received).toMatchObject({
    Scrip: { Token: 26000 },
    LTP: expect.stringMatching(/^\d/) as unknown,
  })

  await tap(page, 'Add an index')
  await screen(page).getByText('NIFTY IT', { exact: true }).click()
  await expect(page.frameLocator('iframe').last().getByRole('heading', { name: 'NIFTY IT' })).toBeVisible()
  await expect(screen(page).getByRole('button', { name: 'NIFTY IT' })).toHaveAttribute('aria-pressed', 'true')
  await screen(page).getByRole('button', { name: 'SENSEX' }).click()
  await tap(page, 'Options')
  // The leading 7 is expected of SENSEX, so the chain has to follow the index pressed last.
  await expect(screen(page).getByRole('button', { name: /^Spot Price: 7/ })).toBeVisible()
})
