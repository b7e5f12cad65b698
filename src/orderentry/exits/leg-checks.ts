import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { checkPrices, checkTick } from '@/exchange/orders/checks'
import { newDraft, type Exits } from '@/exchange/orders/draft'
import { formatPrice } from '@/exchange/orders/prices'
import type { ExitRanges } from './ranges'

export type ExitField = Exclude<keyof Exits, 'kind'>

/** Why the legs cannot be taken, and the field in which to correct them. */
export interface LegObjection {
  field: ExitField
  message: string
}

/** The entry that the exits protect. */
export interface MainLeg {
  isBuy: boolean
  /** 0 where the exits are measured against the last price. */
  price: number
  last: number
}

export const noLastPrice = 'Market order not allowed as LTP is unavailable.'

/** A price change without a step would look like a trailing stop-loss, and never move it. */
export function checkTrail({ stopJump, ltpJump }: Exits): LegObjection | undefined {
  if (!Number(ltpJump) || Number(stopJump)) return undefined
  return { field: 'stopJump', message: 'Trailing Stop Loss must be provided' }
}

/** The stop-loss must lie on the losing side of the entry, and the target on the other. An empty leg passes. */
export function validatePriceForMPBracket(
  exits: Exits,
  { isBuy, price, last }: MainLeg,
): LegObjection | undefined {
  const reference = price || last
  if (!reference) return { field: 'stopTrigger', message: noLastPrice }
  const than = price ? 'than Main Leg Price.' : 'than LTP.'
  const [losing, winning] = isBuy ? ['lesser', 'greater'] : ['greater', 'lesser']
  const gain = (typed: string) => (typed ? (Number(typed) - reference) * (isBuy ? 1 : -1) : NaN)
  if (gain(exits.stopTrigger) >= 0)
    return { field: 'stopTrigger', message: `SL Trigger Price should be ${losing} ${than}` }
  if (exits.kind === 'bracket' && gain(exits.target) <= 0)
    return { field: 'target', message: `Profit Price should be ${winning} ${than}` }
  return undefined
}

const rangeNames = { stopTrigger: 'Trigger', stopPrice: 'Limit', target: 'Profit' }

export function validatePriceForRange(scrip: clsScripDetail, exits: Exits, ranges: ExitRanges) {
  for (const field of ['stopTrigger', 'stopPrice', 'target'] as const) {
    const { low, high } = ranges[field]
    const entry = Number(exits[field])
    if (!entry || (entry >= low && entry <= high)) continue
    const range = `${formatPrice(scrip, low)} - ${formatPrice(scrip, high)}`
    return {
      field,
      message: `Entered ${rangeNames[field]} Price not in range: ${range}`,
    } satisfies LegObjection
  }
  return undefined
}

export const stopTabOf = ({ stopPrice }: Exits) =>
  Number(stopPrice) ? c.C_S_ORDER_SLLIMIT_TEXT : c.C_S_ORDER_SLMARKET_TEXT

/** The exits reach the exchange only after the entry has traded. One that it refuses would leave the position open. */
export function checkAsOrders(
  scrip: clsScripDetail,
  exits: Exits,
  { isBuy }: MainLeg,
): LegObjection | undefined {
  const draft = newDraft(scrip, {
    side: isBuy ? c.C_S_ORDER_SELL_TEXT : c.C_S_ORDER_BUY_TEXT,
    priceTab: stopTabOf(exits),
    price: exits.stopPrice,
    trigger: exits.stopTrigger,
  })
  // A cancelled stop-loss leg may come without its price.
  const stop = Number(exits.stopTrigger) ? checkPrices(draft) : undefined
  if (stop) return { field: stop.field === 'price' ? 'stopPrice' : 'stopTrigger', message: stop.message }
  for (const field of ['target', 'ltpJump', 'stopJump'] as const) {
    const message =
      Number(exits[field]) < 0 ? 'Price cannot be negative' : checkTick(scrip, exits[field], 'price')?.message
    if (message) return { field, message }
  }
  return undefined
}
