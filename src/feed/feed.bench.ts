import { bench, describe } from 'vitest'
import { inflateSync } from 'fflate'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { commonMessages, dispatch } from './channel/dispatch'
import { FrameReader } from './channel/frames'
import { messagesOf } from './channel/message-texts'
import { binaryBody, binaryTouchline, compressedFrame } from './fake-server'

// From the bytes of a frame to published records, beside the floor: inflating the same frame and reading each byte.

const price = (scrip: number) => 200000 + ((scrip * 7919) % 90000)
const binary = (scrip: number) =>
  binaryTouchline({
    segment: 1,
    token: 2000 + scrip,
    updated: 1435482903,
    traded: 1435482900 + (scrip % 3),
    last: price(scrip),
    bidQuantity: scrip * 3,
    bid: price(scrip) - 5,
    offerQuantity: scrip * 2,
    offer: price(scrip) + 5,
    open: 250000,
    high: 299000,
    low: 199000,
    close: 240000,
    locator: 100,
  })
const text = (scrip: number) =>
  `66=2025-06-27 091503|64=202|1=1|2=${2000 + scrip}|9=100|12=${price(scrip)}|13=${scrip}|14=2025-06-27 091503` +
  `|15=2025-06-27 091503|16=${price(scrip) + 3}|17=${scrip * 991}|19=${scrip}|20=${price(scrip) - 5}|21=${scrip}` +
  `|22=${price(scrip) + 5}|23=812500|24=790100|25=250000|26=299000|27=199000|28=240000|32=-1.20|33=-0.45` +
  `|36=310000|37=150000|38=2650.10-3239.00|40=0|`

const scrips = Array.from({ length: 20 }, (_, scrip) => scrip)
const frames = {
  'binary touchlines': compressedFrame(binaryBody(...scrips.map(binary))),
  'text touchlines': compressedFrame(scrips.map(text).join(c.C_S_CHAR2)),
}

let seen = 0
g.pubsub.subscribe('MTLRES', ({ LTP }) => (seen += LTP.length))
const codeKey = `|${c.C_S_TAG_MSGCODE}=`

for (const [name, frame] of Object.entries(frames))
  describe(`2,000 ${name}, 20 to a frame`, () => {
    bench('the floor', () => {
      for (let frames = 0; frames < 100; frames++)
        for (const byte of inflateSync(frame.subarray(8))) seen += byte
    })
    const reader = new FrameReader()
    bench('published', async () => {
      for (let frames = 0; frames < 100; frames++)
        for (const body of reader.read(frame))
          for (const message of messagesOf(body)) dispatch(message, commonMessages, codeKey)
      await new Promise((resolve) => setTimeout(resolve))
    })
  })
