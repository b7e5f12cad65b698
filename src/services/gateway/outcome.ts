import { toastservice } from '@/core/dialogs'
import { fieldOf, isHttpFailure, messageOf } from '@/core/http/http-failure'
import { expiryText, hasLostItsSession } from '@/core/http/session-expiry'
import { logError } from '@/core/log'
import type { BatchResult } from '../records'
import type { ApiResponse } from './reply'

/** What became of one order, payment or other request. */
export interface OutcomeEntry {
  state: 'accepted' | 'refused' | 'unknown'
  /** The server's explanation, or "". Always "" when accepted. */
  reason: string
  /** "" when the reply has none. A refused order can have one too. */
  orderId: string
  /** The entry's position in the batch that was sent. Missing when the reply can't be matched to the batch. */
  index?: number
  /** The caller's name for that position. */
  name?: string
}

export interface Outcome<Reply = ApiResponse> {
  /**
   * - `accepted`: the server confirmed everything.
   * - `partial`: some entries were accepted and all others refused.
   * - `refused`: nothing was carried out. Only in this state is it safe to send the same request again.
   * - `unknown`: at least one entry may or may not have been carried out.
   */
  state: 'accepted' | 'partial' | 'refused' | 'unknown'
  /** One for a single request, one per order for a batch. */
  entries: OutcomeEntry[]
  /** The first explanation among the entries, or "": the screen then uses a text of its own. */
  reason: string
  /**
   * Set for three kinds of refusal. `not-sent`: the request never left the phone (when offline, a toast has said so).
   * `session-expired`: the user is being logged out, and a toast says that nothing was carried out. `changed`: nothing
   * was sent, because what the client had confirmed no longer holds; `reason` says what has changed.
   */
  cause?: 'not-sent' | 'session-expired' | 'changed'
  /** The body of a 2xx reply, for what else it carries: a payment address, an application number. */
  reply?: Reply
}

/** A batch call must name what it sends, so that its entries are counted and judged one by one. */
export type Names<Reply> = Reply extends ApiResponse<BatchResult[]> ? [names: readonly string[]] : []

/**
 * Sends a request that moves money or changes an order, once, and returns what became of it. Never rejects.
 *
 *     const outcome = await outcomeOf(() => TransactionService.placeOrder(order))
 *     const outcome = await outcomeOf(() => TransactionService.bulkOrderEntry(slices), slices.map(describe))
 *
 * Both "accepted" and "refused" need proof. Without it the outcome is unknown, because a user who is wrongly told
 * that an order failed will place it again.
 */
export async function outcomeOf<Reply extends ApiResponse>(
  send: () => Promise<Reply>,
  ...batch: Names<Reply>
): Promise<Outcome<Reply>> {
  const [names] = batch as [names?: readonly string[]]
  let sending: Promise<Reply>
  try {
    sending = send()
  } catch (error) {
    // The request could not be built.
    logError('Outcome', 'outcomeOf', error)
    return { ...summarize(forAll(entry('refused'), names)), cause: 'not-sent' }
  }

  try {
    const reply = await sending
    const outcome = { ...summarize(names ? judgeBatch(reply, names) : [judge(reply)]), reply }
    return hasLostItsSession(reply) ? withoutSession(outcome) : outcome
  } catch (failure) {
    return judgeFailure(failure, names)
  }
}

/** The outcome of a request that was held back. */
export const heldBack = (reason: string, names?: readonly string[]): Outcome<never> => ({
  ...summarize(forAll(entry('refused', reason), names)),
  cause: 'changed',
})

/** Joins the outcomes of separate requests that are one action to the user, such as the legs of a conversion. */
export function joinOutcomes(
  outcomes: readonly Outcome<unknown>[],
  names: readonly string[],
): Outcome<never> {
  const entries = outcomes.flatMap((outcome, index) =>
    outcome.entries.map((one) => ({ ...one, index, name: one.name ?? names[index] })),
  )
  const causes = outcomes.map(({ cause }) => cause)
  if (causes.includes('session-expired')) return { ...summarize(entries), cause: 'session-expired' }
  if (causes.every((cause) => cause === 'not-sent')) return { ...summarize(entries), cause: 'not-sent' }
  return summarize(entries)
}

// The mark differs from call to call: "success", "Success", "SUCCESS", true or 1. None means anything else elsewhere.
const successMarks = ['success', 'true', '1']
const refusalMarks = ['error', 'false', '0', 'fail', 'failed', 'failure', 'rejected']

/** Judges a 2xx reply, or one answer of a batch, by its `status` alone. */
function judge(answer: unknown): OutcomeEntry {
  if (typeof answer !== 'object') return entry('unknown')
  const mark = String(fieldOf(answer, 'status')).toLowerCase()
  const orderId = textOf(fieldOf(fieldOf(answer, 'data'), 'orderId'))
  if (successMarks.includes(mark)) return entry('accepted', '', orderId)
  return entry(refusalMarks.includes(mark) ? 'refused' : 'unknown', reasonOf(answer), orderId)
}

/** The envelope of a batch says "success" even when every order is refused, so only its entries can confirm. */
function judgeBatch(reply: unknown, names: readonly string[]): OutcomeEntry[] {
  const answers = fieldOf(reply, 'data')
  if (!Array.isArray(answers) || !answers.length) {
    const whole = judge(reply)
    return forAll(whole.state === 'accepted' ? entry('unknown') : whole, names)
  }
  const entries = answers.map((answer) => judgeInBatch(answer, reply))
  if (entries.length === names.length)
    return entries.map((one, index) => ({ ...one, index, name: names[index] }))

  // Answers belong to orders only by position. With a different count, naming them could blame the wrong order.
  const missing = Math.max(names.length - entries.length, 0)
  return [...entries, ...Array.from({ length: missing }, () => entry('unknown'))]
}

/** A cart's answers need not have a `status`: there the id of the new order is the confirmation. */
function judgeInBatch(answer: unknown, reply: unknown): OutcomeEntry {
  const one = judge(answer)
  const isBareId = fieldOf(answer, 'status') === undefined && !!one.orderId && !one.reason
  return isBareId && judge(reply).state === 'accepted' ? entry('accepted', '', one.orderId) : one
}

/** Client errors that mean "somebody gave up waiting", which says nothing about the back office. */
const timeoutStatuses = [408, 499]

function judgeFailure(failure: unknown, names?: readonly string[]): Outcome<never> {
  const all = (state: OutcomeEntry['state'], reason = '') => summarize(forAll(entry(state, reason), names))
  if (!isHttpFailure(failure)) return all('unknown')
  if (failure.unsent) return { ...all('refused', failure.unsent.reason), cause: 'not-sent' }

  // A 5xx can be raised after the work was done: by the gateway, or by a proxy that lost the gateway's reply.
  const { status, error } = failure
  if (status < 400 || status >= 500 || timeoutStatuses.includes(status)) return all('unknown')

  const expired = expiryText(error)
  return expired ? withoutSession(all('refused', expired)) : all('refused', reasonOf(error))
}

/** The login screen replaces the form that sent, so the form can't tell what became of the request. */
function withoutSession<Result extends Outcome<unknown>>(outcome: Result) {
  toastservice.showWithButton('Your last request was not carried out, because your session had expired.')
  return { ...outcome, cause: 'session-expired' as const }
}

function summarize(entries: OutcomeEntry[]): Outcome<never> {
  const has = (state: OutcomeEntry['state']) => entries.some((one) => one.state === state)
  const reason = entries.find((one) => one.reason)?.reason ?? ''
  if (has('unknown')) return { state: 'unknown', entries, reason }
  if (!has('accepted')) return { state: 'refused', entries, reason }
  return { state: has('refused') ? 'partial' : 'accepted', entries, reason }
}

const entry = (state: OutcomeEntry['state'], reason = '', orderId = ''): OutcomeEntry => ({
  state,
  reason,
  orderId,
})

const forAll = (one: OutcomeEntry, names?: readonly string[]) =>
  names?.length ? names.map((name, index) => ({ ...one, index, name })) : [one]

function reasonOf(body: unknown) {
  // A proxy's error page is not a message for the user.
  if (typeof body === 'string' && body.trimStart().startsWith('<')) return ''
  const reason = messageOf(body) || textOf(fieldOf(body, 'errorString'))
  // Nor is the gateway's complaint about an outdated key, which the app renews by itself.
  return /decrypt/i.test(reason) ? '' : reason
}

const textOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''
