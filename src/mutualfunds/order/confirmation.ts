import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { noFigure } from '@/market/figures/figure-texts'
import type { Numeric } from '@/market/figures/numbers'
import { formatNumber } from '@/market/figures/rupees'
import type { MFOrderRequest } from '@/services'
import type { FundOrderType } from '../public/scheme-order'
import { partsFor, unitsText, worthOf } from './counts'
import { modeText } from './held-units'
import { fundOrderRequest, type FundOrderDraft } from './request'

/** The order as it stands in the confirmation's title. */
const words: Record<FundOrderType, string> = {
  lumpsum: 'Buy',
  redeem: 'Sell',
  sip: 'SIP',
  stp: 'STP',
  swp: 'SWP',
  switch: 'Switch',
}

export interface ConfirmedOrder {
  draft: FundOrderDraft
  /** Exactly this is sent. */
  request: MFOrderRequest
  confirmSelOrder: string
  lines: (readonly [caption: string, value: string])[]
}

export const isPurchase = (orderType: FundOrderType) => orderType === 'lumpsum' || orderType === 'sip'
export const isInRupees = (orderType: FundOrderType) => isPurchase(orderType) || orderType === 'stp'

/** The order with everything that the client is asked to confirm. */
export function confirmationOf(
  draft: FundOrderDraft,
  { nav, toName = '' }: { nav: Numeric | undefined; toName?: string },
): ConfirmedOrder {
  const { orderType, plan, allUnits, mode, folio, euin } = draft
  const byAmount = isInRupees(orderType)
  const amount = byAmount ? draft.amount / 100 : worthOf(draft.units, nav)
  const parts = byAmount ? partsFor(draft.amount, nav) : draft.units
  const lines: [string, string | false | undefined][] = [
    ['Switching to', toName],
    ['Order Type', isPurchase(orderType) ? c.C_S_ORDER_BUY_TEXT : c.C_S_ORDER_SELL_TEXT],
    ['Amount', amount === undefined ? noFigure : `₹ ${formatNumber(amount, byAmount ? 2 : 4)}`],
    ['Units', parts === undefined ? noFigure : unitsText(parts)],
    ['All Units', allUnits && 'Yes'],
    ['Frequency', plan && CommonMethods.getFrequencyName(plan.frequency)],
    ['Start Date', plan && (CommonMethods.mfDateFormat(plan.startDate) || plan.startDate)],
    ['No. of installment', plan && String(plan.instalments)],
    ['Generate first installment today', plan && (plan.firstToday ? 'Yes' : 'No')],
    ['Mandate ID', plan?.mandate && String(plan.mandate.mandate_id)],
    ['Transaction Type', modeText(mode)],
    ['Folio Number', folio],
    ['EUIN', euin],
  ]
  return {
    draft,
    request: fundOrderRequest(draft),
    confirmSelOrder: words[orderType],
    lines: lines.filter((line): line is [string, string] => Boolean(line[1])),
  }
}
