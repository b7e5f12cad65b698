import { toastservice } from '@/core/dialogs'
import type { Lifespan } from '@/core/screen/lifespan'
import { outcomeOf, replyText, type ApiResponse, type Outcome } from '@/services'
import { markFundsChanged } from './public/balances'

/** A read that the gateway has refused. The message is the gateway's, and may be "". */
export class RefusedRead extends Error {}

/** The rows of a successful response. Rejects for any other, so that a refusal can't pass for an empty list. */
export async function rowsFrom<Row>(request: Promise<ApiResponse<Row[]>>): Promise<Row[]> {
  const reply = await request
  if (reply.status !== 'success') throw new RefusedRead(reply.errorString || replyText(reply))
  return reply.data ?? []
}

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
