import { clsConstants as c } from '@/core/constants'
import { disclosedCaption } from '@/exchange/orders/disclosed'
import { daysOf, productOf, triggerOf, type Exits, type OrderDraft } from '@/exchange/orders/draft'
import { takesTrigger } from '@/exchange/orders/order-types'
import { formatPrice } from '@/exchange/orders/prices'
import { countsLots, lotSizeOf, unitsOf } from '@/exchange/orders/quantity'
import { draftPriceText, quantityText, tradedText } from '@/exchange/orders/wording'
import { nameOf } from '../ticket/products'

type Line = [text: string, value: string | number | false]

/** Lots are shown with their units in every segment, so that neither can be taken for the other. */
function sizeText({ scrip, quantity }: OrderDraft) {
  const units = countsLots(scrip) && lotSizeOf(scrip) > 1 ? ` (${unitsOf(scrip, quantity)})` : ''
  return quantityText(scrip, quantity) + units
}

function exitLines({ scrip }: OrderDraft, exits: Exits): Line[] {
  const price = (typed: string) => Number(typed) !== 0 && formatPrice(scrip, typed)
  const isBracket = exits.kind === 'bracket'
  return [
    ['Stop Loss Limit', price(exits.stopPrice) || 'Market Price'],
    ['Stop Loss Trigger', price(exits.stopTrigger)],
    ['Trailing STOP Loss', isBracket && price(exits.stopJump)],
    ['Price Change', isBracket && price(exits.ltpJump)],
    ['Book Profit', isBracket && price(exits.target)],
  ]
}

/** Cover and bracket orders go out without these, so they must not be promised. */
const termLines = (order: OrderDraft): Line[] => [
  ['Trigger Price', takesTrigger(order.priceTab) && formatPrice(order.scrip, triggerOf(order))],
  ['Validity', order.validity],
  [
    `Disclosed ${disclosedCaption(order.scrip) === 'Quantity' ? 'Qty' : 'Lot'}`,
    Number(order.disclosed) || false,
  ],
  ['No Of Days', order.validity === c.C_S_VALUE_GTD && daysOf(order)],
]

/** An after-market order keeps its mark once its market has opened, but the exchange has given it a number by then. */
export const waitsForSession = ({ isAmo, exits, original }: OrderDraft) =>
  isAmo && !exits && !Number(original?.exchangeOrderNo)

/** Everything that goes out with the order, as the confirmation lists it. */
export function confirmationLines(order: OrderDraft) {
  const hasEntry = order.quantity > 0
  // A cover order's stop-loss leg has no price but those of its exit.
  const isStopLeg = order.exits !== null && takesTrigger(order.priceTab)
  const lines: Line[] = [
    ['Exchange', order.scrip.displayExchange],
    ['Product', nameOf(productOf(order))],
    ['Quantity', hasEntry && sizeText(order)],
    ['Already Traded', hasEntry && (tradedText(order) || false)],
    ['Price', hasEntry && !isStopLeg && draftPriceText(order)],
    ...(order.exits ? exitLines(order, order.exits) : termLines(order)),
  ]
  return lines.flatMap(([text, value]) => (value === false ? [] : [{ text, value: String(value) }]))
}
