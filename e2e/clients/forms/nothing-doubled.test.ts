import '../orders/cart-screens'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { LoaderServicesProvider, toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { writeSlicingSwitch } from '@/orderentry/public/slicing-switches'
import { keyboard } from '@/platform/display/keyboard'
import { http } from '@/platform/http'
import type { Outcome } from '@/services'
import { prices } from '../../../sandbox/market/prices'
import { cause, logIn } from '../app'
import { reliance } from '../order-drafts'
import { ask, lastingToast, tell, toast, userId } from '../orders/cart-screens'
import { moneyForms } from './money-forms'
import type { MoneyForm, Operation, Trouble } from './operation'
import { orderForms } from './order-forms'

// Nothing doubled, nothing claimed: whatever goes wrong while a form is sending, the broker carries its request out at
// most once, and the user is never told "done" of what was not, nor "failed" of what may have been.

const refusal = { body: { status: 'error', message: 'Not allowed today' }, encrypted: true }

const troubles: Record<string, Trouble> = {
  'a double tap': { tap: ({ send }) => Promise.all([send(), send()]), done: 1, told: 'accepted' },
  'a refusal with status 200': { fault: { status: 200, ...refusal }, done: 0, told: 'refused' },
  'a refusal with status 400': { fault: { status: 400, ...refusal }, done: 0, told: 'refused' },
  'a failure with status 500': { fault: { status: 500 }, done: 0, told: 'unknown' },
  'a lost reply': { fault: { loseReply: true }, done: 1, told: 'unknown' },
  'the back key while sending': { fault: { delay: 100 }, tap: goBackMeanwhile, done: 1, told: 'accepted' },
  'an expired session': { tap: sendExpired, done: 0, told: 'refused' },
}

const requests = vi.spyOn(http, 'request')
vi.spyOn(keyboard, 'hide').mockResolvedValue()
vi.spyOn(LoaderServicesProvider, 'showLoader').mockResolvedValue()
vi.spyOn(LoaderServicesProvider, 'hideLoader').mockResolvedValue()
const toasts = [
  toast,
  lastingToast,
  tell,
  ask,
  vi.spyOn(toastservice, 'showAtMiddle').mockImplementation(() => {}),
  vi.spyOn(toastservice, 'showWithUndoButton').mockReturnValue(undefined as never),
]

let form: MoneyForm | undefined
const destroy = ({ screen }: MoneyForm) => {
  void screen.onWillLeave?.()
  screen.lifespan.finish()
  void screen.onDestroy?.()
}

/** How many of these requests the app has sent. */
const sent = ([method, call]: Operation['request']) =>
  requests.mock.calls.filter(([one]) => one.method === method && one.url.includes(call)).length

/** An open sheet takes the back key, whether it closes or not. */
async function goBackMeanwhile(one: MoneyForm, { request }: Operation) {
  const sending = one.send()
  await vi.waitFor(() => expect(sent(request)).toBe(1), { interval: 5 })
  if (!one.isLocked?.() && !one.screen.onBack?.()) destroy(one)
  await sending
}

/** The shell tells of the expiry and replaces all screens, so the form need not say anything. */
async function sendExpired(one: MoneyForm) {
  const end = vi.fn(() => destroy(one))
  g.pubsub.subscribe('SESSIONEXPIRE_GATEWAY', end)
  await cause('expire', { userId })
  await one.send()
  g.pubsub.unsubscribe('SESSIONEXPIRE_GATEWAY', end)
  if (end.mock.calls.length) toastservice.showWithButton('Session Expired!')
}

/** What a toast says of the request. */
function stateIn(text: string): Outcome['state'] | undefined {
  // The broker's own event, which can be faster than the reply, or late from the test before.
  if (/^Position conversion for/.test(text)) return undefined
  // A question comes before the request.
  if (text.includes('?')) return undefined
  if (/unknown|before it reported/.test(text)) return 'unknown'
  return /\b(not|nothing|unable|failed|expired|oops)\b/i.test(text) ? 'refused' : 'accepted'
}

beforeAll(async () => {
  await writeSlicingSwitch(c.C_V_NSE_DERIVATIVES, true)
  await cause('price', { exchange: 'NSE_EQ', token: reliance().nToken, price: prices.last(reliance()) })
})
beforeEach(() => cause('client', { userId, cash: 1e11 }))
afterEach(async ({ task }) => {
  if (form) destroy(form)
  form = undefined
  await cause('faults/clear')
  for (const exchange of ['NSE_EQ', 'NSE_FO']) await cause('resume', { exchange })
  if (task.name.includes('expired')) await logIn(userId)
})

const operations = { ...orderForms, ...moneyForms }
const cells = Object.keys(operations).flatMap((name) =>
  Object.keys(troubles).map((trouble) => [name, trouble] as const),
)
test.each(cells)('%s: %s', async (name, trouble) => {
  const operation = operations[name]!
  const { request, open, differs, mayRepeat } = operation
  const { fault, tap, done, told } = { ...troubles[trouble]!, ...differs?.[trouble] }
  form = await open()
  form.screen.lifespan.enter()
  vi.clearAllMocks()
  const [method, call] = request
  if (fault) await cause('fault', { call, method, times: 1, ...fault })

  await (tap ? tap(form, operation) : form.send())
  const shown = form.screen.lifespan.phase === 'gone' ? undefined : form.shown()
  const toastStates = toasts.flatMap(({ mock }) => mock.calls.map((args) => stateIn(args.join())))
  expect([...new Set([shown, ...toastStates])].filter(Boolean)).toEqual(told ? [told] : [])
  expect(form.done()).toBe(done)

  if (told !== 'refused' && !mayRepeat) await form.send()
  expect(sent(request)).toBeLessThan(2)
  expect(form.done()).toBe(done)
})

// What the client has confirmed can stop being so while the form is open. A request that would then do something else
// than they saw is held back, and they learn why.

const changes = Object.entries(operations).flatMap(([name, operation]) =>
  Object.keys(operation.changes).map((change) => [name, change] as const),
)

test.each(changes)('%s: %s', async (name, what) => {
  const { request, open, changes } = operations[name]!
  const { prepare, happens, then, mayConfirm, book } = changes[what]!
  await prepare?.()
  form = await open()
  form.screen.lifespan.enter()
  await happens()
  vi.clearAllMocks()
  const before = form.done()
  const result = () => [sent(request), form!.done() - before]

  await form.send()
  const isTold = toasts.some(({ mock }) => mock.calls.length) || form.shown() === 'refused'
  const carriedOut = then === 'carried out' ? 1 : 0
  expect(result()).toEqual([then === 'held back' ? 0 : 1, carriedOut])
  expect(carriedOut ? (form.shown() ?? 'accepted') : isTold).toBe(carriedOut ? 'accepted' : true)

  if (then === 'held back') await form.send()
  if (mayConfirm) expect(result()).toEqual([1, 1])
  else expect(sent(request)).toBeLessThan(2)
  book?.()
})
