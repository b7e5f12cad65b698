import { clsConstants as c } from '@/core/constants'
import { clsScripDetail, clsScripObject, type ScripMasterRow } from '@/core/records'
import { convertToDate } from '@/market/second-counts'
import { GetMarketSegmentID } from '@/market/segments/segment-ids'

const trimmed = (value: unknown) => String(value ?? '').trim()
const number = (value: unknown) => Number(value) || 0
/** Ticks and multipliers: a master that has none writes nothing, "" or 0, and each would wipe out an amount. */
const factor = (value: unknown) => Number(value) || 1

/** A share trades singly unless the master says otherwise. A contract's lot that is not known stays 0: see `hasLot`. */
const lotOf = (lot: unknown, instrument: string) =>
  number(lot) || Number(instrument.toUpperCase() === c.C_S_INSTRUMENT_EQUITIES_TEXT)

function wrap(detail: clsScripDetail) {
  detail.formatScripDisplayName()
  const scrip = new clsScripObject()
  scrip.scripDetail = detail
  return scrip
}

/** What rows of the scrip master and of watchlists have in common. */
function filled(row: ScripMasterRow) {
  const detail = new clsScripDetail()
  detail.scripDet.token = row.nToken
  detail.symbol = row.sSymbol.trim()
  detail.Series = row.sSeries
  detail.DecimalLocator = Number(row.nPriceBdAttribute) ? row.nPriceBdAttribute : '100'
  detail.InstrumentName = row.sInstrumentName.trim()
  detail.isIndex = detail.InstrumentName.includes('IDX')
  detail.ExpiryDate = Number(row.nExpiryDate) ? convertToDate(Number(row.nExpiryDate)) : '0'
  detail.expiryInMilliSec = number(row.nExpiryDate)
  detail.OptionType = row.sOptionType
  detail.MarketLot = lotOf(row.nRegularLot, detail.InstrumentName)
  detail.PriceTick = factor(row.nPriceTick)
  detail.ISIN = row.sISINCode
  detail.AssetToken = number(row.nAssetToken)
  detail.FIILimit = row.nFIILimit ?? 0
  detail.NRILimit = row.nNRILimit ?? 0
  detail.MarginTypeIndicator = number(row.nMarginTypeIndicator)
  detail.maturityDate = number(row.nIssueMaturityDate)
  detail.spotIndex = number(row.nIsIndex)
  return detail
}

/** A row of the scrip master as the record that screens hand to each other. */
export function getScripObject(row: ScripMasterRow) {
  const detail = filled(row)
  detail.scripDet.MktSegId = GetMarketSegmentID(Number(row.nMarketSegmentId))
  detail.SecurityDesc = detail.MWSecurityDesc = trimmed(row.sSecurityDesc)
  detail.StrikePrice = trimmed(row.nStrikePrice1)
  detail.Spread = number(row.nSpread)
  detail.maxSingleTransactionQty = number(row.nMaxSingleTransactionQty)
  detail.FOExists = number(row.nFOExists)
  detail.sQtyUnit = row.sQtyUnit ?? ''
  detail.nSequenceNo = row.nSequenceNo ?? ''
  detail.priceDenominator = factor(row.nPriceDen)
  detail.priceNumerator = factor(row.nPriceNum)
  detail.genNumerator = factor(row.nAVMBuyMargin)
  detail.genDenominator = factor(row.nAVMSellMargin)
  detail.intrinsicValue = factor(row.nIntrinsicValue)
  detail.nIssuedCapital = number(row.nIssuedCapital)
  detail.sSurvMeasureDescription = row.sSurvMeasureDescription ?? ''
  return wrap(detail)
}

/** A watchlist or search row, which may name the app's own segment id instead of the mapped one. */
export function getScripObjectForWatchList(row: ScripMasterRow) {
  try {
    const detail = filled(row)
    detail.scripDet.MktSegId = row.nMarketSegmentId
      ? GetMarketSegmentID(Number(row.nMarketSegmentId))
      : parseInt(String(row.nSegmentId), 10)
    detail.SecurityDesc = detail.MWSecurityDesc = row.sSecurityDesc
    detail.StrikePrice = String(row.nStrikePrice1 ?? row.nStrikePrice ?? '')
    return wrap(detail)
  } catch {
    return undefined
  }
}

/** An offer for sale, or an order row in the same form. */
export interface OfferRow {
  mktSegId: number | string
  scrip_token: number | string
  symbol: string
  series: string
  instrument?: string
  expiry_date: string
  strike_price?: string
  option_type?: string
  market_lot?: number | string
  scrip: { decimalLocator?: number | string; priceTick?: number | string; isin: string }
}

export function getScripObjectOFS(row: OfferRow) {
  try {
    const detail = new clsScripDetail()
    detail.scripDet.MktSegId = row.mktSegId
    detail.scripDet.token = row.scrip_token
    detail.symbol = row.symbol.trim()
    detail.Series = row.series
    detail.DecimalLocator = Number(row.scrip.decimalLocator) ? row.scrip.decimalLocator! : '100'
    detail.InstrumentName = trimmed(row.instrument)
    detail.ExpiryDate = row.expiry_date
    detail.StrikePrice = row.strike_price || '-1'
    detail.OptionType = row.option_type || 'NA'
    detail.MarketLot = factor(row.market_lot)
    detail.PriceTick = factor(row.scrip.priceTick)
    detail.ISIN = row.scrip.isin
    return wrap(detail)
  } catch {
    return undefined
  }
}

/** What a watchlist stores of a scrip so that a search for its name finds it: "NIFTY 22000 CE OPTIDX NSE". */
export const createDynamicSymbolSearch = (...parts: unknown[]) => parts.map(trimmed).filter(Boolean).join(' ')
