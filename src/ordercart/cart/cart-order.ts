import { clsConstants as c, type OrderType, type SideText } from '@/core/constants'
import { clsScripDetail, clsScripKey } from '@/core/records'
import { disclosedBoxOf, disclosedQuantityOf } from '@/exchange/orders/disclosed'
import { newDraft } from '@/exchange/orders/draft'
import { isAtMarket, isStopLoss, priceTabOf } from '@/exchange/orders/order-types'
import { formatPrice } from '@/exchange/orders/prices'
import { isShare } from '@/exchange/orders/quantity'
import { scripInfoOf } from '@/exchange/orders/request'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/figures/numbers'
import { given, isPastExpiry } from '@/market/scrips/contract-parts'
import type { OrderRequest } from '@/services'
import { cartOrder, type StoredRequest } from '@/services/records/carts'

/** An order of the open cart: a scrip record that also carries the order's fields. `cartOrderOf` makes one. */
export type CartOrder = {
  scripDetail: clsScripDetail
  /** The client has set the after-market mark in the ticket. Otherwise it is the market's, which may still change. */
  hasOwnAmo?: boolean
}

/** Carts that another channel wrote have the order's fields in request form. */
const fieldsOfRequest = (request: StoredRequest) => ({
  ProductType: request.product_type,
  OrderType: request.order_type,
  Quantity: request.quantity,
  Price: request.price,
  TransactionType: request.transaction_type,
  TriggerPrice: request.trigger_price,
  disclosed_quantity: request.disclosed_quantity,
  validity: request.validity,
  validity_days: request.validity_days,
  is_amo: request.is_amo,
})

/** Copies an order, whether it is the gateway's plain JSON or already a `CartOrder`. What is unknown stays so. */
export function cartOrderOf(order: object): CartOrder {
  const { scripDetail: source, requestBody } = cartOrder(order)
  const scrip = new clsScripDetail()
  // Saved orders lack these members.
  scrip.FOExists = scrip.MarginTypeIndicator = 1
  scrip.MWSecurityDesc = source.SecurityDesc
  scrip.isIndex = source._InstrumentName.includes('IDX')
  const fields = { ...source, ...(requestBody && fieldsOfRequest(requestBody)) }
  Object.assign(scrip, Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)))

  const { _MktSegId, token } = source.scripDet
  scrip.scripDet = new clsScripKey(_MktSegId, requestBody?.scrip_info.scrip_token || token)
  scrip.InstrumentName = scrip.InstrumentName.trim().toUpperCase()
  scrip.MarketLot = source.MarketLot || (isShare(scrip) ? 1 : unknownLot)
  scrip.formatScripDisplayName()
  const { hasOwnAmo } = order as Partial<CartOrder>
  return { scripDetail: scrip, ...(hasOwnAmo && { hasOwnAmo }) }
}

/** In place of a contract's lot, without which no quantity can be told. */
const unknownLot = 0

/** A scrip with an order that says all that it is placed with. */
export type WholeOrder = clsScripDetail & {
  TransactionType: SideText
  OrderType: OrderType
  ProductType: string
  Quantity: Numeric
  validity: string
}

/**
 * Whether an order says all that it is placed with. A gap is never filled: without its side a sale would become a
 * purchase. Such an order is shown with what it has, and can only be removed.
 */
export function isWhole(scrip: clsScripDetail): scrip is WholeOrder {
  const { symbol, InstrumentName, MarketLot, scripDet, validity } = scrip
  const needed = [
    ...[symbol, InstrumentName, MarketLot, scripDet.token, scripDet.MktSegId, validity],
    ...[scrip.TransactionType, scrip.ProductType, scrip.OrderType],
    isAtMarket(scrip.OrderType) || Number(scrip.Price),
    !isStopLoss(scrip.OrderType) || Number(scrip.TriggerPrice),
    validity !== c.C_S_VALUE_GTD || Number(scrip.validity_days),
  ]
  return scrip.Quantity !== undefined && needed.every(Boolean)
}

export const keyOf = ({ scripDetail }: CartOrder) => String(scripDetail.scripDet)

export const quantityOf = (scrip: clsScripDetail) => Math.trunc(Number(scrip.Quantity)) || 0

/** Such an order sells out of the holdings, and needs no margin. */
export const isDeliverySell = (scrip: clsScripDetail) =>
  isShare(scrip) &&
  scrip.TransactionType === c.C_S_ORDER_SELL_TEXT &&
  scrip.ProductType === c.C_S_PRODUCTTYPE_DELIVERY_TEXT

/** The written date decides: another channel may count `expiryInMilliSec` in milliseconds, from another year. */
export function hasExpired({ scripDetail: scrip }: CartOrder) {
  if (!/^(FUT|OPT)/.test(scrip.InstrumentName)) return false
  if (clsTradingMethod.getiOSDateTime(given(scrip.ExpiryDate))) return isPastExpiry(scrip.ExpiryDate)
  return !clsTradingMethod.removeExpiriedScrip(Number(scrip.maturityDate) || scrip.expiryInMilliSec)
}

/** A cart writes a contract's carry-forward product as DELIVERY. */
function storedProductOf(scrip: clsScripDetail) {
  const isCarried = !isShare(scrip) && scrip.ProductType === c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT
  return isCarried ? c.C_S_PRODUCTTYPE_DELIVERY_TEXT : (scrip.ProductType ?? '')
}

/** The product under the name that the ticket has for it. */
export function ticketProductOf(scrip: clsScripDetail) {
  const product = scrip.ProductType ?? ''
  if (isShare(scrip))
    return product === c.C_S_PRODUCTTYPE_INTRADAY_TEXT ? c.C_S_PRODUCTTYPE_MARGIN_TEXT : product
  return product === c.C_S_PRODUCTTYPE_DELIVERY_TEXT ? c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT : product
}

export const draftOf = (scrip: WholeOrder) =>
  newDraft(scrip, {
    side: scrip.TransactionType,
    product: storedProductOf(scrip),
    priceTab: priceTabOf(scrip.OrderType)!,
    quantity: quantityOf(scrip),
    price: String(scrip.Price || ''),
    trigger: String(scrip.TriggerPrice || ''),
    disclosed: disclosedBoxOf(scrip, scrip.disclosed_quantity),
    validity: scrip.validity,
  })

/** What the gateway keeps of an order. */
export const getCartScripObject = (scrip: clsScripDetail) => ({
  symbol: scrip.symbol,
  _Series: scrip.Series,
  _InstrumentName: scrip.InstrumentName,
  _ExchangeName: scrip.ExchangeName,
  _ExpiryDate: scrip.ExpiryDate,
  _OptionType: scrip.OptionType,
  _StrikePrice: scrip.StrikePrice,
  MarketLot: scrip.MarketLot,
  PriceTick: scrip.PriceTick,
  SecurityDesc: scrip.SecurityDesc,
  DecimalLocator: scrip.DecimalLocator,
  ISIN: scrip.ISIN,
  TransactionType: scrip.TransactionType,
  OrderType: scrip.OrderType,
  Quantity: scrip.Quantity,
  Price: scrip.Price || 0,
  ProductType: storedProductOf(scrip),
  TriggerPrice: scrip.TriggerPrice || 0,
  sSurvMeasureDescription: scrip.sSurvMeasureDescription || null,
  is_amo: Boolean(scrip.is_amo),
  disclosed_quantity: scrip.disclosed_quantity || 0,
  validity: scrip.validity,
  validity_days: Number(scrip.validity_days) || undefined,
  scripDet: {
    token: scrip.scripDet.token,
    _MktSegId: scrip.scripDet.MktSegId,
    _MapMktSegId: scrip.scripDet.MapMktSegId,
  },
  maturityDate: scrip.maturityDate,
  expiryInMilliSec: scrip.expiryInMilliSec,
})

/** The order as it is placed. `identifier` is the cart's id, or the recommendation's. */
export function getOrderCartReqBody(scrip: WholeOrder, identifier: string) {
  const draft = draftOf(scrip)
  const price = Number(scrip.Price) || Number(scrip.LTP)
  return {
    scrip_info: scripInfoOf(scrip),
    transaction_type: draft.side,
    product_type:
      draft.product === c.C_S_PRODUCTTYPE_MARGIN_TEXT ? c.C_S_PRODUCTTYPE_INTRADAY_TEXT : draft.product,
    order_type: scrip.OrderType,
    quantity: draft.quantity,
    price: price ? formatPrice(scrip, price) : 0,
    trigger_price: formatPrice(scrip, Number(scrip.TriggerPrice) || 0),
    disclosed_quantity: disclosedQuantityOf(draft),
    validity: draft.validity,
    validity_days: Number(scrip.validity_days) || undefined,
    is_amo: Boolean(scrip.is_amo),
    order_identifier: identifier,
  } as OrderRequest
}
