// Times the opening of a screen or sheet beside that of an empty screen:
//
//   test('the ticket opens quickly', async ({ signedIn: page }) => {
//     const ratio = await compareOpening(page, 'ticket', { button: page.getByText('Buy'), ready: '#quantity' })
//     expect(ratio).toBeLessThanOrEqual(1.5)
//   })
import type { Locator, Page } from '@playwright/test'
import { back, expect } from '../app'

export interface Opening {
  /** What is tapped. */
  button: Locator
  /** The CSS selector of an element that is in view once the screen has its content. */
  ready: string
  /** What that element has to show, such as `/\d/` for a price. */
  text?: RegExp
  /** Runs before each tap and is not timed: it may open the sheet that holds the button. */
  before?: () => Promise<unknown>
}

/** Milliseconds from the tap to the end of a frame. */
export interface OpeningTimes {
  /** The first frame that shows the content, which may still be sliding in. */
  drawn: number
  /** The first frame in which the content also takes touches. */
  usable: number
}

/** Runs in the page. The result is wrapped so that `evaluateHandle` returns before the tap. */
function watchNextTap({ ready, text }: Pick<Opening, 'ready' | 'text'>) {
  const shown = () =>
    [...document.querySelectorAll(ready)].filter(
      (one) => one.checkVisibility({ opacityProperty: true }) && (!text || text.test(one.textContent)),
    )
  const takesTouches = (element: Element) => {
    const { x, y, width, height } = element.getBoundingClientRect()
    const touched = document.elementFromPoint(x + width / 2, y + height / 2)
    return element.closest('.ion-page')!.contains(touched)
  }
  // The screen that is being left may have such an element too.
  const old = new Set(shown())
  const content = () => shown().find((one) => !old.has(one))

  async function measure(): Promise<OpeningTimes> {
    const tap = await new Promise<Event>((resolve) =>
      addEventListener('click', resolve, { capture: true, once: true }),
    )
    // A timer set in an animation frame fires after that frame's layout and paint.
    const frameEnd = () =>
      new Promise<number>((resolve) => setTimeout(() => resolve(performance.now() - tap.timeStamp)))
    let drawn: Promise<number> | undefined
    while (performance.now() - tap.timeStamp < 20_000) {
      await new Promise(requestAnimationFrame)
      const element = content()
      if (!element) continue
      drawn ??= frameEnd()
      if (takesTouches(element)) return { usable: await frameEnd(), drawn: await drawn }
    }
    throw new Error(`"${ready}" did not become usable.`)
  }
  return { times: measure(), isClosed: () => !content() }
}

/** Opens the screen once, times that, and closes it again with the back key. */
export async function timeOpening(
  page: Page,
  { button, ready, text, before }: Opening,
): Promise<OpeningTimes> {
  await before?.()
  await button.tap({ trial: true })
  const watch = await page.evaluateHandle(watchNextTap, { ready, text })
  await button.tap()
  const times = await watch.evaluate(({ times }) => times)
  await page.evaluate(() => window.bench.settled())
  await back(page)
  await expect.poll(() => watch.evaluate(({ isClosed }) => isClosed())).toBe(true)
  await page.evaluate(() => window.bench.settled())
  await watch.dispose()
  return times
}

/** The floor: an empty screen, opened over whichever screen is in view. */
export const emptyScreen = (page: Page): Opening => ({
  before: () => page.evaluate(() => window.bench.addButton()),
  button: page.locator('#open-empty-screen'),
  ready: '#empty-screen',
})

const rounds = 11

/**
 * Opens the empty screen and the given one in turns, prints the median times, and returns the ratio of the times
 * until they are usable. The first opening of each, which loads its code, is not counted.
 */
export async function compareOpening(page: Page, name: string, opening: Opening) {
  const [floors, screens]: [OpeningTimes[], OpeningTimes[]] = [[], []]
  for (let round = 0; round <= rounds; round++) {
    floors.push(await timeOpening(page, emptyScreen(page)))
    screens.push(await timeOpening(page, opening))
  }
  const [floor, screen] = [medians(floors.slice(1)), medians(screens.slice(1))]
  const ratio = screen.usable / floor.usable
  console.log(`${name}: ${describe(screen)}; the empty screen: ${describe(floor)}; ${ratio.toFixed(2)} times`)
  return ratio
}

function medians(all: OpeningTimes[]): OpeningTimes {
  const median = (kind: keyof OpeningTimes) =>
    all.map((times) => times[kind]).sort((one, other) => one - other)[all.length >> 1]!
  return { drawn: median('drawn'), usable: median('usable') }
}

const describe = ({ drawn, usable }: OpeningTimes) =>
  `drawn after ${drawn.toFixed(0)} ms, usable after ${usable.toFixed(0)} ms`
