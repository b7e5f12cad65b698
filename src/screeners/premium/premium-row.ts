import { CommonMethods } from '@/core/common'
import { clsTradingMethod } from '@/market'
import { toNumber } from '@/market/figures/numbers'
import type { PremiumDiscountRow as ReplyRow } from '@/services/records'
import { keyOfRow, type RowOfScrip } from '@/services/scrips'
import { shortDate } from '../shared/dates'

export type Mode = 'premium' | 'discount'

export interface PremiumDiscountRow {
  key: string
  Symbol: string
  expiry: string
  /** Rupees between the future and its share; a discount is negative. */
  difference: string
  /** "" when the contract's scrip is not known. */
  Exchange: string
  scrip?: RowOfScrip
}

export const segmentOf = ({ nMarketSegmentId }: RowOfScrip) =>
  clsTradingMethod.GetMarketSegmentID(nMarketSegmentId)

export function toRow(row: ReplyRow, mode: Mode): PremiumDiscountRow {
  // On NSE when it is there, else on BSE.
  const listing = row.ScripData_NSE ?? row.ScripData_BSE
  const scrip = listing && { nMarketSegmentId: listing.MarketSegmentId, nToken: listing.MAVOCode }
  const difference = toNumber(mode === 'premium' ? row.Premium : row.Discount)
  const { Symbol, InstName, ExpiryDate, StrikePrice, Optiontype } = row
  return {
    // Both exchanges may list the same contract.
    key: [scrip && keyOfRow(scrip), Symbol, InstName, ExpiryDate, StrikePrice, Optiontype].join('_'),
    Symbol: (Symbol || listing?.Symbol || '').trim().toUpperCase(),
    expiry: shortDate(ExpiryDate),
    difference: CommonMethods.getNumberWithCurrencyFormat(difference.toFixed(2)) || '–',
    Exchange: scrip ? clsTradingMethod.getExchangeName(segmentOf(scrip)) : '',
    scrip,
  }
}
