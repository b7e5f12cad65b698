import type { clsScripDetail } from '@/core/records'
import type { Numeric } from '@/market/numbers'

/** Lists, holdings and the scrip master name an instrument by its mapped segment id and its token. */
export type RowOfScrip = { nMarketSegmentId: Numeric; nToken: Numeric }

export const keyOfRow = ({ nMarketSegmentId, nToken }: RowOfScrip) => `${nMarketSegmentId}_${nToken}`
export const keyOfScrip = ({ scripDet }: clsScripDetail) => `${scripDet.MapMktSegId}_${scripDet.token}`
