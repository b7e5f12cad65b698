import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import type { RuleSet } from './exchanges'

export type Price = number | string | null | undefined

interface Order {
  /** The mapped id. */
  segment: number | string
  price: Price
  /** Of the leg that closes a cover or bracket order. */
  secondPrice: Price
  product: string
}

/** A market order may be kept near the last price by a percentage. */
interface Protection {
  /** Whether the field applies; undefined leaves it as it is. */
  applies?: boolean
  /** What the broker proposes, "" for nothing. */
  percentage: number | ''
}

/** An empty price is left to the market like 0; a missing one is no price at all. */
export const isZero = (price: Price) => price != null && Number(price) === 0
const isBracketAtMarket = ({ product, secondPrice }: Order) =>
  product === c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT && isZero(secondPrice)
const isAtMarket = (order: Order) => isZero(order.price) || isBracketAtMarket(order)

/** The broker's list is in hundredths of a percent. */
function proposed({ segment }: Order) {
  const hundredths = parseInt(g.User.marketProtPercList?.getItem(segment) ?? '', 10)
  return Number.isNaN(hundredths) ? '' : hundredths / 100
}

type Rule = (order: Order) => Protection

const asItIs: Rule = () => ({ percentage: '' })
const forBrackets: Rule = (order) => ({ applies: isBracketAtMarket(order), percentage: '' })
const atMarket: Rule = (order) => ({ applies: isAtMarket(order), percentage: '' })
const atMarketWithProposal: Rule = (order) => ({
  applies: isAtMarket(order),
  percentage: isAtMarket(order) ? proposed(order) : '',
})
/** Follows the broker's list in these segments, if they are in it. */
const byList =
  (segments: number[], otherwise: Rule): Rule =>
  (order) => {
    const isListed = g.User.marketProtPercList?.ContainsKey(order.segment)
    if (!isListed || !segments.includes(Number(order.segment))) return otherwise(order)
    if (!isAtMarket(order)) return { applies: false, percentage: '' }
    const percentage = proposed(order)
    return { applies: Number(percentage) > 0 || undefined, percentage }
  }

// prettier-ignore
const protections: Record<RuleSet, Rule> = {
  clsNSE:    forBrackets,
  clsBSE:    atMarket,
  clsNSX:    forBrackets,
  clsBSECDX: atMarketWithProposal,
  clsMCXSX:  byList([c.C_V_MAPPED_MSX_CASH, c.C_V_MAPPED_MSX_FAO], forBrackets),
  clsMCX:    byList([c.C_V_MAPPED_MCX_DERIVATIVES], asItIs),
  clsICEX:   byList([c.C_V_MAPPED_ICEX_DERIVATIVES], asItIs),
  clsNCDEX:  forBrackets,
  clsNSEL:   forBrackets,
  clsNMCE:   forBrackets,
  clsNSEOTS: asItIs,
}

export const protectionOf = (rules: RuleSet, order: Order) => protections[rules](order)
