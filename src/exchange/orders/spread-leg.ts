import { getScripObject } from '@/core/common/scrip-objects'
import { clsConstants as c, type SideText } from '@/core/constants'
import { clsScripDetail, type ScripMasterRow } from '@/core/records'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/figures/numbers'
import { given } from '@/market/scrips/contract-parts'
import type { MarginLeg } from '@/services/records'
import { formatPrice, locatorOf, precisionOf, scaled, tickOf } from './prices'
import { hasLot, lotSizeOf, quantityOfLots } from './quantity'
import { sideCodeOf, type BrokerageLeg } from './value'

/** One leg of a spread or multileg order. A type alias, so that it fits the entry record's `spread`. */
export type SpreadLegDetail = {
  legsymbol: string
  legseries: string
  leginstrumentName: string
  /** "30JAN2025", and the same as "JAN/30/2025". */
  legexpiryDate: string
  legexpiryDayIOS: string
  /** Both are "" for a future. */
  legoptionType: string
  legstrikePrice: string
  legToken: Numeric
  legmktsegid: number
  legmapmktsegid: number
  legexchangename: string
  legDecimalLocator: number
  /** In units of the locator. */
  legpricetick: number
  legPriceTickinRs: string
  legpriceprecision: number
  /** The contract's lot size; 0 when it is not known. */
  originallegLot: number
  /** The number of lots ordered; "" while it is being typed. */
  totallegLot: Numeric
  sQtyUnit: string
  legbuysell: SideText
  legpricetoggle: 'marketlegPrice' | 'limitlegPrice'
  selmarketlegPrice: string
  sellimitlegPrice: string
  /** The market or the limit price, as the toggle says. */
  legprice: string
  /** The leg's card is expanded. */
  legopenclose: boolean
  removeLeg: boolean
  isin: string
  securitydesc: string
  fiilimit: Numeric
  nrilimit: Numeric
  closeprice?: Numeric
  TOUCHLINE?: LegTouchline
}

/** The last quote of a leg. */
type LegTouchline = {
  Token: Numeric
  MarketSegmentId: number
  LTP: string
  ClosePrice: string
  SellPrice: string
  BuyPrice: string
  PriceFormat: number
}

/** One lot bought at the market, unless `fields` say otherwise. */
export function legOfScrip(scrip: clsScripDetail, fields: Partial<SpreadLegDetail> = {}): SpreadLegDetail {
  const expiry = given(scrip.ExpiryDate)
  const optionType = given(scrip.OptionType)
  return {
    legsymbol: scrip.symbol.trim(),
    legseries: scrip.Series?.trim() || 'XX',
    leginstrumentName: scrip.InstrumentName.trim(),
    legexpiryDate: expiry,
    legexpiryDayIOS: expiry && `${expiry.slice(2, 5)}/${expiry.slice(0, 2)}/${expiry.slice(-4)}`,
    legoptionType: optionType,
    legstrikePrice: optionType && given(scrip.StrikePrice),
    legToken: scrip.scripDet.token,
    legmktsegid: scrip.scripDet.MktSegId,
    legmapmktsegid: scrip.scripDet.MapMktSegId,
    legexchangename: clsTradingMethod.getExchangeName(scrip.scripDet.MktSegId),
    legDecimalLocator: locatorOf(scrip),
    legpricetick: Number(scrip.PriceTick),
    legPriceTickinRs: tickOf(scrip),
    legpriceprecision: precisionOf(scrip),
    originallegLot: hasLot(scrip) ? lotSizeOf(scrip) : 0,
    totallegLot: 1,
    sQtyUnit: scrip.sQtyUnit ?? '',
    legbuysell: c.C_S_ORDER_BUY_TEXT,
    legpricetoggle: 'marketlegPrice',
    selmarketlegPrice: '0.00',
    sellimitlegPrice: '',
    legprice: '0.00',
    legopenclose: false,
    removeLeg: false,
    isin: scrip.ISIN ?? '',
    securitydesc: scrip.SecurityDesc ?? '',
    fiilimit: scrip.FIILimit,
    nrilimit: scrip.NRILimit,
    ...fields,
  }
}

/**
 * A leg from a row of the scrip master or of a search. The gateway's rows for a spread's legs and for a second leg
 * need not name their segment, locator and tick: pass the scrip that they were requested for as `sibling`.
 */
export function legOfRow(
  row: ScripMasterRow,
  fields: Partial<SpreadLegDetail> = {},
  sibling?: clsScripDetail,
) {
  const scrip = getScripObject(row).scripDetail
  if (sibling) {
    scrip.scripDet.MktSegId = sibling.scripDet.MktSegId
    scrip.sQtyUnit = sibling.sQtyUnit
    if (!Number(row.nPriceBdAttribute)) scrip.DecimalLocator = sibling.DecimalLocator
    if (!Number(row.nPriceTick)) scrip.PriceTick = sibling.PriceTick
  }
  if (!given(scrip.StrikePrice) && given(row.nStrikePrice))
    scrip.StrikePrice = formatPrice(scrip, Number(row.nStrikePrice) / locatorOf(scrip))
  return legOfScrip(scrip, fields)
}

/** The leg's contract, for the ticket and for every function that takes a scrip. */
export function scripOfLeg(leg: SpreadLegDetail) {
  const scrip = new clsScripDetail()
  scrip.scripDet.MktSegId = leg.legmktsegid
  scrip.scripDet.token = leg.legToken
  scrip.symbol = leg.legsymbol.trim()
  scrip.Series = leg.legseries
  scrip.DecimalLocator = Number(leg.legDecimalLocator) || '100'
  scrip.InstrumentName = leg.leginstrumentName.trim()
  scrip.isIndex = scrip.InstrumentName.includes('IDX')
  scrip.ExpiryDate = leg.legexpiryDate
  scrip.OptionType = leg.legoptionType
  scrip.StrikePrice = leg.legstrikePrice.trim()
  scrip.MarketLot = leg.originallegLot
  scrip.PriceTick = leg.legpricetick
  scrip.sQtyUnit = leg.sQtyUnit
  scrip.SecurityDesc = leg.securitydesc.trim()
  scrip.ISIN = leg.isin
  scrip.FIILimit = leg.fiilimit
  scrip.NRILimit = leg.nrilimit
  scrip.formatScripDisplayName()
  return scrip
}

const legLots = (leg: SpreadLegDetail) => Number(leg.totallegLot) || 0
const legUnits = (leg: SpreadLegDetail) => legLots(leg) * leg.originallegLot
const legIndicatorOf = (legs: readonly SpreadLegDetail[]) => (legs.length === 2 ? 5 : 6)

/** The quantity with which a leg is ordered. */
export const legQuantityOf = (leg: SpreadLegDetail) => quantityOfLots(scripOfLeg(leg), legLots(leg))

/** The legs of a multileg order's margin request. On MCX they count units, although its orders count lots. */
export const multilegMarginLegs = (legs: readonly SpreadLegDetail[]) =>
  legs.map((leg, index): MarginLeg => ({
    LegNo: index + 1,
    BuyOrSell: sideCodeOf(leg.legbuysell),
    MarketSegmentId: leg.legmktsegid,
    Token: leg.legToken,
    Quantity: leg.legmktsegid === c.C_V_MCX_DERIVATIVES ? legUnits(leg) : legQuantityOf(leg),
    Price: scaled(scripOfLeg(leg), leg.legprice),
    MktFlag: Number(leg.legprice) ? 0 : 1,
    OldPrice: 0,
    OldQuantity: 0,
    ProductType: c.C_S_PRODUCTTYPE_DELIVERY_VALUE,
    LegIndicator: legIndicatorOf(legs),
    UserID: g.User.userId,
  }))

/** In all other segments the brokerage legs of a multileg order count lots. */
const chargedInUnits: number[] = [
  c.C_V_NSE_DERIVATIVES,
  c.C_V_BSE_DERIVATIVES,
  c.C_V_NCDEX_DERIVATIVES,
  c.C_V_NSX_DERIVATIVES,
  c.C_V_MCX_DERIVATIVES,
]

/** `priceLocator` is `calculateCVF` of the screen's scrip: a leg does not carry the multipliers. */
export const multilegBrokerageLegs = (legs: readonly SpreadLegDetail[], priceLocator: number) =>
  legs.map((leg): BrokerageLeg => ({
    legIndicator: legIndicatorOf(legs),
    marketSegmentId: leg.legmapmktsegid,
    series: leg.legseries,
    productType: c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT,
    transactionType: sideCodeOf(leg.legbuysell),
    quantity: chargedInUnits.includes(leg.legmktsegid) ? legUnits(leg) : legLots(leg),
    price: Number(leg.legprice) || 0,
    instrument: leg.leginstrumentName,
    priceLocator,
  }))
