import { CommonMethods } from '@/core/common'
import type { HoldingSummary } from '@/core/records'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { toWhole, type Numeric } from '@/market/figures/numbers'
import { profitOf, type Profit } from '@/market/positions/holding-profit'
import { given } from '@/market/scrips/contract-parts'
import type { AdvancesAndDeclines, ScanResult } from '@/services/records'
import { keyOfRow } from '@/services/scrips'
import type { LivePrice } from '@/ui/components'

export interface ScreenerResultRow {
  key: string
  sSymbol: string
  /** "27 JUN 24000 CE"; "" for shares. */
  formattedExpiry: string
  sExchangeName: string
  /** The mapped id. */
  nMarketSegmentId: number
  nToken: Numeric
  /** Seconds since 1980, for the expiry test. */
  expiry: string
  price: LivePrice
  /** "" when there is none. */
  openInterst: string
  /** The scan's own measure: "Vol: 12345". */
  sDataCol: string
  holding?: HoldingSummary & { profit?: Profit }
  /** With which a watchlist finds the scrip again. */
  searchText: string
}

/** What a scan's measure is called, by the scan's id. */
const measures: Record<number, string> = {
  3: '52Wk High',
  4: '52Wk Low',
  5: 'Vol',
  12: 'Vol',
  13: 'Vol',
  6: 'HDPR',
  7: 'LDPR',
  14: 'OI',
  15: 'OI',
  18: 'OI',
  19: 'OI',
}

function getColumnData(scanId: Numeric, data: string) {
  const name = measures[Number(scanId)]
  return name && data ? `${name}: ${data}` : ''
}

/** A contract that nobody has traded has no price. */
function priceOf({ nLTP, nClose, nPercChange }: ScanResult): LivePrice {
  const LTP = String(nLTP ?? '')
  const LTPTrend =
    nPercChange === undefined ? '' : String(nPercChange).startsWith('-') ? 'color-negative' : 'color-positive'
  if (!LTP || nClose === undefined)
    return { hasQuote: LTP !== '', LTP, NetChangeInRs: '–', PercNetChange: '', LTPTrend }
  const [NetChangeInRs, PercNetChange] = clsTradingMethod.getChangeInRs(LTP, nClose, 2)
  return { LTP, NetChangeInRs, PercNetChange, LTPTrend }
}

function holdingOf(segment: number, row: ScanResult, price: string) {
  const holding = g.User.HoldingHash.get(`${segment}_${row.nToken}`)
  return holding && { ...holding, profit: profitOf(holding, price, 2) }
}

/** "27 JUN", from the seconds of the scrip master or from a written date; "" for a share. */
const dayOf = (expiry: string) =>
  Number(expiry) > 0
    ? clsTradingMethod.convertToDate(expiry, 'dd MMM').toUpperCase()
    : CommonMethods.getFormattedExpirydate(given(expiry)).slice(0, 6)

export function toRow(row: ScanResult, scanId: Numeric): ScreenerResultRow {
  const segment = clsTradingMethod.GetMarketSegmentID(row.nMarketSegmentId)
  const sExchangeName = clsTradingMethod.getExchangeName(segment)
  const expiry = row.nExpiryDate
  const strike = given(row.nStrikePrice)
  const optionType = given(row.sOptionType)
  const price = priceOf(row)
  return {
    key: keyOfRow(row),
    sSymbol: row.sSymbol,
    formattedExpiry: [dayOf(expiry), strike && Number(strike), optionType].filter(Boolean).join(' '),
    sExchangeName,
    nMarketSegmentId: row.nMarketSegmentId,
    nToken: row.nToken,
    expiry,
    price,
    openInterst: toWhole(row.nOpenInterest) ? String(row.nOpenInterest) : '',
    sDataCol: getColumnData(scanId, row.sData),
    holding: holdingOf(segment, row, price.LTP),
    searchText: CommonMethods.createDynamicSymbolSearch(
      row.sSymbol,
      strike,
      optionType,
      row.sInstrumentName,
      sExchangeName,
    ),
  }
}

/** "Advance / Decline" answers with both tabs at once. */
export function resultsOf(result: ScanResult[] | AdvancesAndDeclines | undefined, tab: '1' | '2') {
  if (!result || Array.isArray(result)) return result ?? []
  const side = tab === '1' ? 'advance' : 'decline'
  return Object.values(result).flatMap((one) => one[side])
}
