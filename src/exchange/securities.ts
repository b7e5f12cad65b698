import { clsConstants as c } from '@/core/constants'
import { clsTradingMethod } from '@/market'
import { FUTCOM, NCDEXCOMDTY } from './instruments'

type SegmentId = number | string

const spotSegments: number[] = [
  c.C_V_MCX_SPOT,
  c.C_V_NCDEX_SPOT,
  c.C_V_MSX_SPOT,
  c.C_V_NSX_SPOT,
  c.C_V_BSECDX_SPOT,
  c.C_V_DGCX_SPOT,
  c.C_V_BFX_SPOT,
  c.C_V_UCX_SPOT,
]

/** Whether goods change hands at once. NSEL has these beside its futures, MCX in its auctions. */
export function isSpotSegment(segment: SegmentId, instrument: string) {
  switch (Number(segment)) {
    case c.C_V_NSEL_DERIVATIVES:
    case c.C_V_NSEL_SPOT:
      return instrument !== FUTCOM
    case c.C_V_MCX_DERIVATIVES:
      return instrument.startsWith('AUC') || instrument === NCDEXCOMDTY
    default:
      return spotSegments.includes(Number(segment)) || instrument === NCDEXCOMDTY
  }
}

const indexSegments = new Map<string, number>([
  [c.C_S_NSE_EXCHANGE_TEXT, c.C_V_NSE_CASH],
  [c.C_S_BSE_EXCHANGE_TEXT, c.C_V_BSE_CASH],
  [c.C_S_MCX_EXCHANGE_TEXT, c.C_V_MCX_SPOT],
  [c.C_S_NCDEX_EXCHANGE_TEXT, c.C_V_NCDEX_SPOT],
  [c.C_S_MSX_EXCHANGE_TEXT, c.C_V_MSX_CASH],
])
/** Where an exchange quotes the indices that people follow; `CommonMethods` also knows those of currencies. */
export const getMarketSegmentIdForIndex = (exchange: string) => indexSegments.get(exchange) ?? -1

/** As `getSecurityInfo` of `clsTradingMethod`, with the grade of surveillance. */
export const getSecurityInfo = (...[record, segment]: Parameters<typeof clsTradingMethod.getSecurityInfo>) =>
  Object.assign(clsTradingMethod.getSecurityInfo(record, segment), {
    GSMCategory: record.nIssueRate,
    GSMConfig: record.sData,
  })
