import { clsScripKey, type clsScripDetail } from '@/core/records'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/figures/numbers'

/** Lists, holdings and the scrip master name an instrument by its mapped segment id and its token. */
export type RowOfScrip = { nMarketSegmentId: Numeric; nToken: Numeric }

export const rowOfKey = ({ MapMktSegId, token }: clsScripKey): RowOfScrip => ({
  nMarketSegmentId: MapMktSegId,
  nToken: token,
})
export const keyOfRow = ({ nMarketSegmentId, nToken }: RowOfScrip) => `${nMarketSegmentId}_${nToken}`
export const keyOfScrip = ({ scripDet }: clsScripDetail) => `${scripDet.MapMktSegId}_${scripDet.token}`

/** The key under which the feed knows a row's scrip. It has the app's own segment id. */
export const feedKeyOf = ({ nMarketSegmentId, nToken }: RowOfScrip) =>
  new clsScripKey(clsTradingMethod.GetMarketSegmentID(Number(nMarketSegmentId)), nToken)
