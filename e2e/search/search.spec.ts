/*
 * Compares the search on the device with the search at the gateway, and checks how the app moves
 * between the two. The requests that `gatewaySearches` records tell which of them did the work.
 * Further tests follow the hits through paging, the search history and adding to a list.
 */
import type { Page } from '@playwright/test'
import { back, begin, expect, screen, test } from '../app'
import { installedBuild, masterInstalled, openSearch } from './steps'

/** Returns a list that collects the search requests that the page sends to the gateway. */
function gatewaySearches(page: Page) {
  const urls: string[] = []
  page.on('request', (request) => {
    if (request.url().includes('/getScripLookUp/')) urls.push(request.url())
  })
  // The array keeps growing after it is returned, so a test reads its length at the moment that
  // matters.
  return urls
}

const type = (page: Page, text: string) => screen(page).getByRole('searchbox').fill(text)
const hits = (page: Page) => screen(page).locator('.hit .z-name')
const tab = (page: Page, name: string) => screen(page).getByRole('tab', { name }).click()

/** Search texts and their first hits. Shares of one series and exchange are sorted alphabetically. */
const texts: [string, ...RegExp[]][] = [
  ['rel', /^RELAXO/, /^RELIANCEEQ/],
  ['bajaj-auto', /^BAJAJ-AUTOEQ/, /^BAJAJ-AUTOA/, /^BAJAJ-AUTO.*FUT/],
  ['m&m', /^M&MEQ/, /^M&MA/, /^M&MFINEQ/],
  // A day of the month, or a strike.
  ['nifty 25', /^NIFTY(25|.* 25)/],
  ['banknifty 48000 ce', /^BANKNIFTY.* 48000 CE/],
  ['usdinr', /^USDINR.*FUT/],
  ['gold', /^GOLDBEES/],
  ['euro/rupee', /^EURINR.*FUT/],
]

test.describe('with the scrip master', () => {
  test.use({ scripMaster: true })

  test('the best matches come first, from the device and from the gateway alike', async ({
    page,
    broker,
  }) => {
    test.slow()
    const asked = gatewaySearches(page)
    await begin(page)
    await openSearch(page)
    await masterInstalled(page)
    const view = screen(page)
    // Runs the same searches each time and returns the first ten names of each result, so that two
    // runs can be compared as a whole.
    const search = async () => {
      const found: string[][] = []
      const note = async (...first: RegExp[]) => {
        // The place in the argument list is the place among the hits: for 'rel', hit 0 must be
        // RELAXO and hit 1 RELIANCEEQ. These checks wait, so the names are not read before the
        // expected hits are there.
        for (const [place, name] of first.entries()) await expect(hits(page).nth(place)).toHaveText(name)
        found.push((await hits(page).allTextContents()).slice(0, 10))
      }
      for (const [text, ...first] of texts) {
        await type(page, text)
        await note(...first)
      }
      // A tab limits the search to its market; the last word may be a prefix.
      for (const [text, name, first] of [
        ['usdi', 'Currency', /^USDINR.*FUT/],
        ['gol', 'Commodity', /^GOLD.*FUT/],
        ['gol', 'Equity', /^GOLD/],
      ] as const) {
        await type(page, text)
        await tab(page, name)
        await note(first)
      }
      await tab(page, 'Futures')
      await expect(view.getByText(/\*\d+ Expiries available till/).first()).toBeVisible()
      await tab(page, 'Options')
      await expect(view.getByRole('button', { name: 'Option Chain' }).first()).toBeVisible()

      await type(page, 'x'.repeat(100))
      await expect(view.getByText('No matches found')).toBeVisible()
      await type(page, '')
      await expect(view.getByText('Trending')).toBeVisible()
      return found
    }
    const onPhone = await search()
    // Not one request may have gone out so far, which shows that the device answered all of these
    // searches.
    expect(asked).toEqual([])
    await broker.cause('switch', { name: 'SQLITE_OFF', userId: 'ZOLT01' })
    // The switch need not take effect at once. The text is emptied and typed again so that a new
    // search starts, until one of them reaches the gateway.
    await expect(async () => {
      await type(page, '')
      await type(page, 'tcs')
      await expect.poll(() => asked.length, { timeout: 2000 }).toBeGreaterThan(0)
    }).toPass()
    // Order counts here: the gateway must return the same names in the same places as the device
    // did.
    expect(await search()).toEqual(onPhone)
    expect(asked.length).toBeGreaterThan(texts.length)
  })

  test('an interrupted or failed download is repeated; until then the gateway does the search', async ({
    page,
    broker,
  }) => {
    test.slow()
    // The first download is held up for a minute, so the search below runs while no scrip master
    // is installed.
    await broker.cause('fault', { call: 'SM.zip', delay: 60_000, times: 1 })
    const asked = gatewaySearches(page)
    await begin(page)
    await openSearch(page)
    await type(page, 'reliance')
    await expect(hits(page).first()).toHaveText(/^RELIANCE/)
    expect(asked.length).toBeGreaterThan(0)

    const state = () => page.evaluate(() => localStorage.getItem('zolt.SCRIP_ONBOARD_STATE'))
    // This route answers in the browser, so the repeated download fails whatever the broker would
    // send.
    await page.route('**/SM.zip', (route) => route.fulfill({ status: 503 }))
    // The reload interrupts the pending download. Listening starts alongside it, since the new
    // request may come early.
    await Promise.all([page.waitForResponse('**/SM.zip'), page.reload()])
    await expect.poll(state).toContain('FAILED')
    expect(await installedBuild(page)).toBeNull()

    await page.unroute('**/SM.zip')
    // Counting starts after the failed attempt, so the final 1 means that a single download was
    // enough to recover.
    let downloads = 0
    page.on('request', (request) => (downloads += Number(request.url().endsWith('SM.zip'))))
    await page.reload()
    await masterInstalled(page)
    expect([downloads, await state()]).toEqual([1, expect.not.stringContaining('FAILED')])
  })
})

test('hits load page by page with their prices, and the opened one is remembered', async ({ page }) => {
  test.slow()
  await begin(page)
  await openSearch(page)
  const view = screen(page)
  await type(page, 'infy')
  // The row with index 60 is not attached at first. Scrolling to the last hit is repeated, and
  // each round can bring more hits, until that row exists.
  const far = view.locator('li[data-index="60"]')
  await expect(async () => {
    await hits(page).last().scrollIntoViewIfNeeded({ timeout: 2000 })
    await expect(far).toBeAttached({ timeout: 300 })
  }).toPass({ intervals: [100] })
  await far.scrollIntoViewIfNeeded()
  await expect(far.locator('.z-price')).toHaveText(/\d/)

  await tab(page, 'Futures')
  await expect(view.locator('.contract').first()).toHaveText(/\d\.\d\d/)
  await tab(page, 'all')
  await hits(page).first().click()
  await expect(view.getByRole('tab', { name: 'Overview' })).toBeVisible()
  await expect(view).toHaveCount(1)
  await back(page)
  await view.getByRole('button', { name: 'Clear' }).click()
  await expect(view.getByText('Recently Searched')).toBeVisible()
  // An array demands exactly these hits, so the history must hold the opened share and nothing
  // else.
  await expect(hits(page)).toHaveText(['INFYEQ'])

  // No scrip has such a name.
  await type(page, 'savings fund')
  await tab(page, 'Mutual funds')
  await view
    .getByRole('button', { name: /^Add .*Gold Savings/ })
    .first()
    .click()
  await page.getByRole('radio', { name: 'MY FUNDS' }).click()
  await expect(page.getByText('Scheme(s) added.')).toBeVisible()
})

test('picks reach the watchlist only when they are saved, and survive a failed save', async ({
  signedIn: page,
  broker,
}) => {
  test.slow()
  const view = screen(page)
  const listed = view.locator('.z-row', { hasText: 'WIPRO' })
  // Picks the share and leaves by Back instead of Done, which makes the app ask; `choice` is the
  // answer to that question.
  const pickAndLeave = async (choice: string) => {
    await view.getByRole('button', { name: 'Add', exact: true }).click()
    await type(page, 'wipro')
    await view.getByRole('button', { name: 'Add WIPRO A BSE' }).click()
    await view.getByRole('button', { name: 'Back' }).click()
    await page.getByRole('button', { name: choice, exact: true }).click()
  }
  await pickAndLeave('No')
  // The search has to be gone first. While it is still open, a count of zero rows would say
  // nothing about the watchlist.
  await expect(view.getByRole('searchbox')).toHaveCount(0)
  await expect(listed).toHaveCount(0)

  await broker.cause('fault', { call: 'appsync', method: 'PUT', status: 500, times: 1 })
  await pickAndLeave('Yes')
  await expect(page.getByText('Something went wrong, Kindly Try Again')).toBeVisible()
  // The pick is not made again: Done saves what the failed attempt left in place, and the fault
  // was used up by that attempt.
  await view.getByRole('button', { name: 'Done' }).click()
  await expect(view.getByRole('searchbox')).toHaveCount(0)
  // Exactly one row may match, and it must be the BSE share that was picked.
  await expect(listed).toHaveText([/BSE/])
})
