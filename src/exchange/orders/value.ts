import { clsConstants as c, type Side } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { contractValueFactor } from '@/market/positions/mark-to-market'
import type { BrokerageRequest, MarginLeg, OrderMarginRequest } from '@/services/records'
import { getProductTypeValue } from '../order-codes'
import { limitOf, productOf, triggerOf, type MarketPrices, type OrderDraft } from './draft'
import { takesPrice, takesTrigger } from './order-types'
import { estimatedPriceOf, hasPrice, marketPriceOf, scaled } from './prices'
import { unitsOf } from './quantity'

export type BrokerageLeg = BrokerageRequest['legDetails'][number]

export const sideCodeOf = (side: string): Side =>
  side.toUpperCase() === c.C_S_ORDER_BUY_TEXT ? c.C_V_ORDER_BUY : c.C_V_ORDER_SELL

/**
 * False for a pair such as EURUSD: its price is in another currency, and only positions come with a reference rate. An
 * amount of rupees can then be neither told nor asked for.
 */
export const isPricedInRupees = ({
  InstrumentName,
  symbol,
}: Pick<clsScripDetail, 'InstrumentName' | 'symbol'>) =>
  !InstrumentName.trim().endsWith('CUR') || symbol.includes('INR')

/** What a price must be multiplied by to give the value of one unit: gold is quoted for 10 g and sold by the kg. */
export function calculateCVF(scrip: clsScripDetail) {
  const terms = {
    gen_num: scrip.genNumerator,
    gen_den: scrip.genDenominator,
    price_num: scrip.priceNumerator,
    price_den: scrip.priceDenominator,
  }
  return contractValueFactor(terms, scrip.scripDet.MapMktSegId)
}

/** The price at which an order is valued: its trigger, else its limit, else the market's. */
function valuedPriceOf(draft: OrderDraft, prices: MarketPrices) {
  if (takesTrigger(draft.priceTab)) return triggerOf(draft)
  return takesPrice(draft.priceTab) ? limitOf(draft) : marketPriceOf(draft.side, prices)
}

/** In rupees, with two decimals; undefined for a scrip that is priced in another currency. */
export function orderValueOf(draft: OrderDraft, prices: MarketPrices) {
  const { scrip, quantity } = draft
  if (!isPricedInRupees(scrip)) return undefined
  return (
    Number((valuedPriceOf(draft, prices) * unitsOf(scrip, quantity) * calculateCVF(scrip)).toFixed(2)) || 0
  )
}

/** One leg for a plain order, two for a cover order and three for a bracket order. */
export function marginLegsOf(draft: OrderDraft, prices: MarketPrices): MarginLeg[] {
  const { scrip, exits, original } = draft
  const main: MarginLeg = {
    LegNo: 1,
    BuyOrSell: sideCodeOf(draft.side),
    MarketSegmentId: scrip.scripDet.MktSegId,
    Token: scrip.scripDet.token,
    Quantity: draft.quantity,
    Price: scaled(scrip, estimatedPriceOf(draft, prices)),
    MktFlag: takesPrice(draft.priceTab) && hasPrice(scrip, draft.price) ? 0 : 1,
    OldPrice: scaled(scrip, original?.price ?? 0),
    OldQuantity: original?.quantity ?? 0,
    ProductType: getProductTypeValue(productOf(draft)),
    LegIndicator: 0,
    UserID: g.User.userId,
  }
  if (!exits) return [main]
  const stop = { ...main, LegNo: 2, Price: scaled(scrip, exits.stopPrice) }
  // The gateway expects a cover order's second leg as a sale, whatever the side of the first.
  if (exits.kind === 'cover') return [main, { ...stop, BuyOrSell: c.C_V_ORDER_SELL }]
  return [main, stop, { ...stop, LegNo: 3, Price: scaled(scrip, exits.stopTrigger) }]
}

/** `messageType` marks the legs of a multileg order or of a cart. A single leg never has one. */
export function marginRequest(legs: MarginLeg[], messageType?: string): OrderMarginRequest {
  const user = g.User
  return {
    UserID: user.userId,
    GroupID: user.groupId,
    UCCClientID: '',
    UCCGroupID: '',
    NoOfLegs: legs.length,
    ...(messageType && legs.length > 1 ? { MessageType: messageType } : { Mode: 'N' }),
    TemplateId: user.SITemplateId,
    UserCode: user.userCode,
    LegDetails: legs,
    FETraceId: `${user.userId}_${traceTime(new Date())}`,
    GroupCode: user.groupCode,
  }
}

/** The gateway's own order: weekday, minutes, year, hour, month, seconds. */
function traceTime(now: Date) {
  const weekday = ['Su', 'Mo', 'Tu', 'We', 'Th', 'Fr', 'Sa'][now.getDay()]
  const parts = [
    now.getMinutes(),
    now.getFullYear() % 100,
    now.getHours(),
    now.getMonth() + 1,
    now.getSeconds(),
  ]
  return weekday + parts.map((part) => String(part).padStart(2, '0')).join('')
}

/** Charges are worked out from price × quantity × `priceLocator`, so the quantity is in units in every segment. */
export function brokerageLegOf(draft: OrderDraft, prices: MarketPrices): BrokerageLeg {
  const { scrip } = draft
  return {
    legIndicator: 0,
    marketSegmentId: scrip.scripDet.MapMktSegId,
    series: scrip.Series,
    productType: productOf(draft),
    transactionType: sideCodeOf(draft.side),
    quantity: unitsOf(scrip, draft.quantity),
    price: limitOf(draft) || valuedPriceOf(draft, prices),
    instrument: scrip.InstrumentName,
    priceLocator: calculateCVF(scrip),
  }
}
