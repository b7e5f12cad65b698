// How to write an end-to-end test:
//
//   import { expect, tap, test } from '../app'
//
//   test('the filter opens', async ({ signedIn: page }) => {
//     await tap(page, 'Sort and filter')
//     await expect(page.getByRole('button', { name: 'Apply' })).toBeVisible()
//   })
//
// - `signedIn` is the page on ZOLT01's landing screen. To prepare the broker first, or for another user, take
//   `{ page, broker }` and call `begin(page, 'ZOLT02')`. `logIn` is the full login, for tests that are about it.
// - Every test gets a new device and a broker in its initial state; `await newDevice()` opens a second device.
// - Both begin on one fixed day. `DAY="2028-02-29 15:10" npm run e2e` plays the tests on another one, but for those
//   that need a certain day and say so: `test.use({ day: '2025-06-27 11:00' })`.
// - The scrip master is not downloaded (the gateway does the searches) and no tour is shown, unless the test asks:
//   `test.use({ scripMaster: true })`, `test.use({ tours: true })`.
// - An uncaught script error in any page fails the test.
// - Wait for what the user would see, never for a fixed time. Test variants on the page class, not here.
import type { BrowserContext, Page } from '@playwright/test'
import { indianMoment } from '../../sandbox/clock'
import { test as base } from '../script-errors'
import { shiftDate } from '../shift-date'
import { fixedDay, startBroker, type Broker } from './broker'
import { begin } from './steps'

export { expect } from '@playwright/test'
export * from './broker'
export * from './steps'

/** A screen that gets a tour adds its name here. */
const tourNames = [
  'watchlist',
  'transactions',
  'fundsmain',
  'netposition',
  'indexview',
  'indicesticker',
  'scripinfo',
]

/** Marks the tours as seen for every user. They begin at no fixed moment, and cover the screen. */
const skipTours = (context: BrowserContext) =>
  context.addInitScript((names) => {
    const { getItem } = Storage.prototype
    Storage.prototype.getItem = function (key) {
      return key.startsWith('zolt.toursSeen_')
        ? JSON.stringify(JSON.stringify(names))
        : getItem.call(this, key)
    }
  }, tourNames)

export interface Options {
  scripMaster: boolean
  tours: boolean
  /** When the test begins, in Indian time. */
  day: string
}

interface Fixtures {
  /** How far broker and pages are from the machine's clock. */
  shift: number
  broker: Broker
  signedIn: Page
  newDevice: () => Promise<Page>
}

export const test = base.extend<Options & Fixtures, { workerBroker: Broker }>({
  scripMaster: [false, { option: true }],
  tours: [false, { option: true }],
  day: [fixedDay, { option: true }],
  shift: ({ day }, use) => use(indianMoment(day) - Date.now()),

  // One broker per worker, so that tests that run in parallel share no state.
  workerBroker: [
    async ({}, use) => {
      const broker = await startBroker()
      await use(broker)
      broker.stop()
    },
    { scope: 'worker' },
  ],
  broker: async ({ workerBroker: broker, scripMaster, shift }, use) => {
    await broker.cause('reset', { time: Date.now() + shift })
    if (!scripMaster) await broker.cause('setting', { key: 'APP_SQLITE_DB', value: 'false' })
    await use(broker)
  },
  baseURL: ({ broker }, use) => use(broker.url),

  context: async ({ context, tours, shift }, use) => {
    await context.addInitScript(shiftDate, shift)
    if (!tours) await skipTours(context)
    await use(context)
  },
  signedIn: async ({ page }, use) => {
    await begin(page)
    await use(page)
  },
  newDevice: async ({ browser, tours, shift }, use) => {
    const contexts: BrowserContext[] = []
    await use(async () => {
      const context = await browser.newContext()
      contexts.push(context)
      await context.addInitScript(shiftDate, shift)
      if (!tours) await skipTours(context)
      return context.newPage()
    })
    await Promise.all(contexts.map((context) => context.close()))
  },
})
