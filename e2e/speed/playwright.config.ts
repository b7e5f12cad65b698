import { defineConfig } from '@playwright/test'
import endToEnd from '../../playwright.config'

/** The benchmarks: one at a time and without tracing, which would distort them. */
export default defineConfig({
  testMatch: '*.speed.ts',
  workers: 1,
  timeout: 300_000,
  expect: { timeout: 20_000 },
  reporter: 'list',
  outputDir: '../../.practice/speed',
  use: { ...endToEnd.use, trace: 'off' },
})
