import { fileURLToPath } from 'node:url'
import type { Page } from '@playwright/test'
import type * as Fflate from 'fflate'

// The floor for scrolling: a page without any framework that reuses 24 rows, fed by the same broadcast as the app.

interface Recording {
  url: string
  /** The app's logon and subscriptions, as it sent them. */
  requests: number[][]
}

declare global {
  interface Window {
    fflate: typeof Fflate
    /** How many touchlines the bare page has read. */
    bareUpdates: number
  }
}

/** Records what the app sends on its latest broadcast socket. Call it before the login. */
export function recordBroadcast(page: Page) {
  const recording: Recording = { url: '', requests: [] }
  page.on('websocket', (socket) => {
    if (!socket.url().includes('/broadcast')) return
    const requests: number[][] = []
    Object.assign(recording, { url: socket.url(), requests })
    socket.on('framesent', ({ payload }) => requests.push([...Buffer.from(payload)]))
  })
  return recording
}

const html = `<!doctype html>
<meta name="viewport" content="width=device-width, initial-scale=1" />
<style>
  body { margin: 0; font: 14px/1.4 sans-serif; font-variant-numeric: tabular-nums; }
  main { position: fixed; inset: 105px 0 53px; overflow-y: auto; background: #fff; }
  ul { position: relative; margin: 0; }
  li { position: absolute; left: 0; right: 0; box-sizing: border-box; height: 60px; padding: 10px 16px;
    display: grid; grid-template-columns: 1fr auto; border-top: 1px solid #e5e6ed; contain: strict; }
  li > :nth-child(even) { text-align: right; }
  .up { color: green; } .down { color: red; }
</style>
<main><ul>${'<li><b>-</b><span>-</span><small>Company</small><small>-</small></li>'.repeat(24)}</ul></main>`

/** Runs in the page. */
function runList({ url, requests, scrips }: Recording & { scrips: number }) {
  const rowHeight = 60
  const scroller = document.querySelector('main')!
  const rows = [...document.querySelectorAll('li')]
  document.querySelector('ul')!.style.height = `${scrips * rowHeight}px`

  const quotes: { name: string; last: number; close: number }[] = []
  const places = new Map<string, number>()
  window.bareUpdates = 0
  function update(name: string, last: number, close: number) {
    if (!places.has(name)) places.set(name, places.size)
    quotes[places.get(name)!] = { name, last, close }
    window.bareUpdates++
  }

  const out = new Uint8Array(1024 * 1024)
  const latin1 = new TextDecoder('latin1')
  const socket = new WebSocket(url)
  socket.binaryType = 'arraybuffer'
  socket.onopen = () => requests.forEach((request) => socket.send(Uint8Array.from(request)))
  // The practice broker sends one frame per message.
  socket.onmessage = ({ data }: MessageEvent<ArrayBuffer>) => {
    const frame = new Uint8Array(data)
    const body =
      frame[0] === 5 ? window.fflate.inflateSync(frame.subarray(8, -4), { out }) : frame.subarray(6)
    const text = latin1.decode(body)
    const view = new DataView(body.buffer, body.byteOffset)
    for (let at = text.indexOf('|50='); at >= 0; at = text.indexOf('|50=', at + 68)) {
      const field = (offset: number) => view.getInt32(at + 4 + offset, true)
      update(`${field(0)} ${field(4)}`, field(16), field(48))
    }
    for (const [, segment, token, last, close] of text.matchAll(
      /\|64=202\|1=(\d+)\|2=(\d+).*?\|12=(\d+).*?\|28=(\d+)/g,
    ))
      update(`${segment} ${token}`, Number(last), Number(close))
  }

  const shown: { index?: number; quote?: unknown }[] = rows.map(() => ({}))
  const write = (cell: Element, text: string) => {
    if (cell.firstChild!.nodeValue !== text) cell.firstChild!.nodeValue = text
  }
  requestAnimationFrame(function draw() {
    requestAnimationFrame(draw)
    const first = Math.max(0, Math.min(scrips - rows.length, Math.floor(scroller.scrollTop / rowHeight) - 6))
    for (let index = first; index < first + rows.length; index++) {
      const slot = index % rows.length
      // A list that subscribes only to the rows in view has fewer quotes than rows.
      const quote = quotes[index % quotes.length]
      const before = shown[slot]!
      if (!quote || (before.index === index && before.quote === quote)) continue
      Object.assign(before, { index, quote })
      const { style, children } = rows[slot]!
      const moved = quote.last - quote.close
      style.top = `${index * rowHeight}px`
      write(children[0]!, quote.name)
      write(children[1]!, (quote.last / 100).toFixed(2))
      write(children[3]!, `${(moved / 100).toFixed(2)} (${((100 * moved) / quote.close).toFixed(2)}%)`)
      children[3]!.className = moved < 0 ? 'down' : 'up'
    }
  })
}

/** Opens the bare page, which repeats the app's requests and so receives the same quotes. */
export async function openBareList(page: Page, recording: Recording, scrips: number) {
  const replay = { url: recording.url, requests: [...recording.requests], scrips }
  // A real response from the broker's origin, so that the page may open a socket to it.
  await page.goto('/control/log')
  await page.setContent(html)
  await page.addScriptTag({
    path: fileURLToPath(new URL('../../node_modules/fflate/umd/index.js', import.meta.url)),
  })
  await page.evaluate(runList, replay)
}
