import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { ScreenerParam, ScreenerPermissions, SegmentNumber } from '../screeners.routes'

export type SegmentName = 'Equity' | 'Derivative' | 'Commodity' | 'Currency'

interface Segment {
  name: SegmentName
  number: SegmentNumber
  permission: keyof ScreenerPermissions
  /** The groups that make no sense there, in capitals. */
  withoutGroups: readonly string[]
}

const optionsGroup = 'MOST ACTIVE INDEX/STOCKS OPTIONS'
const sharesOnly = ['52 WEEK HIGH/LOW', 'UPPER/LOWER CIRCUIT', 'ADVANCE / DECLINE']
const openInterest = ['FUTURE OI GAINERS/LOSERS', 'SHORT BUILT UP / COVERING', 'LONG BUILT UP / UNWINDING']

const segments: readonly Segment[] = [
  { name: 'Equity', number: 1, permission: 'eqAllowed', withoutGroups: [optionsGroup, ...openInterest] },
  { name: 'Derivative', number: 2, permission: 'dervAllowed', withoutGroups: sharesOnly },
  { name: 'Commodity', number: 3, permission: 'commAllowed', withoutGroups: [...sharesOnly, optionsGroup] },
  { name: 'Currency', number: 4, permission: 'currAllowed', withoutGroups: [...sharesOnly, optionsGroup] },
]

export const nameOfSegment = (number: SegmentNumber) => segments[number - 1]!.name
export const numberOfSegment = (name: SegmentName) =>
  segments.find((segment) => segment.name === name)!.number

/** The segments in which the client may see the group. */
export const offeredSegments = (param: ScreenerParam): SegmentName[] =>
  segments
    .filter(
      ({ permission, withoutGroups }) =>
        param[permission] && !withoutGroups.includes(param.scannerItem.GroupName.toUpperCase()),
    )
    .map(({ name }) => name)

/** An exchange, or only its indices or its sectors. */
export interface ExchangeChoice {
  Name: string
  Value: {
    exchName: string
    /** The app's own segment id. */
    exchID: number
    /** 0 all scrips of the exchange, 1 its indices, 2 its sectors */
    flagIndexSector: 0 | 1 | 2
  }
}

const markets: Record<SegmentName, readonly [exchange: string, segment: number][]> = {
  Equity: [
    [c.C_S_NSE_EXCHANGE_TEXT, c.C_V_NSE_CASH],
    [c.C_S_BSE_EXCHANGE_TEXT, c.C_V_BSE_CASH],
    [c.C_S_MSX_EXCHANGE_TEXT, c.C_V_MSX_CASH],
  ],
  Derivative: [
    [c.C_S_NSE_EXCHANGE_TEXT, c.C_V_NSE_DERIVATIVES],
    [c.C_S_BSE_EXCHANGE_TEXT, c.C_V_BSE_DERIVATIVES],
  ],
  Commodity: [
    [c.C_S_MCX_EXCHANGE_TEXT, c.C_V_MCX_DERIVATIVES],
    [c.C_S_ICEX_EXCHANGE_TEXT, c.C_V_ICEX_DERIVATIVES],
    [c.C_S_NCDEX_EXCHANGE_TEXT, c.C_V_NCDEX_DERIVATIVES],
    [c.C_S_NSE_COMM_DESC, c.C_V_NSECOMM_DERIVATIVES],
    [c.C_S_BSE_COMM_DESC, c.C_V_BSECOMM_DERIVATIVES],
  ],
  Currency: [
    [c.C_S_NSX_EXCHANGE_TEXT, c.C_V_NSX_DERIVATIVES],
    [c.C_S_BSECDX_EXCHANGE_TEXT, c.C_V_BSECDX_DERIVATIVES],
    [c.C_S_MSX_EXCHANGE_TEXT, c.C_V_MSX_DERIVATIVES],
  ],
}

/** The exchanges of a segment that the client may see. Shares can also be sought by index and by sector. */
export function getSegmentExchanges(segment: SegmentName): ExchangeChoice[] {
  const choices: ExchangeChoice[] = []
  const allowed = markets[segment].filter(([, exchID]) => CommonMethods.isMktDataAllowed(exchID))
  for (const [exchName, exchID] of allowed) {
    const choice = (suffix: string, flagIndexSector: 0 | 1 | 2): ExchangeChoice => ({
      Name: exchName + suffix,
      Value: { exchName, exchID, flagIndexSector },
    })
    if (segment !== 'Equity') {
      choices.push(choice('', 0))
      continue
    }
    // Each kind stands together, behind the exchange that came first.
    choices.splice(1, 0, choice('', 0))
    choices.splice(3, 0, choice(' Index', 1))
    choices.splice(5, 0, choice(' Sector', 2))
  }
  return choices
}
