import { defineConfig } from '@playwright/test'
import roads from '../../playwright.config'

/** The measurements in a browser: one at a time, and nothing is recorded beside them. */
export default defineConfig({
  testMatch: '*.speed.ts',
  workers: 1,
  timeout: 300_000,
  expect: { timeout: 20_000 },
  reporter: 'list',
  outputDir: '../../.practice/speed',
  use: { ...roads.use, trace: 'off' },
})
