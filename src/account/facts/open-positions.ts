import { isStillOpen, type Leg } from '../legs'
import { nameOf, type Position } from '../position'
import { positions } from '../read-positions'
import type { Fact } from '../send'

/** "NIFTY 25JAN2024 FUT NSE" */
export const legNameOf = (position: Position) => `${nameOf(position)} ${position.displayExchange}`

/**
 * Each leg, or the part of it that the form is about (`partOf`), is still open on the same side. A stop-loss can fill
 * while a form is open, and closing its position again would open the opposite one.
 */
export const openPositions = (legs: readonly Leg[]): Fact => ({
  async recheck() {
    const book = await positions.read()
    if (!book) throw new Error('The positions cannot be read')
    const changed = new Set(legs.filter((leg) => !isStillOpen(leg, book)).map(legNameOf))
    if (!changed.size) return ''
    return `Your position in ${[...changed].join(', ')} has changed, so nothing was sent. Please check your positions and try again.`
  },
})
