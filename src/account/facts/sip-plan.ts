import { knows } from '@/core/kinds'
import { TransactionService, type EQSIPOrderRow } from '@/services'
import type { Fact } from '../send'

const terms = [
  ...(['status', 'investment_type', 'invested_qty_or_val', 'cap_price'] as const),
  ...(['frequency_type', 'frequency_details', 'no_of_installments'] as const),
] as const

export interface SipPlanFact extends Fact {
  /** The plan as it is now, once a recheck has found it changed. */
  changed?: EQSIPOrderRow
}

/** An equity SIP is as the client saw it. Meanwhile it can have begun, or been changed or ended on another device. */
export function sipPlan(seen: EQSIPOrderRow): SipPlanFact {
  const fact: SipPlanFact = {
    async recheck() {
      const { data: now } = await TransactionService.getEQSIPOrderDetails(seen.sip_id)
      if (!now?.status) throw new Error('The gateway does not tell how the SIP stands')
      // What the list or the details leave out has not changed: the plan could otherwise never be paused.
      const isOther = terms.some((name) => knows(now, name) && knows(seen, name) && now[name] !== seen[name])
      fact.changed = isOther ? now : undefined
      return isOther ? 'This SIP has changed meanwhile. Nothing was sent. Please check it and try again.' : ''
    },
  }
  return fact
}
