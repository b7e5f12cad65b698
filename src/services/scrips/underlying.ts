import type { ScripRow } from '@/core/database'
import { clsScripKey } from '@/core/records'
import { clsTradingMethod } from '@/market'

/**
 * The feed key of a contract's underlying, or undefined where its market has no spot price. The scrip master names the
 * underlying by its token; it is quoted in the cash or spot segment that belongs to the contract's.
 */
export function underlyingOf({
  nMarketSegmentId,
  nAssetToken = 0,
  sInstrumentName,
}: Pick<ScripRow, 'nMarketSegmentId' | 'nAssetToken' | 'sInstrumentName'>) {
  const spot = clsTradingMethod.getSpotMarketSegmentId(nMarketSegmentId)
  const segment = clsTradingMethod.GetMarketSegmentID(spot)
  if (segment <= 0 || !Number(nAssetToken)) return undefined
  return Object.assign(new clsScripKey(segment, nAssetToken), { isIndex: sInstrumentName.endsWith('IDX') })
}
