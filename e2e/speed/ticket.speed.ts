import type { Locator, Page } from '@playwright/test'
import { back, expect, screen, test } from '../app'
import { cardButton, field, openCard, openTicket } from '../orderentry/ticket-steps'
import { compareOpening } from './opening'

test('the ticket opens within 1.5 times the opening of an empty screen', async ({ signedIn: page }) => {
  const ratio = await compareOpening(page, 'the ticket', {
    before: () => openCard(page, 'RELIANCE'),
    button: cardButton(page, 'RELIANCE', 'Buy'),
    ready: '.z-pair .z-control.step',
  })
  expect(ratio).toBeLessThanOrEqual(1.5)
})

/** A key falls anywhere within one frame, so the next frame has been drawn two frames' time later at most. */
const nextFrameMilliseconds = 2000 / 60
const digits = 100

/** Runs in the page: collects the milliseconds from each digit's key to the end of the frame that shows it. */
function watchDigits(input: HTMLInputElement) {
  const times: number[] = []
  input.addEventListener('keydown', ({ key, timeStamp }) => {
    if (!/\d/.test(key)) return
    const wanted = input.value + key
    requestAnimationFrame(function look() {
      if (input.value !== wanted) return void requestAnimationFrame(look)
      // A message posted in an animation frame arrives after that frame's layout and paint.
      const { port1, port2 } = new MessageChannel()
      port1.onmessage = () => times.push(performance.now() - timeStamp)
      port2.postMessage(null)
    })
  })
  return times
}

/** Types on a processor that is four times slower, and returns how many digits showed in the next frame. */
async function typeDigits(page: Page, name: string, input: Locator) {
  const browser = await page.context().newCDPSession(page)
  const watch = await input.evaluateHandle(watchDigits)
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  for (let typed = 0; typed < digits; typed += 4) {
    await input.fill('')
    await page.waitForTimeout(120)
    await page.keyboard.type('2815', { delay: 120 })
    await page.waitForFunction(([times, count]) => times.length === count, [watch, typed + 4] as const)
  }
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  const times = (await watch.jsonValue()).toSorted((a, b) => a - b)
  const inTime = times.filter((time) => time <= nextFrameMilliseconds).length
  const [median, high] = [times[49]!.toFixed(0), times[94]!.toFixed(0)]
  console.log(`${name}: ${inTime} of ${digits} in the next frame; median ${median} ms, 95th ${high} ms`)
  return inTime
}

test('beside a live depth, 95 of 100 typed digits show in the next frame', async ({ signedIn: page }) => {
  await page.evaluate(() => window.bench.addButton())
  await page.locator('#open-empty-screen').tap()
  await page.locator('#empty-screen').evaluate((empty) => empty.append(document.createElement('input')))
  await page.evaluate(() => window.bench.settled())
  await typeDigits(page, 'a bare field', page.locator('#empty-screen input'))
  await back(page)

  await openTicket(page, 'RELIANCE')
  const bids = screen(page).getByRole('table', { name: 'Bids' })
  const before = await bids.textContent()
  const counts = [
    await typeDigits(page, 'the quantity', field(page, 'Quantity')),
    await typeDigits(page, 'the limit', field(page, 'Limit')),
  ]
  await expect(bids).not.toHaveText(before!)
  expect(Math.min(...counts)).toBeGreaterThanOrEqual(95)
})
