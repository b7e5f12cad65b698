/*
 * Makes 20,000 made-up quotes, each derived from its update number alone, and packs them by
 * twenties into compressed frames. The same quotes can be written as binary touchlines or as text,
 * so both forms carry the same market and every call gives the same data.
 */
import { binaryBody, binaryTouchline, compressedFrame } from '../../../src/feed/testing/fake-server'

// Ten seconds of a busy market, as frames.

const scrips = 500
const perFrame = 20
export const updates = 20_000

/** No two updates are alike, and the clock goes on as at 2,000 a second. */
function quote(update: number) {
  // 7 and 500 share no factor, so any 500 updates in a row reach each scrip once: 0, 7, 14 and so
  // on.
  const scrip = (update * 7) % scrips
  const close = 20_000 + scrip * 615
  // From 1000 below the close to 999 above it, thus within high and low. Update 1 is scrip 7 with
  // a close of 24305, and its last is 24305 + 1919 - 1000 = 25224.
  const last = close + ((update * 7919) % 2000) - 1000
  const updated = 1435482903 + Math.floor(update / 2000)
  return {
    segment: 1,
    token: 2000 + scrip,
    updated,
    traded: updated - (update % 3),
    last,
    locator: 100,
    bidQuantity: update % 977,
    bid: last - 5,
    offerQuantity: update % 811,
    offer: last + 5,
    open: close + 35,
    high: close + 1000,
    low: close - 1000,
    close,
  }
}

function text(update: number) {
  const { token, last, bid, offer, bidQuantity, offerQuantity, open, high, low, close } = quote(update)
  // The updates span ten seconds, so the seconds run from 10 to 19 and keep two digits.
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

const bodies = {
  binary: (updates: number[]) => binaryBody(...updates.map((update) => binaryTouchline(quote(update)))),
  text: (updates: number[]) => updates.map(text).join('\x02'),
}

/** In Base64, for the way into a page. */
export const marketFrames = (form: keyof typeof bodies) =>
  Array.from({ length: updates / perFrame }, (_, frame) => {
    // Frame 3, for instance, holds updates 60 to 79.
    const inFrame = Array.from({ length: perFrame }, (_, at) => frame * perFrame + at)
    return compressedFrame(bodies[form](inFrame)).toString('base64')
  })
