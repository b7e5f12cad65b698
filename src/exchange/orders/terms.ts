import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import type { Numeric } from '@/market/figures/numbers'
import type { Exits, OrderDraft } from './draft'
import { priceTabOf, takesPrice, takesTrigger } from './order-types'
import { formatPrice } from './prices'

const captions = {
  priceTab: 'type',
  price: 'limit',
  trigger: 'trigger',
  stopTrigger: 'stop-loss trigger',
  stopPrice: 'stop-loss price',
  target: 'target',
  stopJump: 'trailing stop-loss',
  ltpJump: 'price change for the trailing stop-loss',
}
const typeNames: Record<string, string> = {
  [c.C_S_ORDER_MARKET_TEXT]: 'Market',
  [c.C_S_ORDER_LIMIT_TEXT]: 'Limit',
  [c.C_S_ORDER_SLMARKET_TEXT]: 'SL-M',
  [c.C_S_ORDER_SLLIMIT_TEXT]: 'SL',
}
type Term = keyof typeof captions
const terms = Object.keys(captions) as Term[]

/** What a modification writes anew besides the quantity, as the ticket shows it. "" is none, undefined is unknown. */
export type OrderTerms = { readonly [Name in Term]?: string }

/** The terms of an order in the gateway's words. */
interface Booked {
  order_type: string
  order_price?: Numeric
  trigger_price?: Numeric
  bracket_details: {
    stoploss_trigger_price?: Numeric
    stoploss_price?: Numeric
    profit_price?: Numeric
    stoploss_jump_price?: Numeric
    ltp_jump_price?: Numeric
  }
}

export function termsOf({ priceTab, price, trigger, exits, original }: OrderDraft): OrderTerms {
  const plain = { priceTab, price, trigger }
  if (!exits) return plain
  const { kind, stopTrigger, stopPrice, target, stopJump, ltpJump } = exits
  if (kind === 'cover') return { ...plain, stopTrigger, stopPrice, stopJump: '' }
  if (original?.isTrailKnown === false) return { ...plain, stopTrigger, stopPrice, target }
  return { ...plain, stopTrigger, stopPrice, target, stopJump, ltpJump }
}

export function bookedTermsOf(
  scrip: clsScripDetail,
  { bracket_details: exits, ...order }: Booked,
): OrderTerms {
  const textOf = (price: Numeric | undefined) =>
    price === undefined ? undefined : Number(price) ? formatPrice(scrip, price) : ''
  const priceTab = priceTabOf(order.order_type)
  return {
    priceTab,
    price: priceTab && (takesPrice(priceTab) ? textOf(order.order_price) : ''),
    trigger: priceTab && (takesTrigger(priceTab) ? textOf(order.trigger_price) : ''),
    stopTrigger: textOf(exits.stoploss_trigger_price),
    stopPrice: textOf(exits.stoploss_price),
    target: textOf(exits.profit_price),
    stopJump: textOf(exits.stoploss_jump_price),
    ltpJump: textOf(exits.ltp_jump_price),
  }
}

const areKnown = (name: Term, was: OrderTerms, now: OrderTerms) =>
  was[name] !== undefined && now[name] !== undefined

/** What somebody has changed. A trailing stop moves by itself, and so may one whose trail the gateway doesn't tell. */
function changesOf(was: OrderTerms, now: OrderTerms) {
  const isTrailing = was.stopJump !== '' || Boolean(now.stopJump)
  const movesItself = (name: Term) => isTrailing && (name === 'stopTrigger' || name === 'stopPrice')
  return terms.filter((name) => areKnown(name, was, now) && was[name] !== now[name] && !movesItself(name))
}

/** "its limit is now 90.00, not 100.00"; "" when nothing has changed. */
export function describeChanges(was: OrderTerms, now: OrderTerms) {
  const isSame = (one: Term, other: Term) => was[one] === was[other] && now[one] === now[other]
  // The prices of a cover order's stop-loss leg are also those of its stop-loss.
  const isTwice = (name: Term) =>
    (name === 'price' && isSame(name, 'stopPrice')) || (name === 'trigger' && isSame(name, 'stopTrigger'))
  return changesOf(was, now)
    .filter((name) => !isTwice(name))
    .map((name) => {
      const [before = '', after = ''] = [was[name]!, now[name]!].map((text) => typeNames[text] ?? text)
      if (!after) return `it has no ${captions[name]} any more`
      return `its ${captions[name]} is now ${after}${before && `, not ${before}`}`
    })
    .join('; ')
}

/** Terms that make sense only together: a typed limit must not become a market order because the type has changed. */
const groups: Term[][] = [
  ['priceTab', 'price', 'trigger'],
  ['stopTrigger', 'stopPrice'],
  ['target'],
  ['stopJump', 'ltpJump'],
]

/** Brings the book's terms into a draft, except where the client has typed others. */
export function followBook(draft: OrderDraft, was: OrderTerms, now: OrderTerms) {
  const typed = termsOf(draft)
  for (const group of groups.filter((names) => names.every((name) => typed[name] === was[name])))
    for (const name of group.filter((one) => areKnown(one, was, now) && was[one] !== now[one])) {
      const change = { [name]: now[name] }
      if (name === 'priceTab' || name === 'price' || name === 'trigger') Object.assign(draft, change)
      else draft.exits = { ...draft.exits, ...change } as Exits
    }
}

/** The terms as the book has them now. What it doesn't tell this time is as it was. */
export const latestTerms = (was: OrderTerms, now: OrderTerms): OrderTerms => ({
  ...was,
  ...Object.fromEntries(terms.filter((name) => areKnown(name, was, now)).map((name) => [name, now[name]])),
})
