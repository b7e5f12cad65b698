import { toastservice } from '@/core/dialogs'
import type { Lifespan } from '@/core/screen/lifespan'
import { outcomeOf, type ApiResponse, type Outcome } from '@/services'
import { markFundsChanged } from '@/account/balances'

/** Sends a request that moves money. Unless it is certain that nothing was done, the balances count as changed. */
export async function moveMoney<Reply extends ApiResponse>(send: () => Promise<Reply>) {
  const outcome = await outcomeOf<ApiResponse>(send)
  if (outcome.state !== 'refused') markFundsChanged()
  return outcome
}

/** A tap on a notification can cover or destroy the screen that would show the result. */
export function tellIfAway({ isAway }: Lifespan, { state }: Outcome, acceptedText: string, lookIn: string) {
  if (!isAway) return
  const unknown = `The outcome of your request is unknown. Check ${lookIn} before you send it again.`
  toastservice.showWithButton(state === 'accepted' ? acceptedText : unknown)
}
