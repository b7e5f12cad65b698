import { inflateSync } from 'fflate'

/** The floor, too, inflates into memory that it has. */
const out = new Uint8Array(256 * 1024)

function inflateAndRead(frame: ArrayBuffer) {
  const bytes = inflateSync(new Uint8Array(frame, 8, frame.byteLength - 12), { out })
  let sum = 0
  for (let at = 0; at < bytes.length; at++) sum += bytes[at]!
  if (!sum) throw new Error('A frame without bytes.')
}

/** Until the timers that were set meanwhile have run: the feed publishes from one. */
async function timed(frames: ArrayBuffer[], take: (frame: ArrayBuffer) => void) {
  const began = performance.now()
  frames.forEach(take)
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - began
}

const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1]!

/** Milliseconds that `receive` takes for these frames, and the least that anybody would: the two take turns. */
export async function besideTheFloor(sent: string[], rounds: number, receive: (frame: ArrayBuffer) => void) {
  const frames = sent.map((text) => Uint8Array.from(atob(text), (byte) => byte.charCodeAt(0)).buffer)
  const floor: number[] = []
  const feed: number[] = []
  while (feed.length < rounds) {
    floor.push(await timed(frames, inflateAndRead))
    feed.push(await timed(frames, receive))
    // A new task: timers that set timers are slowed down.
    await new Promise(requestAnimationFrame)
  }
  return { floor: median(floor), feed: median(feed) }
}
