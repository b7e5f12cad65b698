import type { Page } from '@playwright/test'

const mark = 'first screen'

/** Makes each later load of the page record the first frame that shows a usable input field. */
export const watchFirstScreen = (page: Page) =>
  page.addInitScript((mark) => {
    const look = () => {
      const field = document.querySelector('.ion-page:not(.ion-page-invisible) > ion-content.hydrated input')
      // The timer fires after this frame's layout and paint.
      if (field) setTimeout(() => performance.mark(mark))
      else requestAnimationFrame(look)
    }
    requestAnimationFrame(look)
  }, mark)

/** Returns the milliseconds from the start of the navigation to that frame. */
export async function firstScreenTime(page: Page) {
  const time = await page.waitForFunction((mark) => performance.getEntriesByName(mark)[0]?.startTime, mark)
  return (await time.jsonValue())!
}
