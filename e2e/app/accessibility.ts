import { expect, type Page } from '@playwright/test'
import axe from 'axe-core'

/** Zoom is switched off on purpose; the app has a large-font setting instead. */
const allowedRules = ['meta-viewport']
/** Each sheet has a header and a footer. Screen readers stay in the topmost, but these rules count all. */
const rulesOfOneSheet = [
  'landmark-no-duplicate-banner',
  'landmark-no-duplicate-contentinfo',
  'landmark-unique',
]

/** Runs axe-core on what is in view, and fails with the rule and the elements of each violation. */
export async function expectAccessible(page: Page, screenName: string) {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source)
  const hasSeveralSheets = (await page.locator('ion-modal.show-modal').count()) > 1
  const violations = await page.evaluate(
    async (allowed) => {
      // Contrast measured during a transition would be wrong. Spinners never finish, so they are not waited for.
      // Toasts move inside their shadow roots, which the document's own list leaves out.
      const toasts = () => [...document.querySelectorAll('ion-toast')]
      const isMoving = () =>
        [document, ...toasts().flatMap(({ shadowRoot }) => shadowRoot ?? [])]
          .flatMap((root) => root.getAnimations())
          .some((one) => one.playState === 'running' && one.effect?.getComputedTiming().endTime !== Infinity)
      // Two screens are in view from before a transition begins until it has ended.
      const inView = 'ion-router-outlet > .ion-page:not(.ion-page-hidden)'
      while (isMoving() || document.querySelectorAll(inView).length > 1)
        await new Promise(requestAnimationFrame)
      // One whose time ends during the check goes at once instead of fading.
      for (const toast of toasts()) toast.animated = false

      const rules = Object.fromEntries(allowed.map((id) => [id, { enabled: false }]))
      const checker = (window as unknown as { axe: typeof axe }).axe
      const { violations } = await checker.run(document, { rules, resultTypes: ['violations'] })
      return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html.slice(0, 160)}`))
    },
    [...allowedRules, ...(hasSeveralSheets ? rulesOfOneSheet : [])],
  )
  expect.soft(violations, `Accessibility of: ${screenName}`).toEqual([])
}
