import { execFileSync } from 'node:child_process'
import { defineConfig } from '@playwright/test'
import type { WorkerFixtures } from './e2e/phone'
import { findChromium } from './scripts/setup.mjs'

/** A free port is chosen once: the workers load this file again and inherit it through their environment. */
const findPort = `require('net').createServer().listen(0, '127.0.0.1', function () {
  console.log(this.address().port)
  this.close()
})`
process.env.HARNESS_PORT ??= execFileSync(process.execPath, ['-e', findPort], { encoding: 'utf8' }).trim()
const harnessPort = Number(process.env.HARNESS_PORT)

const vite = (command: string) =>
  `"${process.execPath}" node_modules/vite/bin/vite.js ${command} --bypass-lock --logLevel error --config e2e/ui/harness/vite.config.ts`

export default defineConfig<object, WorkerFixtures>({
  testDir: 'e2e',
  // The *.test.ts files of e2e/ are run by Vitest.
  testMatch: '**/*.spec.ts',
  // Each worker runs a browser and a practice broker, which together keep a little more than one processor busy.
  workers: '75%',
  // `npm test` lists the tests that passed only on the retry.
  retries: process.env.CI ? 1 : 0,
  forbidOnly: Boolean(process.env.CI),
  fullyParallel: true,
  reporter: [
    ['list'],
    ['json', { outputFile: process.env.PLAYWRIGHT_JSON_OUTPUT_NAME ?? '.practice/e2e.json' }],
  ],
  outputDir: '.practice/e2e',
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    // The app compares the broker's Indian dates with the phone's midnight.
    timezoneId: 'Asia/Kolkata',
    trace: 'on-first-retry',
    launchOptions: { executablePath: findChromium() },
  },
  projects: [
    // The release build on a phone's bridge, one phone for each system. See e2e/phone/index.ts.
    // Their tests run one after the other, so they begin first: at the end the other workers would wait for them.
    ...(['android', 'ios'] as const).map((system) => ({
      name: system,
      testDir: 'e2e/phone',
      fullyParallel: false,
      timeout: 60_000,
      expect: { timeout: 15_000 },
      use: { system },
    })),
    // The screen stack and the overlays without the app, on the page of e2e/ui/harness.
    { name: 'ui', testDir: 'e2e/ui', use: { baseURL: `http://127.0.0.1:${harnessPort}` } },
    // The built app, served by each worker's own practice broker. See e2e/app/index.ts.
    { name: 'app', testIgnore: ['ui/**', 'phone/**'], timeout: 90_000, expect: { timeout: 20_000 } },
  ],
  webServer: {
    command: `${vite('build')} && ${vite('preview')} --host 127.0.0.1 --strictPort --port ${harnessPort}`,
    port: harnessPort,
    env: { VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true' },
  },
})
