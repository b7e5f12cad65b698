import { toRaw } from 'vue'
import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import type { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { heldBack, joinOutcomes, outcomeOf, type ApiResponse, type Names, type Outcome } from '@/services'
import { swipeEnded } from '@/ui/stack'
import { reportSent } from './changes'

/** Something that was so when the client confirmed, and that can change without this form. */
export interface Fact {
  /** "" if it still holds, otherwise what has changed, for the client. Rejects when it cannot be read. */
  recheck(): Promise<string>
}

/** How a client who is on another screen by then learns what became of the request. */
interface Elsewhere {
  accepted: string
  /** "order", "SIP" */
  what?: string
  /** "your orders", "the recent transactions" */
  lookIn: string
}

export interface Grounds {
  from: Pick<Screen, 'lifespan'>
  /** There is no default: a form names its facts, or says why it has none. */
  restsOn: readonly [Fact, ...Fact[]] | { nothing: string }
  /** Left out by forms that tell it themselves. */
  elsewhere?: Elsewhere
}

const unreadableText =
  'The state of your account could not be checked, so nothing was sent. Please try again.'
const leftText = 'Your request was not sent.'
const sleptText = 'Your account could not be checked in time, so nothing was sent. Please confirm again.'
/** In milliseconds. When the checks take longer, or the phone sleeps meanwhile, the prices have moved. */
const patience = 30_000

/** Returns why the request must be held back, or "". */
async function obstacleTo({ from, restsOn }: Grounds) {
  const user = toRaw(g.User)
  if ('nothing' in restsOn) return from.lifespan.phase === 'gone' ? leftText : ''
  const begun = Date.now()
  const answers = restsOn.map((fact) => fact.recheck())
  const changes = await Promise.all(answers).catch((error: unknown) => {
    logError('Send', 'recheck', error)
    return [unreadableText]
  })
  if (toRaw(g.User) !== user || from.lifespan.phase === 'gone') return leftText
  return changes.find(Boolean) ?? (Date.now() - begun > patience ? sleptText : '')
}

async function sendWith<Reply>(
  grounds: Grounds,
  names: readonly string[] | undefined,
  request: () => Promise<Outcome<Reply>>,
): Promise<Outcome<Reply>> {
  const user = toRaw(g.User)
  const { userId } = user
  const obstacle = await obstacleTo(grounds)
  const outcome = obstacle ? heldBack(obstacle, names) : await request()
  if (outcome.state !== 'refused') reportSent()
  // Until then nobody knows whether the client leaves the form.
  await swipeEnded()
  // A client whose session has ended meanwhile must still learn it, or they would send it again after the next login.
  const isNextClient = g.User.sessionId !== '' && g.User.userId !== userId
  const hasLeft = toRaw(g.User) !== user || grounds.from.lifespan.isAway
  if (hasLeft && !isNextClient) tellElsewhere(grounds, outcome)
  return outcome
}

/**
 * Sends a request that moves money or changes an order, once, and returns what became of it. Never rejects. First it
 * reads again what the request rests on; if that has changed or cannot be read, nothing is sent, and the outcome is a
 * refusal with the cause `changed`.
 *
 *     const outcome = await send({ from: this, restsOn: [openFundOrder(order)] }, () => placeMFOrderEntry(…))
 */
export const send = <Reply extends ApiResponse>(
  grounds: Grounds,
  request: () => Promise<Reply>,
  ...batch: Names<Reply>
): Promise<Outcome<Reply>> => {
  const [names] = batch as [names?: readonly string[]]
  return sendWith(grounds, names, () => outcomeOf(request, ...batch))
}

/** The same for several requests that are one action to the client, such as the legs of a conversion. */
export const sendAll = (
  grounds: Grounds,
  requests: readonly { name: string; request: () => Promise<ApiResponse> }[],
): Promise<Outcome<unknown>> => {
  const names = requests.map(({ name }) => name)
  return sendWith(grounds, names, async () => {
    const outcomes = requests.map(({ request }) => outcomeOf(request))
    return joinOutcomes(await Promise.all(outcomes), names)
  })
}

function tellElsewhere({ elsewhere }: Grounds, { state, reason, cause }: Outcome<unknown>) {
  // The client has been told already that the session had ended and nothing was carried out.
  if (!elsewhere || cause === 'session-expired') return
  const { accepted, what = 'request', lookIn } = elsewhere
  const texts = {
    accepted,
    partial: `Only some of your ${what}s were accepted. Please check ${lookIn}.`,
    refused: reason || `Your ${what} was not accepted.`,
    unknown: `The outcome of your ${what} is unknown. Check ${lookIn} before you send it again.`,
  }
  toastservice.showWithButton(texts[state])
}
