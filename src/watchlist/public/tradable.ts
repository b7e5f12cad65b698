import type { clsScripDetail } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { keyOfScrip } from '@/services/scrips'

export const canBeTraded = ({ maturityDate, expiryInMilliSec }: clsScripDetail) =>
  clsTradingMethod.removeExpiriedScrip(maturityDate || expiryInMilliSec)

/** Each scrip once, in the order of the list and without contracts that have expired. */
export function tradable(scrips: readonly clsScripDetail[]) {
  const found = new Map<string, clsScripDetail>()
  for (const scrip of scrips.filter(canBeTraded))
    if (!found.has(keyOfScrip(scrip))) found.set(keyOfScrip(scrip), scrip)
  return [...found.values()]
}
