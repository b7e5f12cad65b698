/*
 * Serves one page with a line chart of a scrip's closing prices since the start of the day. The
 * handler turns the query into an instrument, the candles into a list of numbers, and writes that
 * list into a script which draws it in the browser. Once loaded, the page asks the frame around it
 * for prices by message; a usable one joins the list and the whole line is drawn again.
 */
import { clock } from '../clock'
import { instruments } from '../market/instruments'
import { dayStart, prices } from '../market/prices'
import { page, pageAt, scriptValue } from './page'

/** Draws the points, and every price that the app hands over to the frame in which this page stands. */
const script = (
  points: readonly number[],
  isLight: boolean,
) => `<canvas id="chart" style="width: 100%; height: 60vh"></canvas>
<script>
const code = 'chartiq-bCast', points = ${scriptValue(points)}, canvas = document.getElementById('chart')
document.body.style.background = '${isLight ? '#fff' : '#111'}'
document.body.style.color = '${isLight ? '#222' : '#eee'}'
function draw() {
  const pen = canvas.getContext('2d'), low = Math.min(...points), high = Math.max(...points)
  // A new size empties the canvas.
  canvas.width = canvas.clientWidth
  canvas.height = canvas.clientHeight
  pen.strokeStyle = '#3a7bd5'
  pen.lineWidth = 2
  points.forEach((price, i) =>
    pen.lineTo((i / (points.length - 1 || 1)) * canvas.width, canvas.height * (0.95 - (0.9 * (price - low)) / (high - low || 1))))
  pen.stroke()
}
addEventListener('resize', draw)
addEventListener('message', ({ data }) => {
  const price = data && data.messageCode === code && data.data ? Number(data.data.LTP) : 0
  if (price) draw(points.push(price))
})
if (parent !== window) parent.postMessage({ messageCode: code }, '*')
draw()
</script>`

export const routes = [
  /** The day of one scrip so far; the segment is the app's own number. */
  pageAt('chart', ({ query }) => {
    const instrument = instruments.find(query.mktsegid ?? '', query.tkn ?? '')
    if (!instrument) return page('Chart', '<p>There is no such scrip.</p>')
    const closes = prices
      .history(instrument, dayStart(clock.now()), clock.now(), 120_000)
      .map(({ close }) => close)
    // The last price is added even when the history is empty, so the script has at least one point
    // to scale by. A single point makes both divisors fall back to 1 and lands at the left edge,
    // at 95% of the height.
    return page(
      query.source ? `${instrument.sSymbol} (${query.source})` : instrument.sSymbol,
      script([...closes, prices.last(instrument)], query.theme === 'd'),
    )
  }),
]
