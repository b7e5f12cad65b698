/*
 * Words the confirmation of an order from the request that was sent, so nothing is looked up
 * again. Multileg and spread orders are put together here in full. For single orders this code
 * works out the size, the price and the exits, and `placedSentence` joins them.
 */
import { clsConstants as c } from '@/core/constants'
import type { Exits } from '@/exchange/orders/draft'
import { placedSentence, scripInfoText } from '@/exchange/orders/wording'
import type { BracketOrderRequest, CoverOrderRequest, MultilegOrderRequest, OrderRequest } from '@/services'

/** `units` is the first leg's size where its `quantity` counts lots, as on the currency markets. */
export function multilegSentence(
  { type, leg_details }: MultilegOrderRequest,
  totallot?: number,
  units?: number,
) {
  const legs = leg_details.slice(0, type === '3L' ? 3 : 2)
  const contracts = legs.map(({ scrip_info }) => scripInfoText(scrip_info, true))
  if (type === 'SPREAD') {
    const sides = legs.map(({ transaction_type }, leg) => `${transaction_type} ${contracts[leg]!}`)
    // Without a lot count, or with 0, the size is left out. With 2 lots and a first leg of 100 it
    // reads " for 2 Lot (100 shares)".
    const size = totallot ? ` for ${totallot} Lot (${units ?? legs[0]!.quantity} shares)` : ''
    return `You have placed a Spread Order to ${sides.join(' and ')}${size}`
  }
  if (type !== '2L' && type !== '3L') return ''
  // The last contract is set apart by "&": three give "A, B & C", two give "A & B".
  const named = [contracts.slice(0, -1).join(', '), ...contracts.slice(-1)].join(' & ')
  return `Your Multileg order consisting of ${named} has been placed Successfully!`
}

export type SingleOrderRequest = OrderRequest | CoverOrderRequest | BracketOrderRequest

const shareExchanges: string[] = [c.C_S_NSE_EQ_API, c.C_S_BSE_EQ_API, c.C_S_MCXSX_EQ_API]
/**
 * On these segments `quantity` counts units and has to be divided by the market lot.
 */
const contractsInUnits: string[] = [c.C_S_NSE_DERV_API, c.C_S_BSE_DERV_API, c.C_S_NCDEX_DERV_API]

function sizeText(
  { scrip_info: { exchange }, marketLot }: SingleOrderRequest,
  quantity: number,
  withUnits: boolean,
) {
  // Outside those segments the quantity is shown undivided: as a plain number for shares,
  // otherwise as lots, so 2 with a market lot of 100 stays "2 Lot".
  if (!contractsInUnits.includes(exchange))
    return shareExchanges.includes(exchange) ? `${quantity}` : `${quantity} Lot`
  // Without a market lot there is nothing to divide by, so the bare quantity is shown.
  if (!marketLot) return `${quantity}`
  // A quantity of 100 with a market lot of 50 gives "2 Lot (100)", or "2 Lot" for cover and
  // bracket orders.
  return `${quantity / marketLot} Lot${withUnits ? ` (${quantity})` : ''}`
}

/**
 * Every missing price becomes "0", including the target of a cover order, which has no profit leg.
 */
function exitsOf(request: CoverOrderRequest | BracketOrderRequest): Omit<Exits, 'ltpJump'> {
  const { legs, trail } = request.stoploss_leg
  const isBracket = 'profit_leg' in request
  return {
    kind: isBracket ? 'bracket' : 'cover',
    stopTrigger: String(legs[0]?.trigger_price ?? 0),
    stopPrice: String(legs[0]?.price ?? 0),
    stopJump: String(trail?.stoploss_jump_price ?? 0),
    target: String((isBracket && request.profit_leg.legs[0]?.price) || 0),
  }
}

/** Repeats a regular, stop-loss, cover or bracket order from its request. */
export function orderSentence(request: SingleOrderRequest) {
  // Only cover and bracket requests have a `main_leg`, which then holds the quantity and the
  // price.
  const hasExits = 'main_leg' in request
  const { quantity, price } = hasExits ? request.main_leg : request
  const type = hasExits ? '' : request.order_type
  const isStopMarket = type === c.C_S_ORDER_STOPLOSS_MARKET_TEXT
  const isStopLimit = type === c.C_S_ORDER_STOPLOSS_TEXT
  // A cover or bracket order is taken to be at market when its price is 0, as a number or as text
  // such as "0.00"; the others go by their order type.
  const isMarket = hasExits ? !Number(price) : isStopMarket || type === c.C_S_ORDER_REGULARLOT_MARKET_TEXT
  const what = `${sizeText(request, quantity, !hasExits)} shares of ${scripInfoText(request.scrip_info)}`
  return placedSentence({
    order: `${request.transaction_type} ${what} @ ${isMarket ? 'Market Price' : price}`,
    isStopLoss: isStopMarket || isStopLimit,
    trigger: isStopLimit && !hasExits ? request.trigger_price : undefined,
    exits: hasExits ? exitsOf(request) : null,
    price: String,
  })
}
