/*
 * Turns a reviewed order into the request that is sent, leg by leg. A spread has one limit for the
 * whole order, while each leg of a multileg order has its own.
 */
import type { Validity } from '@/core/constants'
import { scripInfoOf } from '@/exchange/orders/request'
import { legQuantityOf, scripOfLeg, type SpreadLegDetail } from '@/exchange/orders/spread-leg'
import { isLimitLeg } from '@/orderentry/public/legs/leg-facts'
import type { MultilegOrderRequest } from '@/services'
import type { ConfirmInput } from '../public/open-confirmation'

const requestLeg = (leg: SpreadLegDetail, limit: string | undefined) => ({
  scrip_info: scripInfoOf(scripOfLeg(leg)),
  transaction_type: leg.legbuysell,
  quantity: legQuantityOf(leg),
  price: Number(limit ?? 0),
})

/** A price of 0 means "at market". The limit of a spread, which may be negative, goes into its first leg. */
export function multilegRequestOf(order: ConfirmInput): MultilegOrderRequest {
  const validity = order.validity as Validity
  if (order.isSpread) {
    const { legs, isLimit, spreadprice } = order.legdetails
    // With a limit of "-1.25" the two legs get the prices -1.25 and 0.
    const leg_details = legs.map((leg, index) => requestLeg(leg, isLimit && !index ? spreadprice : undefined))
    return { type: 'SPREAD', validity, leg_details }
  }
  const leg_details = order.legdetails.map((leg) =>
    requestLeg(leg, isLimitLeg(leg) ? leg.legprice : undefined),
  )
  // Any count other than three becomes '2L', so callers must pass two or three legs.
  return { type: leg_details.length === 3 ? '3L' : '2L', validity, leg_details }
}
