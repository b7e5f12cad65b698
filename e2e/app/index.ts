import { spawn } from 'node:child_process'
import { fileURLToPath } from 'node:url'
import { expect, test as base, type Page } from '@playwright/test'

/** A practice broker of its own for each worker: roads that run side by side don't meet. */
interface Broker {
  url: string
  /** Causes what is rare: `broker.cause('expire', { userId: 'ZOLT01' })`; `sandbox/README.md` lists what there is. */
  cause(what: string, fields?: object): Promise<void>
}

/** `env` is for one that serves another folder than the built app: `{ APP_DIR }`. */
export async function startBroker(env: Record<string, string> = {}): Promise<Broker & { stop(): void }> {
  const child = spawn(process.execPath, ['node_modules/tsx/dist/cli.mjs', 'sandbox/main.ts'], {
    cwd: fileURLToPath(new URL('../..', import.meta.url)),
    env: { ...process.env, ...env, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const url = await new Promise<string>((resolve, reject) => {
    child.stdout.on('data', (data: Buffer) => {
      const [address] = /http:\/\/127\.0\.0\.1:\d+/.exec(String(data)) ?? []
      if (address) resolve(address)
    })
    child.on('exit', () => reject(new Error('The practice broker could not start.')))
  })
  return {
    url,
    async cause(what, fields = {}) {
      const body = JSON.stringify(fields)
      const headers = { 'content-type': 'application/json' }
      const reply = await fetch(`${url}/control/${what}`, { method: 'POST', headers, body })
      if (!reply.ok) throw new Error(`The practice broker refuses "${what}": ${await reply.text()}`)
    },
    stop: () => child.kill(),
  }
}

const guided = new WeakSet<Page>()

/** A newcomer is shown around the watchlist; whoever walks a road knows his way. */
async function skipTour(page: Page) {
  if (guided.has(page)) return
  guided.add(page)
  const close = page.getByRole('button', { name: 'End tour' })
  // The tour ends by itself when another screen opens meanwhile.
  await page.addLocatorHandler(close, () => close.click({ timeout: 5000 }).catch(() => {}))
}

/** For roads through the whole app, with the practice broker behind it as it comes out of the box. */
export const test = base.extend<{ freshBroker: void }, { broker: Broker }>({
  broker: [
    async ({}, use) => {
      const broker = await startBroker()
      await use(broker)
      broker.stop()
    },
    { scope: 'worker' },
  ],
  baseURL: ({ broker }, use) => use(broker.url),
  page: async ({ page }, use) => {
    await skipTour(page)
    await use(page)
  },
  freshBroker: [
    async ({ broker }, use) => {
      await broker.cause('reset')
      await use()
    },
    { auto: true },
  ],
})

export { expect }

const otp = '123456'

/** From the sign-in screen to the client's first screen. */
export async function logIn(page: Page, userId = 'ZOLT01', password = 'Practice@1') {
  await skipTour(page)
  await page.getByLabel('User ID').fill(userId)
  await page.getByLabel('Password', { exact: true }).fill(password)
  await page.getByRole('button', { name: 'Login', exact: true }).click()
  await typeOtp(page)
}

export async function typeOtp(page: Page) {
  const view = screen(page)
  await view.getByLabel('OTP', { exact: true }).fill(otp)
  await view.getByRole('button', { name: 'Verify' }).click()
}

/** The screen in view: those below it stay in the page, hidden. */
export const screen = (page: Page) => page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)')

/** Opens the side menu, as a finger from the edge does. It refuses where the app does not offer it. */
export const openMenu = (page: Page) =>
  expect.poll(() => page.evaluate(() => document.querySelector('ion-menu')!.open())).toBe(true)
