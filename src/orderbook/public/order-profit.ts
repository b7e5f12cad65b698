import type { clsScripDetail } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { toDecimals, toNumber, toWhole, type Numeric } from '@/market/numbers'
import type { OrderLeg, Traded } from './order-rows'

/** Texts with two decimals. */
export interface OrderProfit {
  PandL: string
  perPandL: string
}

/** An order or one of its legs. */
export type Fill = Pick<Traded, 'average_trade_price'> &
  Pick<OrderLeg, 'transaction_type' | 'traded_quantity'>

/** What a quantity is worth in rupees at a price, valued as positions are: lots and price factors count. */
const worthOf = (scrip: clsScripDetail, quantity: Numeric, price: Numeric) =>
  clsTradingMethod.CalculateMTM(
    0,
    quantity,
    price,
    scrip.MarketLot,
    scrip.genNumerator,
    scrip.genDenominator,
    scrip.priceNumerator,
    scrip.priceDenominator,
    0,
    scrip.scripDet.MapMktSegId,
  )

function resultOf(fill: Fill, scrip: clsScripDetail | undefined, price: Numeric | undefined) {
  const average = toNumber(fill.average_trade_price)
  if (!scrip || !average || !toNumber(price)) return undefined
  const quantity = toWhole(fill.traded_quantity)
  const cost = worthOf(scrip, quantity, average)
  const gain = worthOf(scrip, quantity, price!) - cost
  return { cost, gain: fill.transaction_type === 'BUY' ? gain : -gain }
}

/**
 * The profit of an order, or of several legs together, each against the average of its own trades. The percentage
 * refers to what the trades were worth. Returns nothing while anything traded lacks its average, scrip or price.
 */
export function profitOfFills(
  fills: readonly { fill: Fill; scrip?: clsScripDetail; price?: Numeric }[],
): OrderProfit | undefined {
  let [gain, cost] = [0, 0]
  for (const { fill, scrip, price } of fills) {
    if (!toWhole(fill.traded_quantity)) continue
    const result = resultOf(fill, scrip, price)
    if (!result) return undefined
    gain += result.gain
    cost += result.cost
  }
  if (!cost || !Number.isFinite(gain)) return undefined
  return { PandL: twoDecimals(gain), perPandL: twoDecimals((gain / cost) * 100) }
}

const twoDecimals = (value: number) => toDecimals(value, 2).replace(/^-(?=0\.00$)/, '')
