/*
 * Drives the markets screen in a browser and checks what a user sees there: sections that load
 * when reached, an embedded outside page, news, an event calendar, a filtered price feed and live
 * index prices. openMarkets is the way in for these tests, and section and sectionTab then find a
 * region or a tab by its exact name on the current screen. Trouble is arranged through
 * broker.cause or page.route before the step whose request it concerns. The expectations on
 * locators retry until they hold, while values read once into a variable need the page to have
 * settled first.
 */
import type { Page } from '@playwright/test'
import { back, begin, expect, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'

/**
 * The count of one waits for the screen that was left to go. While two screens are in the page, a
 * locator built on screen(page) can match in both, and a click on it would fail or hit the wrong
 * one.
 */
async function openMarkets(page: Page) {
  await screen(page).getByRole('link', { name: 'Market' }).click()
  await expect(screen(page).getByRole('heading', { name: 'Markets' })).toBeVisible()
  await expect(screen(page)).toHaveCount(1)
}
/**
 * Exact matching is why 'News' finds the tab but not the region, whose full name is 'News &
 * Announcements'.
 */
const section = (page: Page, name: string) => screen(page).getByRole('region', { name, exact: true })
const sectionTab = (page: Page, name: string) => screen(page).getByRole('tab', { name, exact: true })

test('sections load when they are reached, and a tab leads to its section however late the others come', async ({
  page,
  broker,
}) => {
  const late = ['GetHotPursuitData', 'GetMarketEventData', 'nfo/watchlist', 'v1/scripmaster']
  for (const call of late) await broker.cause('fault', { call, delay: 1500 })
  const asked: string[] = []
  // Notes the matching fragment of a request each time one goes out, so a call made twice would
  // appear twice and break the comparison at the end of the test.
  page.on('request', (request) => asked.push(...late.filter((call) => request.url().includes(call))))
  await begin(page)
  // Requests made while the app starts do not count. The array is emptied in place because the
  // listener keeps pushing to this same array.
  asked.length = 0
  await openMarkets(page)
  await expect(section(page, 'Indices').getByRole('article').first()).toContainText(/\d\.\d\d/)
  await expect(section(page, 'IPO').getByRole('listitem').first()).toContainText('Application No.')
  // Checked once, without a retry. The two sections above must be filled by then, or an empty list
  // would prove nothing.
  expect(asked).toEqual([])

  await sectionTab(page, 'OFS').click()
  await expect(section(page, 'OFS').getByRole('listitem')).toHaveCount(3)
  // Sections that fill 1.5 seconds late can change the height of the page, and the chosen section
  // must still be in view afterwards.
  await expect(section(page, 'OFS').getByRole('listitem').last()).toBeInViewport()
  await expect(sectionTab(page, 'OFS')).toHaveAttribute('aria-selected', 'true')
  // The order of the requests is not fixed, so both sides are sorted. Equality then means that
  // each of the four calls went out exactly once.
  expect(asked.sort()).toEqual(late.sort())
  await sectionTab(page, 'News').click()
  await expect(section(page, 'News & Announcements').getByRole('heading').first()).toBeInViewport()
  await expectAccessible(page, 'markets')
})

test("an outside page of the broker's that can't be reached says so, and is shown once it can", async ({
  page,
  broker,
}) => {
  await broker.cause('sections', { count: 1 })
  await page.route('https://calendar.example/', (route) => route.abort())
  await begin(page)
  await openMarkets(page)
  const learn = section(page, 'Learn with Zolt Practice')
  await expect(learn).toContainText('The page could not be loaded.')
  // The aborting handler makes way for one that answers with a small page before 'Try again' is
  // tapped, so the retry is served from here.
  await page.unroute('https://calendar.example/')
  await page.route('https://calendar.example/', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<p>Holidays</p>' }),
  )
  await tap(learn, 'Try again')
  await learn.locator('iframe').scrollIntoViewIfNeeded()
  await expect(learn.frameLocator('iframe').getByText('Holidays')).toBeVisible()
})

test('a headline is read, and its scrip opens at the price', async ({ signedIn: page }) => {
  await openMarkets(page)
  await sectionTab(page, 'News').click()
  const news = section(page, 'News & Announcements').locator('.z-rows').getByRole('button')
  const [headline, price] = [news.first(), news.nth(1)]
  // Read before anything is clicked: the locator resolves anew on each use, and this row is no
  // longer on the current screen once the scrip has opened.
  const symbol = await price.locator('b').textContent()
  await headline.click()
  await expect(sheet(page).getByRole('heading', { name: 'Other News' })).toBeVisible()
  await back(page)
  // The price button lies under the article's sheet, so the sheet has to be gone before the click.
  await expect(sheet(page)).toHaveCount(0)
  await price.click()
  await expect(screen(page).getByRole('heading', { name: symbol! })).toBeVisible()
})

test('the company of an event can be traded from the calendar', async ({ signedIn: page }) => {
  await openMarkets(page)
  await sectionTab(page, 'Events').click()
  await tap(section(page, 'Events'), 'Next month')
  await section(page, 'Events').locator('.z-day.has').first().click()
  await section(page, 'Events').getByRole('listitem').first().getByRole('button').click()
  await expect(sheet(page)).toContainText(/\d\.\d\d/)
  await tap(sheet(page), 'Buy')
  await expect(screen(page).getByRole('heading', { name: /^Buy / })).toBeVisible()
  await expect(sheet(page)).toHaveCount(0)
})

test('a filter of the live price feed is kept for its exchange', async ({ signedIn: page, broker }) => {
  await openMarkets(page)
  // Used twice: once to set the filter, and once to see what the feed shows when it is entered
  // again.
  const open = async () => {
    await section(page, 'Vis Trel').getByRole('button', { name: 'Vis Trel Click' }).click()
    await expect(screen(page).getByRole('heading', { name: 'Vis Trel', level: 1 })).toBeVisible()
    // The rows of the screen below would pass for those of the feed.
    await expect(screen(page)).toHaveCount(1)
  }
  await open()
  await screen(page).getByRole('radio', { name: 'BSE' }).click()
  await tap(page, 'Filter')
  await sheet(page).getByRole('button', { name: 'Indices/Sector' }).click()
  await page.getByRole('radio', { name: 'BSE OIL & GAS' }).click()
  await tap(page, 'Apply')
  await expect(screen(page).getByText('BSE OIL & GAS')).toBeVisible()
  await expect(screen(page).getByRole('listitem').first()).toBeVisible()
  await back(page)
  await expect(screen(page).getByRole('heading', { name: 'Markets' })).toBeVisible()
  await expect(screen(page)).toHaveCount(1)

  await open()
  // The filter was set for BSE, so the feed does not show it on opening. The row expected next
  // proves that the list has been filled.
  await expect(screen(page).getByText('BSE OIL & GAS')).toBeHidden()
  await expect(screen(page).getByRole('listitem').first()).toBeVisible()
  // The single failure is used up by the switch to BSE, so 'Try again' succeeds. The filter has to
  // outlast the failed load as well.
  await broker.cause('fault', { call: 'visTrelData', status: 500, times: 1 })
  await screen(page).getByRole('radio', { name: 'BSE' }).click()
  await expect(screen(page).getByText('No information available')).toBeVisible()
  await tap(page, 'Try again')
  await expect(screen(page).getByRole('listitem').first()).toBeVisible()
  await expect(screen(page).getByText('BSE OIL & GAS')).toBeVisible()
})

test('index prices move on after the broadcast has broken off', async ({ signedIn: page, broker }) => {
  await openMarkets(page)
  const nifty = section(page, 'Indices').getByRole('article').first().locator('strong')
  await expect(nifty).toContainText(/\d\.\d\d/)
  await broker.cause('drop', { userId: 'ZOLT01', socket: 'broadcast' })
  // Read after the drop, so that a price change from before the break is not taken for the one
  // awaited below.
  const before = (await nifty.textContent())!
  await expect(nifty).not.toHaveText(before)
})
