import { practiceSeed } from '../random'

/**
 * A random walk that can be asked for any moment, past or future, without walking there: waves of many lengths, each
 * with heights thrown by dice that remember. So a price needs no state, a chart agrees with the ticks that drew it, and
 * a clock that jumps takes the market along.
 */
const DAY = 86_400_000
const SHORTEST = 50
const WAVES = 16

const lengths = Array.from({ length: WAVES }, (_, i) => SHORTEST * 4 ** i)
/**
 * Like a true random walk, but the long waves are held down, or prices would leave their option chains, and the short
 * ones are lifted, as trades jump between bid and offer.
 */
const heights = lengths.map((length) => Math.min(Math.sqrt(Math.max(length, 3000) / DAY), 4))

/** From -1 to 1. */
export function dice(who: number, what: number, when: number): number {
  let mixed = Math.imul(who ^ Math.imul(what + 1, 0x9e3779b1), 0x85ebca6b) ^ Math.imul(when | 0, 0xc2b2ae35)
  mixed = Math.imul(mixed ^ (mixed >>> 15), 0x2c1b3c6d)
  mixed = Math.imul(mixed ^ (mixed >>> 12), 0x297a2d39)
  return ((mixed ^ (mixed >>> 15)) | 0) / 2_147_483_648
}

/** How far, in units of a usual day's move, this walker stands from home at this moment. */
export function wander(walker: number, moment: number): number {
  const who = walker ^ Math.imul(practiceSeed.get(), 0x27d4eb2f)
  let sum = 0
  for (let wave = 0; wave < WAVES; wave++) {
    const place = moment / (lengths[wave] ?? 1)
    const step = Math.floor(place)
    const part = place - step
    const from = dice(who, wave, step % 4_294_967_296)
    const to = dice(who, wave, (step + 1) % 4_294_967_296)
    sum += (heights[wave] ?? 0) * (from + (to - from) * part * part * (3 - 2 * part))
  }
  return sum
}
