// Tests of the release build as it runs on a phone: see `phone.ts`. They cover only what no browser test can see: what
// the phone's plugins answer, its bars over the page, its notifications and its single thread. Everything else belongs
// into the browser tests.
import { join } from 'node:path'
import { test as base } from '@playwright/test'
import { build, findChromium, releaseSettings } from '../../scripts/setup.mjs'
import { fixedDay, startBroker, type Broker } from '../app/broker'
import { screen } from '../app/steps'
import type { System } from './native-page'
import { Phone } from './phone'
import { secureBroker } from './secure-broker'

export { expect } from '@playwright/test'

/** Each system has its own when no build is named: both begin at the same time. */
async function releaseBuild(system: System) {
  if (process.env.RELEASE_DIR) return process.env.RELEASE_DIR
  const folder = join('.practice', `release-${system}`)
  const { code, output } = await build(folder, ['--mode', 'release'], releaseSettings)
  if (code !== 0) throw new Error(`The release build has failed:\n${output}`)
  return folder
}

interface Fixtures {
  /** A phone on which ZOLT01 has signed in. */
  phone: Phone
}
export interface WorkerFixtures {
  system: System
  broker: Broker
  /** The phone as it comes out of the box, and as each test finds it. */
  ownPhone: Phone
}

export const test = base.extend<Fixtures, WorkerFixtures>({
  system: ['android', { option: true, scope: 'worker' }],
  broker: [
    async ({}, use) => {
      const broker = await startBroker()
      await broker.cause('reset', { time: fixedDay })
      await broker.cause('setting', { key: 'APP_SQLITE_DB', value: 'false' })
      await use(broker)
      broker.stop()
    },
    { scope: 'worker' },
  ],
  ownPhone: [
    async ({ playwright, broker, system }, use) => {
      const [folder, port] = await Promise.all([releaseBuild(system), secureBroker(broker.url)])
      const browser = await playwright.chromium.launch({
        executablePath: findChromium(),
        args: ['--ignore-certificate-errors', `--host-resolver-rules=MAP broker.example 127.0.0.1:${port}`],
      })
      const phone = new Phone(system, broker, browser, folder)
      await use(phone)
      await phone.end()
      await browser.close()
    },
    { scope: 'worker', timeout: 120_000 },
  ],
  phone: async ({ ownPhone: phone }, use) => {
    phone.faults.length = 0
    const isKnown = phone.stored.has('savedUser_ZOLT01')
    await phone.start()
    await (isKnown ? enter : signIn)(phone)
    await use(phone)
    base.expect(phone.faults, 'errors in the page, and calls that the phone does not know').toEqual([])
  },
})

/** The login on a phone that knows the user. Ends on the watchlist. */
export async function enter({ page }: Phone) {
  await screen(page).getByText('RELIANCE').first().waitFor()
}

/** The full login on a phone that knows nobody. Ends on the watchlist. */
export async function signIn(phone: Phone) {
  const { page } = phone
  await page.getByLabel('User ID').fill('ZOLT01')
  await page.getByLabel('Password', { exact: true }).fill('Practice@1')
  await page.getByRole('button', { name: 'Login', exact: true }).click()
  await screen(page).getByLabel('OTP', { exact: true }).fill('123456')
  await screen(page).getByRole('button', { name: 'Verify' }).click()
  await screen(page).getByText('RELIANCE').first().waitFor()
}
