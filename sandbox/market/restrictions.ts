import type { Instrument } from './instrument'
import { instruments } from './instruments'

const ALWAYS_BANNED = 'SAIL'

/** What the exchanges have imposed, by symbol. */
export const restrictions = {
  /** Shares in whose contracts no new positions may be opened. */
  banned: new Set([ALWAYS_BANNED]),
  /** Scrips for which there are no cover or bracket orders. */
  withoutExits: new Set<string>(),
}

/** The listed measures of the shares whose surveillance was changed. */
const listedMeasures = new Map<Instrument, string>()

/** Puts a share under a measure such as "ASM STAGE I" on every exchange; "" lifts it. */
export function watch(symbol: string, measure: string): void {
  for (const share of instruments.lasting.filter(({ sSymbol }) => sSymbol === symbol)) {
    if (!listedMeasures.has(share)) listedMeasures.set(share, share.sSurvMeasureDescription)
    share.sSurvMeasureDescription = measure
  }
}

export function resetRestrictions(): void {
  restrictions.banned = new Set([ALWAYS_BANNED])
  restrictions.withoutExits.clear()
  for (const [share, measure] of listedMeasures) share.sSurvMeasureDescription = measure
  listedMeasures.clear()
}
