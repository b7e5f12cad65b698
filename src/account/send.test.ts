import { beforeEach, expect, test, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { clsUser } from '@/core/records'
import { Lifespan } from '@/core/screen/lifespan'
import { g } from '@/core/state'
import type { ApiResponse } from '@/services'
import { changesOf } from './changes'
import { send, sendAll, type Fact, type Grounds } from './send'

vi.spyOn(console, 'error').mockImplementation(() => {})
const toast = vi.spyOn(toastservice, 'showWithButton').mockImplementation(() => undefined as never)
const request = vi.fn(async (): Promise<ApiResponse> => ({ status: 'success' }))
const holds: Fact = { recheck: async () => '' }
const sold: Fact = { recheck: async () => 'You have sold it meanwhile.' }
const unreadable: Fact = { recheck: () => Promise.reject(new Error('offline')) }
const nothing = { nothing: 'The gateway refuses more than there is.' }

let lifespan: Lifespan
const grounds = (restsOn: Grounds['restsOn'], more: Partial<Grounds> = {}): Grounds => ({
  from: { lifespan },
  restsOn,
  ...more,
})

beforeEach(() => {
  vi.clearAllMocks()
  g.User = new clsUser()
  lifespan = new Lifespan()
  lifespan.enter()
})

test.each([
  ['holds', [holds, holds], true, ''],
  ['has none', nothing, true, ''],
  ['has changed', [holds, sold], false, 'You have sold it meanwhile.'],
  ['cannot be read', [unreadable, holds], false, expect.stringContaining('nothing was sent')],
] as [string, Grounds['restsOn'], boolean, string][])(
  'what a request rests on %s',
  async (_, restsOn, isSent, reason) => {
    const before = changesOf(['positions'])
    const outcome = await send(grounds(restsOn), request)
    expect([request.mock.calls.length, outcome.reason]).toEqual([Number(isSent), reason])
    expect(outcome).toMatchObject(isSent ? { state: 'accepted' } : { state: 'refused', cause: 'changed' })
    expect(changesOf(['positions']) > before).toBe(isSent)
  },
)

test.each([
  ['has gone', () => lifespan.finish()],
  ['belongs to another client', () => void (g.User = new clsUser())],
])('nothing is sent when the screen %s while the account is read', async (_, change) => {
  const slow: Fact = { recheck: async () => (change(), '') }
  await sendAll(grounds([slow]), [{ name: 'NSE', request }])
  expect(request).not.toHaveBeenCalled()
})

test('what was confirmed more than 30 s ago does not go out, whether the line was slow or the phone slept', async () => {
  const slow: Fact = {
    recheck: async () => (vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 31_000 }), ''),
  }
  const outcome = await send(grounds([slow]), request)
  vi.useRealTimers()
  expect(request).not.toHaveBeenCalled()
  expect(outcome).toMatchObject({ state: 'refused', cause: 'changed' })
})

test.each([
  [{ status: 'success' }, 'Order placed.'],
  [{ status: 'error', message: 'Margin short' }, 'Margin short'],
  [{}, 'The outcome of your order is unknown. Check your orders before you send it again.'],
])('a client who has gone on learns the outcome of %o', async (reply, text) => {
  const elsewhere = { accepted: 'Order placed.', what: 'order', lookIn: 'your orders' }
  const leave = async () => (lifespan.leave(), reply as ApiResponse)
  await send(grounds(nothing, { elsewhere }), leave)
  expect(toast.mock.calls).toEqual([[text]])
})

test.each([
  ['logged out', { userId: 'guest' }, [['Order placed.']]],
  ['the same client', { userId: 'A1', sessionId: 'T2' }, [['Order placed.']]],
  ['the next client', { userId: 'B2', sessionId: 'T2' }, []],
])('after a session that has ended while sending, %s', async (_, next, told) => {
  Object.assign(g.User, { userId: 'A1', sessionId: 'T1' })
  const elsewhere = { accepted: 'Order placed.', lookIn: 'your orders' }
  const expire = async (): Promise<ApiResponse> => {
    g.User = Object.assign(new clsUser(), next)
    lifespan.finish()
    return { status: 'success' }
  }
  await send(grounds(nothing, { elsewhere }), expire)
  expect(toast.mock.calls).toEqual(told)
})
