import { beforeEach, expect, test, vi } from 'vitest'
import { clsCryptoHelper } from '@/core/crypto'
import { d, g } from '@/core/state'
import { PlatformError } from '@/platform/error'
import { http } from '@/platform/http'
import { joinOutcomes, outcomeOf, type Outcome } from '.'
import type { OrderRequest } from '../records'
import { FakeServer } from '../testing/fake-server'
import { TransactionService as t } from '../transaction'

vi.mock('@/core/dialogs')

let server: FakeServer

beforeEach(() => {
  vi.restoreAllMocks()
  server = new FakeServer()
  vi.spyOn(http, 'request').mockImplementation(server.request)
})

const order = {} as OrderRequest
const place = () => outcomeOf(() => t.placeOrder(order))
const placeBatch = () => outcomeOf(() => t.bulkOrderEntry([order, order]), ['TCS', 'ITC'])
const taken = (orderId: string) => ({ status: 'success', message: 'Placed', data: { orderId } })
const refused = (orderId: string) => ({ status: 'error', message: 'No funds', data: { orderId } })
const lines = ({ entries }: Outcome<unknown>) =>
  entries.map(({ name, state, orderId, reason }) => [name, state, orderId, reason].filter(Boolean).join(' '))

test.each([
  [200, taken('7'), 'accepted 7'],
  [200, { status: 'Success' }, 'accepted'],
  [200, { status: 'SUCCESS' }, 'accepted'],
  [200, { status: true }, 'accepted'],
  [200, { status: 1 }, 'accepted'],
  [200, refused('7'), 'refused 7 No funds'],
  [200, { status: 0, message: '', errorString: 'Limit reached' }, 'refused Limit reached'],
  [200, { status: false, message: ['Too low', 'Too late'] }, 'refused Too low'],
  [200, { status: 'Failed', message: { code: 3 } }, 'refused'],
  [200, null, 'unknown'],
  [200, 'success', 'unknown'],
  [200, { data: { orderId: '7' } }, 'unknown 7'],
  [200, { status: 'pending', message: 'Queued' }, 'unknown Queued'],
  [400, { status: 'error', message: 'Price is off the tick' }, 'refused Price is off the tick'],
  [403, '<html>Forbidden</html>', 'refused'],
  [429, 'Too many requests', 'refused Too many requests'],
  [408, null, 'unknown'],
  [499, null, 'unknown'],
  [500, { status: 'error', message: 'Please try again' }, 'unknown'],
  [502, '<html>Bad gateway</html>', 'unknown'],
  [504, null, 'unknown'],
])('HTTP %i with %j is: %s', async (status, answer, expected) => {
  Object.assign(server, { status, answer })
  const outcome = await place()
  expect(lines(outcome)).toEqual([expected])
  expect(outcome.state).toBe(expected.split(' ')[0])
  expect(outcome.cause).toBeUndefined()
  expect(server.asked).toHaveLength(1)
})

test.each(['timeout', 'offline', 'unreadable'] as const)(
  'a request that ends as "%s" is unknown',
  async (kind) => {
    vi.mocked(http.request).mockRejectedValue(new PlatformError(kind, 'No reply'))
    expect(await place()).toMatchObject({ state: 'unknown', reason: '' })
    expect(lines(await placeBatch())).toEqual(['TCS unknown', 'ITC unknown'])
  },
)

test.each([
  ['success', [taken('1'), taken('2')], 'accepted', ['TCS accepted 1', 'ITC accepted 2']],
  [true, [refused('1'), taken('2')], 'partial', ['TCS refused 1 No funds', 'ITC accepted 2']],
  ['success', [refused('1'), refused('2')], 'refused', ['TCS refused 1 No funds', 'ITC refused 2 No funds']],
  ['error', [taken('1'), refused('2')], 'partial', ['TCS accepted 1', 'ITC refused 2 No funds']],
  [true, [{ data: { orderId: 1 } }, refused('2')], 'partial', ['TCS accepted 1', 'ITC refused 2 No funds']],
  [true, [{ ...refused('1'), status: undefined }, {}], 'unknown', ['TCS unknown 1 No funds', 'ITC unknown']],
  [false, [{ data: { orderId: 1 } }, {}], 'unknown', ['TCS unknown 1', 'ITC unknown']],
  ['success', [taken('1'), null], 'unknown', ['TCS accepted 1', 'ITC unknown']],
  ['success', [refused('1')], 'unknown', ['refused 1 No funds', 'unknown']],
  ['success', [], 'accepted', ['TCS accepted', 'ITC accepted']],
  ['success', undefined, 'accepted', ['TCS accepted', 'ITC accepted']],
  [undefined, undefined, 'unknown', ['TCS unknown', 'ITC unknown']],
  ['error', undefined, 'refused', ['TCS refused', 'ITC refused']],
])('a batch with status %j and the entries %j is %s', async (status, data, state, expected) => {
  server.answer = { status, data }
  const outcome = await placeBatch()
  expect([outcome.state, lines(outcome)]).toEqual([state, expected])
})

test.each([
  [{ message: 'Order cancelled' }, 'accepted'],
  [{ errorString: 'Too late' }, 'unknown Too late'],
  [null, 'unknown'],
  [{ errorCode: 'E7' }, 'unknown'],
  ['<html>Sign in</html>', 'unknown'],
])('a cancellation, whose reply needs no status, is after %j: %s', async (answer, expected) => {
  server.answer = answer
  expect(lines(await outcomeOf(() => t.cancelOrder('NSE_EQ', '7')))).toEqual([expected])
})

test('a cart whose orders are not answered one by one is unknown', async () => {
  server.answer = { status: true }
  const outcome = await outcomeOf(() => t.placeCartOrders({} as never), ['TCS', 'ITC'])
  expect(lines(outcome)).toEqual(['TCS unknown', 'ITC unknown'])
})

test('a request that never left the phone is refused', async () => {
  d.NetWorkConnected = false
  expect(await place()).toMatchObject({
    state: 'refused',
    cause: 'not-sent',
    reason: 'No Internet. Please Check your internet connection.',
  })

  d.NetWorkConnected = true
  g.encKeyServer = 'k'.repeat(64)
  vi.spyOn(clsCryptoHelper, 'encryptWithAEScbc').mockResolvedValue('')
  expect(await place()).toMatchObject({ state: 'refused', cause: 'not-sent', reason: '' })

  expect(await outcomeOf(() => t.placeOrder(undefined as never))).toMatchObject({ state: 'refused' })
  expect(server.asked).toEqual([])
})

test('a connection that drops while the request is under way proves nothing', async () => {
  vi.mocked(http.request).mockImplementation(() => {
    d.NetWorkConnected = false
    return Promise.reject(new PlatformError('offline', 'No connection'))
  })
  expect((await place()).state).toBe('unknown')
})

test.each([
  [401, { status: 'error', message: 'INVALID SESSION' }],
  [200, { status: 'error', message: 'Error in fetching SessionId' }],
])('an expired session with HTTP %i is a refusal that says so', async (status, answer) => {
  Object.assign(server, { status, answer })
  expect(await place()).toMatchObject({ state: 'refused', cause: 'session-expired' })
})

test('separate requests join into one outcome', async () => {
  const accepted = await place()
  server.answer = refused('2')
  const joined = joinOutcomes([accepted, await place()], ['NSE', 'BSE'])
  expect(joined).toMatchObject({ state: 'partial', reason: 'No funds' })
  expect(lines(joined)).toEqual(['NSE accepted', 'BSE refused 2 No funds'])

  Object.assign(server, { status: 401, answer: { status: 'error', message: 'INVALID SESSION' } })
  expect(joinOutcomes([accepted, await place()], ['NSE', 'BSE']).cause).toBe('session-expired')
  d.NetWorkConnected = false
  const unsent = await place()
  expect(joinOutcomes([unsent, unsent], ['NSE', 'BSE']).cause).toBe('not-sent')
  expect(joinOutcomes([accepted, unsent], ['NSE', 'BSE']).cause).toBeUndefined()
})
