import { NONTRANSACTIONAL } from '@/core/constants/service-paths'
import { Refusal, type Call, type Route } from '../../http/router'
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { segmentList } from '../../market/segments'
import { numberOf, open, textOf } from '../gateway'
import { TENANT } from '../tenant'

/** What is the same for everybody; guests and visitors ask too. */
export const reference = (method: Route['method'], path: string, answer: (call: Call) => unknown): Route =>
  open(method, `${NONTRANSACTIONAL}${TENANT}/${path}`, answer)

/** The form in which most of these calls answer. */
export const result = (value: unknown) => ({ status: true, result: value })

export const segmentByMask = new Map(segmentList.map((segment) => [segment.mask, segment]))

/** By the segment's bit, as the scrip master writes it. */
export function byMask(mask: unknown, token: unknown): Instrument | undefined {
  const segment = segmentByMask.get(numberOf(mask))
  return segment && instruments.find(segment.id, textOf(token))
}

export const byId = (id: unknown, token: unknown): Instrument | undefined =>
  instruments.find(numberOf(id), textOf(token))

export function known(instrument: Instrument | undefined): Instrument {
  if (!instrument) throw new Refusal(400, 'There is no such scrip')
  return instrument
}

export const percentage = (now: number, before: number): number =>
  before ? (100 * (now - before)) / before : 0

/** How the app colours a change. */
export const colourOf = (change: number): string =>
  change > 0 ? 'color-positive' : change < 0 ? 'color-negative' : ''
