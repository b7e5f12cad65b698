import { test as base, expect, type BrowserContext } from '@playwright/test'

/**
 * Playwright's `test`, failing on any uncaught exception or unhandled rejection in any page that the test opens.
 * A test that causes one on purpose takes it out of `scriptErrors`.
 */
export const test = base.extend<{ scriptErrors: string[] }>({
  scriptErrors: [
    async ({ browser }, use) => {
      const errors: string[] = []
      const watch = (context: BrowserContext) =>
        context.on('weberror', (event) => errors.push(event.error().stack || event.error().message))
      browser.on('context', watch)
      await use(errors)
      browser.off('context', watch)
      expect(errors, 'uncaught script errors').toEqual([])
    },
    { auto: true },
  ],
})

export { expect }
