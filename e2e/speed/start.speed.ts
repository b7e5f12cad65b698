/*
 * Builds the empty page into a temporary folder, serves it from a second broker and times its
 * start against the app's. Each call of compare measures at full speed and four times slower, and
 * checks the ratio of the medians. It runs first at the sign-in and then, once logIn has changed
 * what the app starts with, at the M-PIN.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Page } from '@playwright/test'
import { build } from 'vite'
import { SCRIP_ONBOARD_DATE } from '@/core/constants/market/scrip-onboarding'
import { expect, logIn, screen, startBroker, test } from '../app'
import { firstScreenTime, watchFirstScreen } from '../app/first-screen'

// Compares the app's start with that of an empty page of the same libraries, built and served alike and opened in turns.

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))
/**
 * Odd, so that the median is a measured time: the eleventh of 21. One compare makes 2 × 21 × 2 =
 * 84 starts.
 */
const starts = 21

let folder: string
let empty: Awaited<ReturnType<typeof startBroker>>
test.beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'empty-page-'))
  await build({
    configFile: path('../../vite.config.ts'),
    root: path('empty-page'),
    publicDir: false,
    logLevel: 'error',
    build: { outDir: folder, emptyOutDir: true },
  })
  empty = await startBroker({ APP_DIR: folder })
})
test.afterAll(async () => {
  // The broker serves the folder, so it stops before the folder is removed.
  empty.stop()
  await rm(folder, { recursive: true })
})

/**
 * Times one start. The blank page comes first, so that tearing down the previous page is neither
 * slowed nor timed. The slowdown is set before the address is opened, and goto returns at the
 * commit, which leaves the waiting to firstScreenTime.
 */
async function start(page: Page, url: string, slowdown: number) {
  await page.goto('about:blank')
  await page.waitForTimeout(150) // until the previous page has been torn down
  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
  await page.goto(url, { waitUntil: 'commit' })
  const time = await firstScreenTime(page)
  await browser.detach()
  return time
}

const median = (times: number[]) => times.toSorted((one, other) => one - other)[times.length >> 1]!

test.use({ scripMaster: true })

test('with a stored configuration the app starts within twice the time of an empty page', async ({
  page,
  broker,
}) => {
  // Comes before the first navigation; start reads the result through firstScreenTime after each
  // later one.
  await watchFirstScreen(page)
  await page.goto('/')
  // A phone that has been used before: it has its configuration and its scrip master.
  for (const key of ['configurationCopy', SCRIP_ONBOARD_DATE])
    await page.waitForFunction((key) => localStorage.getItem(`zolt.${key}`), key)

  const compare = async (name: string) => {
    for (const slowdown of [1, 4]) {
      const times = { app: [] as number[], empty: [] as number[] }
      for (let turn = 0; turn < starts; turn++) {
        // The two take turns, so that a drift in the machine's speed reaches both medians.
        times.empty.push(await start(page, empty.url, slowdown))
        times.app.push(await start(page, broker.url, slowdown))
      }
      const [app, floor] = [median(times.app), median(times.empty)]
      const figures = `${app.toFixed(0)} ms, the empty page ${floor.toFixed(0)} ms: ${(app / floor).toFixed(2)} times`
      console.log(`${name}, ${slowdown > 1 ? 'four times slower' : 'at full speed'}: ${figures}`)
      // Soft, so that a miss at full speed still lets the slowed starts and the M-PIN be measured.
      expect.soft(app / floor).toBeLessThanOrEqual(2)
    }
  }
  await compare('sign-in')

  await logIn(page)
  // The login must be complete before the next start leaves this page.
  await expect(screen(page).getByText('Watchlist').first()).toBeVisible()
  await compare('M-PIN')
})
