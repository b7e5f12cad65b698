import type { Page } from '@playwright/test'

const mark = 'first screen'

/** From now on each start of this page notes the frame in which a field is first drawn, ready to type. */
export const watchFirstScreen = (page: Page) =>
  page.addInitScript((mark) => {
    const look = () => {
      const field = document.querySelector('.ion-page:not(.ion-page-invisible) > ion-content.hydrated input')
      // When this frame has been laid out and painted.
      if (field) setTimeout(() => performance.mark(mark))
      else requestAnimationFrame(look)
    }
    requestAnimationFrame(look)
  }, mark)

/** Milliseconds from the beginning of the start. */
export async function firstScreenStands(page: Page) {
  const time = await page.waitForFunction((mark) => performance.getEntriesByName(mark)[0]?.startTime, mark)
  return (await time.jsonValue())!
}
