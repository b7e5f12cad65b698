import { validateLTPPriceBand, type BandCheck } from '@/core/common/price-band'
import { clsConstants as c, type SideText } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/figures/numbers'
import { derivePriceforMarketOrder } from '../market-prices'
import { returnPrecisionForPrice } from '../quantities-and-prices'
import { limitOf, productOf, triggerOf, type MarketPrices, type OrderDraft } from './draft'
import { orderTypeOf, takesTrigger } from './order-types'
import type { Direction } from './quantity'

// Ticks are counted in whole units of the decimal locator. In rupees, 100.05 / 0.05 is just below 2001.

export const locatorOf = (scrip: clsScripDetail) =>
  Number(scrip.DecimalLocator) || c.C_V_NORMAL_DECIMALLOCATOR

const tickDecimalsOf = (scrip: clsScripDetail) =>
  String(tickUnitsOf(scrip) / locatorOf(scrip)).split('.')[1]?.length ?? 0

/** Some contracts have a finer tick than others of their segment. A limit with fewer decimals is another price. */
export const precisionOf = (scrip: clsScripDetail) =>
  Math.max(
    returnPrecisionForPrice(scrip.scripDet.MktSegId, String(locatorOf(scrip)).length - 1),
    tickDecimalsOf(scrip),
  )

/** A price in rupees as whole units of the locator. */
export const scaled = (scrip: clsScripDetail, price: Numeric) =>
  Math.round(Number(price) * locatorOf(scrip)) || 0

const tickUnitsOf = (scrip: clsScripDetail) => Number(scrip.PriceTick) || 1

const isNumber = (price: Numeric | undefined) =>
  String(price ?? '').trim() !== '' && Number.isFinite(Number(price))

/** A price with the scrip's decimals; "" for an empty field or a lone sign. */
export const formatPrice = (scrip: clsScripDetail, price: Numeric | undefined) =>
  isNumber(price) ? Number(price).toFixed(precisionOf(scrip)) : ''

/**
 * What was typed, with at least the scrip's decimals. Further ones stay: a price between two ticks must be refused, and
 * never become another price.
 */
export function completePrice(scrip: clsScripDetail, typed: string) {
  const decimals = typed.split('.')[1]?.trim().length ?? 0
  return isNumber(typed) ? Number(typed).toFixed(Math.max(precisionOf(scrip), decimals)) : ''
}

/** The tick in rupees. */
export const tickOf = (scrip: clsScripDetail) => formatPrice(scrip, tickUnitsOf(scrip) / locatorOf(scrip))

/** A price with more decimals than the locator has is on no tick. */
export const isOnTick = (scrip: clsScripDetail, price: Numeric) =>
  Number((Number(price) * locatorOf(scrip) || 0).toFixed(6)) % tickUnitsOf(scrip) === 0

export function downToTick(scrip: clsScripDetail, price: Numeric) {
  const ticks = (Number(price) * locatorOf(scrip)) / tickUnitsOf(scrip)
  return (Math.floor(Number(ticks.toFixed(6))) * tickUnitsOf(scrip)) / locatorOf(scrip)
}

/** One tap on a price's minus or plus button: a tick, never below `least`, and with `snap` down onto a tick. */
export function stepPrice(
  scrip: clsScripDetail,
  price: Numeric,
  direction: Direction,
  snap = true,
  least = 0,
) {
  const step = direction === 'plus' ? tickUnitsOf(scrip) : -tickUnitsOf(scrip)
  const moved = Math.max(least * locatorOf(scrip), scaled(scrip, price) + step) / locatorOf(scrip)
  return formatPrice(scrip, snap ? downToTick(scrip, moved) : moved)
}

/** Whether a price field holds a limit. Only commodities can trade at 0 or below; elsewhere 0 means "at market". */
export const hasPrice = (scrip: clsScripDetail, price: Numeric) =>
  isNumber(price) && (Number(price) > 0 || clsTradingMethod.isCommodityExchange(scrip.scripDet.MapMktSegId))

/**
 * The two ends of the feed's range text, "2650.10-3239.00", whichever comes first; "-" when it is not known. Either may
 * be negative.
 */
export function dayBandOf(range: string | undefined) {
  const [, ...ends] = /^\s*(-?[\d.]+)\s*-\s*(-?[\d.]+)\s*$/.exec(range ?? '') ?? []
  const [low = '-', high = '-'] = ends.sort((one, other) => Number(one) - Number(other))
  return { low, high }
}

/** False for an empty field, and while an end of the day's range is not known. */
export function isOutsideBand(price: Numeric, { low, high }: MarketPrices) {
  if (!isNumber(price) || price === '0' || !Number(low) || !Number(high)) return false
  return Number(price) < Number(low) || Number(price) > Number(high)
}

/** The price to show for a market order: the last one, else the best on the other side, its own side, the close. */
export function marketPriceOf(side: SideText, { last, bid, offer, close }: MarketPrices) {
  const best = side === c.C_S_ORDER_BUY_TEXT ? [offer, bid] : [bid, offer]
  return [last, ...best, close].map(Number).find(Boolean) ?? 0
}

/** The price at which margin is asked for. For a market order it includes the protection. */
export function estimatedPriceOf(draft: OrderDraft, prices: MarketPrices) {
  if (draft.priceTab !== c.C_S_ORDER_MARKET_TEXT) return limitOf(draft) || triggerOf(draft)
  const { scrip, side, protection } = draft
  const { bid, offer, last, close, low, high } = prices
  const [type, tick] = [c.C_V_ORDER_REGULARLOT_MARKET, tickUnitsOf(scrip)]
  // prettier-ignore
  return derivePriceforMarketOrder(side, type, 0, tick, locatorOf(scrip), protection, bid, offer, last, close, low, high)
}

interface BandedOrder {
  scrip: clsScripDetail
  side: SideText
  orderType: string
  /** Without one, as at market, the order is measured at the last price. */
  price?: Numeric
  isSpread?: boolean
  product?: string
  stopTrigger?: Numeric
}

/** Checks an order against the broker's bands around the last price. Without any price there is nothing to measure. */
export function checkBand(order: BandedOrder, prices: { last?: Numeric; close?: Numeric }): BandCheck {
  const { scrip, isSpread = Number(scrip.Spread) } = order
  const [last, close] = [Number(prices.last) || 0, Number(prices.close) || 0]
  if (!last && !close) return { valid: true, isRestrictive: false, errorMsg: '' }
  return validateLTPPriceBand(
    scrip.scripDet.MktSegId,
    scrip.symbol,
    scrip.isIndex ? 'INDEX' : isSpread ? 'SPREAD' : 'STOCK',
    scrip.InstrumentName,
    order.orderType,
    order.side,
    last,
    close,
    order.price ?? (last || close),
    last,
    locatorOf(scrip),
    order.product ?? '',
    order.stopTrigger,
  )
}

export function checkPriceBand(draft: OrderDraft, prices: MarketPrices) {
  const { scrip, side, priceTab } = draft
  const own = takesTrigger(priceTab) ? triggerOf(draft) : limitOf(draft)
  const price = priceTab === c.C_S_ORDER_MARKET_TEXT ? undefined : own
  const exits = { product: productOf(draft), stopTrigger: draft.exits?.stopTrigger }
  return checkBand({ ...exits, scrip, side, price, orderType: orderTypeOf(priceTab) }, prices)
}
