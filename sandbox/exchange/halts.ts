import type { Instrument } from '../market/instrument'
import { prices } from '../market/prices'

const halted = new Set<number>()

export const isHalted = (instrument: Instrument): boolean => halted.has(instrument.nSegmentId)

/** A halted segment takes no orders and fills none, and its prices stand still. */
export function halt(segmentId: number): void {
  halted.add(segmentId)
  prices.halt(segmentId)
}

export function resume(segmentId: number): void {
  halted.delete(segmentId)
  prices.resume(segmentId)
}

export const resumeAll = (): void => halted.forEach(resume)
