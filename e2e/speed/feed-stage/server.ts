/*
 * Builds the stage's page, serves it on a local port and answers WebSocket upgrades on that same
 * port. The page names its number of scrips in the socket's path, and a timer then streams
 * compressed touchlines to it until the stream is ended or the stage closed. The timer and the
 * count of sent updates are shared by all connections, so only the latest one is streamed to.
 */
import { fileURLToPath } from 'node:url'
import { build, preview } from 'vite'
import { WebSocketServer } from 'ws'
import {
  binaryBody,
  binaryTouchline,
  compressedFrame,
  plainFrame,
} from '../../../src/feed/testing/fake-server'
import { close, perMessage, priceOf, scripOf } from './updates'

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))

function touchline(update: number, scrips: number) {
  // The price depends on the round alone: with 500 scrips, update 1234 belongs to round 2.
  const last = priceOf(Math.floor(update / scrips))
  // A second for every few updates: more of them than the feed may remember.
  const updated = 1435482903 + (update >> 2)
  return binaryTouchline({
    segment: 1,
    token: scripOf(update, scrips),
    updated,
    traded: updated,
    last,
    locator: 100,
    bidQuantity: update % 977,
    bid: last - 5,
    offerQuantity: update % 811,
    offer: last + 5,
    open: close,
    high: close + 9000,
    low: close - 9000,
    close,
  })
}

/** Builds and serves the stage, with a broadcast server behind it that sends 2,000 updates a second. */
export async function openStage(outDir: string) {
  const config = {
    configFile: path('../../../vite.config.ts'),
    root: path('.'),
    publicDir: false as const,
    logLevel: 'error' as const,
    build: { outDir, emptyOutDir: true },
  }
  await build(config)
  // Port 0 lets the system pick a free one, which is why the address is read from resolvedUrls.
  const pages = await preview({ ...config, preview: { host: '127.0.0.1', port: 0, proxy: {} } })

  let stream: ReturnType<typeof setInterval> | undefined
  let sent = 0
  const sockets = new WebSocketServer({ noServer: true })
  pages.httpServer.on('upgrade', (request, line, head) =>
    sockets.handleUpgrade(request, line, head, (socket) => {
      // A path of /500 asks for 500 scrips. With /0 the socket opens but no stream starts.
      const scrips = Number(request.url.slice(1))
      const began = performance.now()
      // Whatever is asked, the server is there.
      socket.on('message', () => socket.send(plainFrame('66=|64=106')))
      socket.send(plainFrame('66=|64=103|76=1'))
      // A new connection stops the stream of the one before and counts from zero, so endStream
      // reports the updates of the latest page alone.
      clearInterval(stream)
      sent = 0
      if (!scrips) return
      stream = setInterval(() => {
        // Two updates are due per millisecond, measured from the connection and not from the last
        // tick, so a late timer catches up. After 25 ms 50 are due, and three messages bring the
        // count to 60.
        for (; sent < (performance.now() - began) * 2; sent += perMessage) {
          const updates = Array.from({ length: perMessage }, (_, at) => touchline(sent + at, scrips))
          socket.send(compressedFrame(binaryBody(...updates)))
        }
      }, 5)
    }),
  )
  return {
    url: pages.resolvedUrls!.local[0]!,
    /** Returns how many updates were sent. */
    endStream() {
      clearInterval(stream)
      return sent
    },
    close() {
      clearInterval(stream)
      // Sockets that stay open could hold up the closing of the server, so they are cut first.
      sockets.clients.forEach((socket) => socket.terminate())
      return pages.close()
    },
  }
}
