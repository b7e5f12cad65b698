import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { defineConfig } from '@playwright/test'

const chromium =
  process.env.CHROMIUM ??
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => ['chromium', 'chromium-browser', 'google-chrome'].map((name) => join(folder, name)))
    .find((file) => existsSync(file))

/** Found once; the workers read this file again and take it from their environment. */
const findPort = `require('net').createServer().listen(0, '127.0.0.1', function () {
  console.log(this.address().port)
  this.close()
})`
process.env.STAGE_PORT ??= execFileSync(process.execPath, ['-e', findPort], { encoding: 'utf8' }).trim()
const stagePort = Number(process.env.STAGE_PORT)

const vite = (command: string) =>
  `"${process.execPath}" node_modules/vite/bin/vite.js ${command} --bypass-lock --logLevel error --config e2e/ui/stage/vite.config.ts`

export default defineConfig({
  testDir: 'e2e',
  // Those called *.test.ts run in Node.
  testMatch: '**/*.spec.ts',
  // Each worker runs a browser and a practice broker.
  workers: '50%',
  // A road that passes only the second time is named by `npm test`.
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
    launchOptions: { executablePath: chromium },
  },
  projects: [
    // Screens and overlays by themselves, on a small stage of their own.
    { name: 'ui', testDir: 'e2e/ui', use: { baseURL: `http://127.0.0.1:${stagePort}` } },
    // Roads through the built app. Each worker starts a practice broker of its own, which serves it: `e2e/app`.
    { name: 'app', testIgnore: 'ui/**', timeout: 90_000, expect: { timeout: 20_000 } },
  ],
  webServer: {
    command: `${vite('build')} && ${vite('preview')} --host 127.0.0.1 --strictPort --port ${stagePort}`,
    port: stagePort,
    env: { VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true' },
  },
})
