import type { Client } from '../../accounts/client'
import { paise, valueOf } from '../../exchange/contract-value'
import { fundsOf, isDelivery, marginFor } from '../../exchange/funds'
import { findPosition, netQuantity } from '../../exchange/ledger'
import { hasExits, signOf, type Side } from '../../exchange/order'
import { Refusal } from '../../http/router'
import { locatorOf, type Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { prices } from '../../market/prices'
import { segmentList, segments } from '../../market/segments'
import { fieldsOf, listOf, numberOf, success, textOf } from '../gateway'
import { productOf, quantityOf, trading, type Fields } from './requests'

interface Leg {
  instrument: Instrument
  product: string
  side: Side
  quantity: number
  price: number
  /** The order as it stands, when the leg is for a modification. */
  old: { quantity: number; price: number }
}

function legOf(value: unknown): Leg {
  const leg = fieldsOf(value)
  const instrument = instruments.find(numberOf(leg.MarketSegmentId), textOf(leg.Token))
  if (!instrument) throw new Refusal(400, `There is no scrip ${textOf(leg.Token)}`)
  // The legs of a multileg order come in units on MCX too, where orders count lots.
  const units =
    numberOf(leg.LegIndicator) && instrument.nSegmentId === segments.mcx.id ? instrument.nRegularLot : 1
  return {
    instrument,
    // The app sends an offer for sale with the code of intraday.
    product: productOf(instrument.nSegmentId === segments.offers.id ? 'OFS' : leg.ProductType, instrument),
    side: numberOf(leg.BuyOrSell) === 1 ? 'BUY' : 'SELL',
    quantity: quantityOf(leg.Quantity) / units,
    price: numberOf(leg.Price) / locatorOf(instrument) || prices.last(instrument),
    old: {
      quantity: numberOf(leg.OldQuantity) / units,
      // The old price of a spread is a difference.
      price:
        (!numberOf(leg.LegIndicator) && numberOf(leg.OldPrice) / locatorOf(instrument)) ||
        prices.last(instrument),
    },
  }
}

/** What closes a position or comes out of the holdings needs no margin. */
function marginOfLeg({ ledger }: Client, { instrument, product, side, quantity, price }: Leg): number {
  if (side === 'SELL' && isDelivery(instrument, product)) return 0
  const held = findPosition(ledger, instrument, product)
  const closes = held ? Math.max(0, -signOf(side) * netQuantity(held)) : 0
  return marginFor(instrument, product, side, Math.max(0, quantity - closes), price)
}

/** Twenty rupees an order, or 0.03 % when that is less. */
const brokerageOf = (value: number) => Math.min(20, value * 0.0003)

function marginReply(client: Client, body: unknown) {
  // The further legs of a cover or bracket order only close the first.
  const legs = listOf(fieldsOf(body).LegDetails)
    .map(legOf)
    .filter(({ product }, i) => i === 0 || !hasExits(product))
  const released = legs.reduce((sum, leg) => sum + marginOfLeg(client, { ...leg, ...leg.old }), 0)
  const needed = legs.reduce((sum, leg) => sum + marginOfLeg(client, leg), 0)
  const brokerage = legs.reduce(
    (sum, { instrument, quantity, price }) => sum + brokerageOf(valueOf(instrument, quantity, price)),
    0,
  )
  const { available } = fundsOf(client.ledger)
  return success({
    status: '200',
    result: {
      ApproxMargin: needed.toFixed(2),
      AvailableMargin: available.toFixed(2),
      ShortFall: Math.max(0, needed - released - available).toFixed(2),
      Brokerage: brokerage.toFixed(2),
    },
  })
}

/** Per cent of the order's value: securities tax on sales, the exchange's charge, stamp duty on purchases. */
const rates = {
  share: { tax: 0.1, exchange: 0.00297, stamp: 0.015 },
  contract: { tax: 0.02, exchange: 0.00173, stamp: 0.002 },
}

/** Spread and multileg legs count lots on these currency markets; every other leg counts units. */
const currencyLots = [segments.bseCurrency.mask, segments.msxCurrency.mask]
const unitsOf = (leg: Fields) =>
  quantityOf(leg.quantity) *
  (numberOf(leg.legIndicator) >= 5 && currencyLots.includes(numberOf(leg.marketSegmentId)) ? 1000 : 1)

function charges(body: unknown) {
  const sums = {
    orderValue: 0,
    brokerage: 0,
    securitiesTransactionTax: 0,
    transactionCharges: 0,
    stampDuty: 0,
  }
  let deliveries = 0
  for (const value of listOf(fieldsOf(body).legDetails)) {
    const leg = fieldsOf(value)
    const cash = segmentList.some(
      ({ mask, api }) => mask === numberOf(leg.marketSegmentId) && api.endsWith('_EQ'),
    )
    const { tax, exchange, stamp } = cash ? rates.share : rates.contract
    const amount = numberOf(leg.price) * unitsOf(leg) * (numberOf(leg.priceLocator) || 1)
    const buys = numberOf(leg.transactionType) === 1
    sums.orderValue += amount
    sums.brokerage += brokerageOf(amount)
    sums.transactionCharges += (amount * exchange) / 100
    if (buys) sums.stampDuty += (amount * stamp) / 100
    else sums.securitiesTransactionTax += (amount * tax) / 100
    if (cash && !buys && textOf(leg.productType) === 'DELIVERY') deliveries++
  }
  const sebiCharges = sums.orderValue * 0.000001
  const dpCharges = deliveries * 13.5
  const gst = 0.18 * (sums.brokerage + sums.transactionCharges + sebiCharges)
  const { orderValue, ...costs } = sums
  const all = { ...costs, gst, sebiCharges, dpCharges, clearingCharges: 0 }
  const total = Object.values(all).reduce((sum, cost) => sum + paise(cost), 0)
  return {
    ...Object.fromEntries(
      Object.entries({ orderValue, totalBrokerageAndCharges: total, ...all }).map(([name, amount]) => [
        name,
        amount.toFixed(2),
      ]),
    ),
    disclaimer: 'Charges are approximate and may differ on the contract note.',
  }
}

export const routes = [
  trading('POST', 'v1/getOrderMarginInfo', ({ body }, client) => marginReply(client, body)),
  trading('POST', 'v1/brokerage-and-charges', ({ body }) => success(charges(body))),
]
