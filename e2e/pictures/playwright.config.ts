import { defineConfig } from '@playwright/test'
import endToEnd from '../../playwright.config'

/** Takes the README's pictures: `npm run pictures`, after a change of the look. */
export default defineConfig({
  testMatch: 'readme.ts',
  workers: 1,
  reporter: 'list',
  outputDir: '../../.practice/pictures',
  use: { ...endToEnd.use, viewport: { width: 390, height: 780 }, trace: 'off' },
})
