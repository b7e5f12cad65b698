import { amountText } from '@/market/figures/figure-texts'
import { toPaise } from '@/market/figures/money'
import type { Numeric } from '@/market/figures/numbers'
import type { MFSchemeRow, MFSIPSchemeRow } from '@/services'
import type { FundOrderType } from '../public/scheme-order'
import { toUnitParts, unitsText } from './counts'

type Limit = Numeric | undefined

/**
 * The range of an order, in paise or in ten-thousandths of a unit. A `most` or a `multiple` of 0 is no limit. One that is
 * not known is none either: the gateway checks them all.
 */
export interface Limits {
  least: number
  most: number
  multiple: number
  /** How the limits are told to the client. */
  leastText: string
  mostText: string
  multipleText: string
}

const rupees = (paise: number) => `₹ ${amountText(paise / 100)}`
const units = (parts: number) => `${unitsText(parts)} units`

function inRupees(least: Limit, most: Limit, multiple: Limit): Limits {
  const [from, to, step] = [toPaise(least), toPaise(most), toPaise(multiple)]
  return {
    least: from,
    most: to,
    multiple: step,
    leastText: rupees(from),
    mostText: rupees(to),
    multipleText: rupees(step),
  }
}

function inUnits(least: number, most: number, multiple: number): Limits {
  return {
    least,
    most,
    multiple,
    leastText: units(least),
    mostText: units(most),
    multipleText: units(multiple),
  }
}

/**
 * Limits in rupees for an order in units. Rounded inwards to whole multiples, so that units at the limit are worth enough
 * and are taken.
 */
function unitsWorth(least: Limit, most: Limit, nav: Limit, multiple: Limit): Limits {
  const parts = (worth: Limit = 0) => (Number(nav) > 0 ? (Number(worth) / Number(nav)) * 10_000 : 0)
  const step = toUnitParts(multiple) || 1
  // Binary fractions may lie a hair beside the whole number.
  const from = Math.ceil((parts(least) - 1e-6) / step) * step
  const to = Math.floor((parts(most) + 1e-6) / step) * step
  return inUnits(from, to, toUnitParts(multiple))
}

/** What the gateway will take. `plan` has the terms of the chosen frequency, `to` is the scheme that a switch goes to. */
export function limitsOf(
  orderType: FundOrderType,
  scheme: MFSchemeRow,
  plan?: MFSIPSchemeRow,
  to?: MFSchemeRow,
): Limits {
  const { nav, redeem_multiples_units } = scheme
  const toRange = [to?.minimum_purchase_amount, to?.maximum_purchase_amount] as const
  const planRange = [plan?.sip_min_amount, plan?.sip_max_amount] as const
  switch (orderType) {
    case 'lumpsum':
      return inRupees(
        scheme.minimum_purchase_amount,
        scheme.maximum_purchase_amount,
        scheme.purchase_amount_multiplier,
      )
    case 'sip':
      return inRupees(...planRange, plan?.multiplier_amount)
    case 'stp':
      return inRupees(...toRange, to?.purchase_amount_multiplier)
    case 'redeem':
      return inUnits(
        toUnitParts(scheme.min_redeem_units),
        toUnitParts(scheme.maximum_redemption_qty),
        toUnitParts(redeem_multiples_units),
      )
    case 'switch':
      return unitsWorth(...toRange, nav, redeem_multiples_units)
    case 'swp': {
      const limits = unitsWorth(...planRange, nav, redeem_multiples_units)
      // The client knows the limits of a plan in rupees.
      const [least, most] = planRange.map((worth) => `units worth ${rupees(toPaise(worth))}`)
      return { ...limits, leastText: least!, mostText: most! }
    }
  }
}

/** Why an amount or a number of units is refused, or "". */
export function limitObjection(count: number, limits: Limits) {
  if (count < limits.least) return `Please enter at least ${limits.leastText}.`
  if (limits.most > 0 && count > limits.most) return `Please enter at most ${limits.mostText}.`
  return limits.multiple > 0 && count % limits.multiple
    ? `Please enter a multiple of ${limits.multipleText}.`
    : ''
}
