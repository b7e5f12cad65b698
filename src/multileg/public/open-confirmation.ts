import type { OpenOrder } from '@/account/facts/same-order'
import type { SpreadLegDetail } from '@/exchange/orders/spread-leg'
import type { Tick } from '@/feed'
import type { OrderMargin } from '@/orderentry/public/margin/order-margin'
import type { MultilegRowLeg } from '@/services'
import { modal } from '@/ui/overlays'

interface ReviewedOrder {
  /** The form's own, not a copy: leaving the limit field for the order button may just have requested the figures. */
  margin: OrderMargin
  validity: string
}

interface MultilegConfirmInput extends ReviewedOrder {
  isSpread: false
  legdetails: SpreadLegDetail[]
}

export interface SpreadOrderSummary extends Pick<
  Tick,
  'LTP' | 'NetChangeInRs' | 'PercNetChange' | 'LTPTrend'
> {
  mainlegsymbol: string
  mainleginstrumentname: string
  /** The near leg and the far one, each with the lots and the lot size of the spread. */
  legs: SpreadLegDetail[]
  isLimit: boolean
  /** The limit or, at market, the best bid or offer. */
  spreadprice: string
  /** What a changed order has traded already, beside the lots that it asks for. */
  tradedLots?: number
}

export interface SpreadConfirmInput extends ReviewedOrder {
  isSpread: true
  legdetails: SpreadOrderSummary
  /** The pending order that is changed. */
  modify?: { gatewayNo: string; ordertime: string; sameOrder: OpenOrder<MultilegRowLeg> }
}

export type ConfirmInput = MultilegConfirmInput | SpreadConfirmInput

/**
 * `outdated`: nothing was sent, because the pending order has changed. `left`: the user went on to the orders screen, or
 * the session ended.
 */
export type ConfirmStage = 'review' | 'sending' | 'accepted' | 'unknown' | 'outdated' | 'left'

/**
 * Lets the user review and send a spread or multileg order. The opener closes its form on either result: after
 * "Unknown" the order may be live too, and must not be sent again with one tap. After "Outdated" the user has been
 * told that the order has changed: the form takes over what `modify` has found, and they confirm again.
 */
export async function openConfirmation(
  scrip: ConfirmInput,
): Promise<'Success' | 'Unknown' | 'Outdated' | undefined> {
  const { default: confirmation } = await import('../confirmation/multileg-confirmation.page.vue')
  // The result follows from the stage, because the back key closes the modal without asking its content.
  let stage = 'review' as ConfirmStage
  const closedBy = await modal(
    confirmation,
    { scrip, onStage: (now) => (stage = now) },
    { label: 'Confirm order', canClose: () => stage !== 'sending' },
  ).closedBy
  if (closedBy === 'session') return undefined
  // A move that destroys the form's screen closes this even while it is sending.
  if (stage === 'accepted') return 'Success'
  if (stage === 'outdated') return 'Outdated'
  return stage === 'unknown' || stage === 'sending' ? 'Unknown' : undefined
}
