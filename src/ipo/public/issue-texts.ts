import { clsConstants as c } from '@/core/constants'
import { CommaFormattedNumberPipe } from '@/core/widgets'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/figures/numbers'
import type { IPOBidRow } from '@/services'
import type { Issue } from './issues'

/** 1234.5 → "₹1,234.5"; "-" for what is no figure. */
export const rupees = (value: Numeric | undefined) => {
  const text = Number(value) ? CommaFormattedNumberPipe(value) : ''
  return text ? `₹${text}` : '-'
}

/** 14130 → "₹14130" */
export const ungroupedRupees = (value: Numeric | undefined) => rupees(value).replaceAll(',', '')

/** A corporate-data issue with a fixed price has no upper end. */
export function priceBand({ MinPrice, MaxPrice }: Pick<Issue, 'MinPrice' | 'MaxPrice'>) {
  if (MinPrice === undefined || MaxPrice === undefined) return '-'
  return MaxPrice ? `${rupees(MinPrice)} - ${rupees(MaxPrice)}` : rupees(MinPrice)
}

/** "50000000" → "5,00,00,000", "1250 Cr." → "1,250 Cr." */
export const issueSize = (size: string | undefined) =>
  size?.replace(/\d+/, (amount) => CommaFormattedNumberPipe(amount) ?? amount) || '-'

export const issueDates = ({ displayStartDate, displayEndDate }: Issue) =>
  `${displayStartDate} - ${displayEndDate}`

export const leastQuantity = ({ MinOrderQty, nMinimumLotBIDQty }: Issue) =>
  `${MinOrderQty || '-'} (${nMinimumLotBIDQty ?? '-'} Lots)`

/** "0/40": what was allotted of what was applied for. */
export const allottedText = ({ allocatedQty, MaxQuantity }: IPOBidRow) =>
  `${allocatedQty ?? '-'}/${MaxQuantity ?? '-'}`

/** An issue that takes applications before it opens. */
export const takesPreBids = ({ bidStatus, PreApplyAllow }: Issue) =>
  bidStatus.toUpperCase() === c.C_S_IPO_ORDERSTATUS_UPCOMMING && PreApplyAllow

/** The classes of a status tag. All that concerns a closed issue looks alike. */
export const statusClass = (status: string, isClosed = false) =>
  clsTradingMethod.getIpoStatusCSS(isClosed ? c.C_S_IPO_ORDERSTATUS_CLOSED : status).join(' ')
