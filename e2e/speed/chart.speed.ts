/*
 * Compares how smoothly the app's chart pans with the bare chart library on a second device, both
 * with thousands of candles. Each chart is zoomed in first and shown to move under a finger. Then
 * the two are dragged in turn while their frames are counted, at full speed and four times slower,
 * and the rates are divided.
 */
import { fileURLToPath } from 'node:url'
import type { Page } from '@playwright/test'
import type * as Library from 'lightweight-charts'
import { expect, screen, tap, test } from '../app'
import { countFrames, framesText } from './frames'

const candles = 5000

/** The floor: the chart library alone, with as many candles. */
async function openBareChart(page: Page) {
  await page.goto('/control/log')
  await page.setContent('<body style="margin: 0"><div id="chart" style="height: 100vh"></div>')
  await page.addScriptTag({
    path: fileURLToPath(
      new URL(
        '../../node_modules/lightweight-charts/dist/lightweight-charts.standalone.production.js',
        import.meta.url,
      ),
    ),
  })
  await page.evaluate((count) => {
    const { createChart, CandlestickSeries } = (window as unknown as { LightweightCharts: typeof Library })
      .LightweightCharts
    // By default the library keeps bars at least half a pixel apart, so 5,000 candles would need
    // 2,500 pixels. At 0.01 they need only 50, and fitContent can show them all on a narrow
    // screen.
    const chart = createChart(document.querySelector<HTMLElement>('#chart')!, {
      autoSize: true,
      timeScale: { minBarSpacing: 0.01 },
    })
    // A slow wave with a small fast one on top. Each candle closes at price(day + 1), which is
    // where the next one opens.
    const price = (day: number) => 2000 + 300 * Math.sin(day / 90) + 20 * Math.sin(day)
    chart.addSeries(CandlestickSeries).setData(
      Array.from({ length: count }, (_, day) => ({
        time: ((day + 1) * 86_400) as never,
        open: price(day),
        close: price(day + 1),
        high: Math.max(price(day), price(day + 1)) + 9,
        low: Math.min(price(day), price(day + 1)) - 9,
      })),
    )
    // The app shows the whole period at first.
    chart.timeScale().fitContent()
  }, candles)
}

/** A finger that moves to and fro over the chart, one step a frame, until `isDone`. */
async function drag(page: Page, isDone: (steps: number) => boolean) {
  const browser = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    browser.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x: 150, y: 400 })
  // The finger swings between x = 50 and x = 250, there and back in about 126 steps. Each move is
  // awaited before isDone is asked again, so the drag ends soon after the condition turns true.
  for (let step = 1; !isDone(step); step++)
    await touch('touchMove', { x: 150 + 100 * Math.sin(step / 20), y: 400 })
  await touch('touchEnd')
}

/** A chart that shows all of its candles can't be panned. */
async function zoomIn(page: Page) {
  await page.bringToFront()
  const browser = await page.context().newCDPSession(page)
  const gestureSourceType = 'touch'
  await browser.send('Input.synthesizePinchGesture', { x: 150, y: 400, scaleFactor: 4, gestureSourceType })
  // A clip from the middle of the chart, taken before and after the drag. Were both alike, the
  // measurement would count the frames of a chart that stands still.
  const picture = () => page.screenshot({ clip: { x: 20, y: 200, width: 250, height: 350 } })
  const before = await picture()
  // Twenty moves, which leave the finger near x = 234, well away from its start at 150.
  await drag(page, (steps) => steps > 20)
  expect(before.equals(await picture()), 'a drag moves the chart').toBe(false)
}

async function whilePanning(page: Page, slowdown: number) {
  await page.bringToFront()
  let isCounted = false
  // Not awaited here, because the drag has to run while the frames are counted. The flag is set in
  // finally, so a count that fails ends the drag as well.
  const counting = countFrames(page, { seconds: 4, slowdown }).finally(() => (isCounted = true))
  await drag(page, () => isCounted)
  return counting
}

test('a chart of 5,000 candles pans at the frame rate of the bare library', async ({
  signedIn: page,
  newDevice,
}) => {
  await page.getByText('RELIANCE').first().click()
  await page.getByRole('button', { name: 'Chart', exact: true }).first().click()
  await screen(page).getByRole('radio', { name: 'Historic' }).click()
  await tap(page, '5D')
  await page.getByRole('radio', { name: 'MAX' }).click()
  await expect(screen(page).getByRole('figure')).toHaveAttribute('aria-label', /from .* 20\d\d to/)
  const bare = await newDevice()
  await openBareChart(bare)
  await zoomIn(page)
  await zoomIn(bare)

  for (const slowdown of [1, 4]) {
    // The elements of the array are evaluated in order, so the second page is dragged only once
    // the first has finished.
    const [own, floor] = [await whilePanning(page, slowdown), await whilePanning(bare, slowdown)]
    console.log(`the chart, ${slowdown} times slower: ${framesText(own)}; bare library: ${framesText(floor)}`)
    // If the bare library reaches 60 frames a second, the app's chart needs at least 54.
    expect.soft(own.perSecond / floor.perSecond).toBeGreaterThanOrEqual(0.9)
  }
})
