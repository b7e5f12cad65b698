/*
 * Times how touchline frames become records published on `MTLRES`, once for a binary and once for
 * a text form of the same quotes. The frames of a form are built before its timing starts, and
 * both benchmarks read those same frames. One channel and one counter serve both forms, so a timed
 * run first sets the counter to zero and then compares it with the number of updates sent.
 */
import { bench, describe } from 'vitest'
import { inflateSync } from 'fflate'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { clsWebSocket } from './channel/web-socket'
import { binaryBody, binaryTouchline, compressedFrame } from './fake-server'

// From the bytes of a frame to published records, beside the floor: inflating the same frames and reading each byte.
// It may take four times as long.

const scrips = 500
/**
 * Must divide `updates`: a fraction of a frame would be cut off, and the published count would
 * fall short.
 */
const perFrame = 20
const updates = 20_000

/** No two updates are alike, and the clock goes on as at 2,000 a second. */
function quote(update: number) {
  // 7 and 500 have no common factor, so 500 updates in a row reach 500 different scrips, and no
  // scrip comes twice in a frame.
  const scrip = (update * 7) % scrips
  const close = 20_000 + scrip * 615
  // Stays from 1000 below to 999 above the close, so within `low` and `high`. Update 1 gives 7919
  // % 2000 - 1000 = 919.
  const last = close + ((update * 7919) % 2000) - 1000
  const updated = 1435482903 + Math.floor(update / 2000)
  return {
    ...{ segment: 1, token: 2000 + scrip, updated, traded: updated - (update % 3), last, locator: 100 },
    ...{ bidQuantity: update % 977, bid: last - 5, offerQuantity: update % 811, offer: last + 5 },
    ...{ open: close + 35, high: close + 1000, low: close - 1000, close },
  }
}

function text(update: number) {
  const { token, last, bid, offer, bidQuantity, offerQuantity, open, high, low, close } = quote(update)
  // The seconds run from 10 to 19 for 20,000 updates, so they keep two digits.
  const time = `2025-06-27 0915${10 + Math.floor(update / 2000)}`
  const [change, percent] = [(last - close) / 100, (100 * (last - close)) / close].map((one) =>
    one.toFixed(2),
  )
  return (
    `66=${time}|64=202|1=1|2=${token}|9=100|12=${last}|13=${update % 97}|14=${time}|15=${time}|16=${last + 3}` +
    `|17=${update * 991}|19=${bidQuantity}|20=${bid}|21=${offerQuantity}|22=${offer}|23=${812500 + update}` +
    `|24=${790100 - update}|25=${open}|26=${high}|27=${low}|28=${close}|32=${change}|33=${percent}` +
    `|36=${2 * high}|37=${low >> 1}|38=${(close * 0.009).toFixed(2)}-${(close * 0.011).toFixed(2)}|40=0|`
  )
}

const bodies: Record<string, (updates: number[]) => string> = {
  binary: (updates) => binaryBody(...updates.map((update) => binaryTouchline(quote(update)))),
  text: (updates) => updates.map(text).join(c.C_S_CHAR2),
}

let published = 0
g.pubsub.subscribe('MTLRES', ({ LTP }) => void (LTP && published++))
const channel = new clsWebSocket()
channel.onInitilize()

function sumOf(bytes: Uint8Array) {
  let sum = 0
  for (let at = 0; at < bytes.length; at++) sum += bytes[at]!
  return sum
}

for (const [form, bodyOf] of Object.entries(bodies))
  describe(`20,000 ${form} touchlines of 500 scrips, 20 to a frame`, () => {
    const frames = Array.from({ length: updates / perFrame }, (_, frame) => {
      const body = bodyOf(Array.from({ length: perFrame }, (_, at) => frame * perFrame + at))
      // The copy has a buffer of its own that holds just this frame, because the channel is handed
      // `frame.buffer`.
      return Uint8Array.from(compressedFrame(body))
    })
    const options = { time: 2000, throws: true }

    bench(
      'the floor',
      () => {
        // `inflateSync` takes bare deflate data, so the 8 bytes before it and the 4 after it are
        // left out.
        for (const frame of frames)
          if (!sumOf(inflateSync(frame.subarray(8, -4)))) throw new Error('No bytes.')
      },
      options,
    )
    bench(
      'published',
      async () => {
        published = 0
        for (const frame of frames) channel.onSocketDataReceive(frame.buffer)
        // Publishing that was put off to a microtask gets its turn before the count is checked.
        await new Promise((resolve) => setTimeout(resolve))
        if (published !== updates) throw new Error(`${published} of ${updates} were published.`)
      },
      options,
    )
  })
