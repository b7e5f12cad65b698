import type { Page } from '@playwright/test'
import { expect, logIn, screen, test } from '../app'

/** Signs in and opens the search of the tab bar. Answers the addresses that the searches ask of the gateway. */
async function openSearch(page: Page) {
  const asked: string[] = []
  page.on('request', (request) => {
    if (request.url().includes('/getScripLookUp/')) asked.push(request.url())
  })
  await page.goto('/')
  await logIn(page)
  await page.getByRole('button', { name: 'Search' }).last().click()
  await expect(screen(page).getByRole('searchbox')).toBeFocused()
  return asked
}

const masterIsThere = (page: Page) =>
  page.waitForFunction(() => localStorage.getItem('zolt.SCRIP_ONBOARD_BUILD') !== null)

const hits = (page: Page) => screen(page).locator('.z-rows .z-name')

const texts = [
  ['rel', /^RELAXO/],
  ['bajaj-auto', /^BAJAJ-AUTO/],
  ['m&m', /^M&M/],
  ['nifty 25', /^NIFTY.*25\d\d\d/],
  ['banknifty 48000 ce', /^BANKNIFTY.*48000 CE/],
  ['usdinr', /^USDINR/],
  ['gold', /^GOLD/],
  ['infy fut', /^INFY.*FUT/],
] as const

test('what is typed stands among the first hits, from the phone and from the gateway', async ({
  page,
  broker,
}) => {
  // Sixteen searches, each after a pause in typing.
  test.slow()
  const asked = await openSearch(page)
  await masterIsThere(page)
  const box = screen(page).getByRole('searchbox')
  const search = async () => {
    const found: string[][] = []
    for (const [text, first] of texts) {
      await box.fill(text)
      await expect(hits(page).first()).toHaveText(first)
      found.push((await hits(page).allTextContents()).slice(0, 8))
    }
    return found
  }
  const onPhone = await search()
  expect(asked).toEqual([])
  await broker.cause('switch', { name: 'SQLITE_OFF', userId: 'ZOLT01' })
  await page.waitForTimeout(300)
  expect(await search()).toEqual(onPhone)
  expect(asked.length).toBeGreaterThanOrEqual(texts.length)

  await box.fill('x'.repeat(100))
  await expect(screen(page).getByText('No matches found')).toBeVisible()
  await box.fill('')
  await expect(screen(page).getByText('Trending')).toBeVisible()
})

test('a download that is cut off begins anew at the next start; until then the gateway answers', async ({
  page,
  broker,
}) => {
  test.slow()
  await broker.cause('fault', { call: 'SM.zip', delay: 60_000, times: 1 })
  const asked = await openSearch(page)
  await screen(page).getByRole('searchbox').fill('reliance')
  await expect(hits(page).first()).toHaveText(/^RELIANCE/)
  expect(asked.length).toBeGreaterThan(0)

  await page.reload()
  await masterIsThere(page)
})

test('a download that fails is made good at the login', async ({ page, broker }) => {
  test.slow()
  await broker.cause('fault', { call: 'SM.zip', status: 503, times: 1 })
  await openSearch(page)
  await masterIsThere(page)
  expect(await page.evaluate(() => localStorage.getItem('zolt.SCRIP_ONBOARD_STATE'))).not.toContain('FAILED')
})

test('each tab has hits of its own, and an option leads to its chain', async ({ page }) => {
  await openSearch(page)
  await masterIsThere(page)
  const view = screen(page)
  await view.getByRole('searchbox').fill('gold')
  await view.getByRole('tab', { name: 'Commodity' }).click()
  await expect(hits(page).first()).toHaveText(/^GOLD.*FUT/)
  await view.getByRole('tab', { name: 'Futures' }).click()
  await expect(view.getByText(/^\*\d+ Expiries available till/).first()).toBeVisible()
  await view.getByRole('tab', { name: 'Options' }).click()
  await view.getByRole('button', { name: 'Option Chain' }).first().click()
  await expect(view.getByRole('tab', { name: 'Options' })).toBeHidden()
})

test('scrips from the search are in the watchlist once it is saved', async ({ page }) => {
  await page.goto('/')
  await logIn(page)
  await screen(page).getByRole('button', { name: 'Add', exact: true }).click()
  const view = screen(page)
  await view.getByRole('searchbox').fill('wipro')
  await view.getByRole('button', { name: 'Add WIPRO' }).first().click()
  await view.getByRole('button', { name: 'Done' }).click()
  await expect(screen(page).locator('.z-row', { hasText: 'WIPRO' })).toHaveCount(1)
})
