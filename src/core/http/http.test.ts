import './testing/fake-server'
import { expect, test, vi } from 'vitest'
import { clsUser } from '@/core/records'
import { d, g } from '@/core/state'
import { asking, HttpService, timediff } from '.'
import { base, expired, keyText, route, sent, server, showAtBottom } from './testing/fake-server'

const { getJson, postJson, deleteJson, getWithHeaders, postWithHeaders, postWithHeadersCDS } = HttpService
const bearer = { Authorization: 'Bearer token' }
const key = { 'x-api-key': 'K' }
const tenant = { jTenantToken: '1', jTenantID: '7' }

test.each([
  ['getJson', () => getJson('a', 'b'), { ...bearer, ...key }, key],
  ['getJson with a key', () => getJson('a', 'b', 'login'), { ...bearer, ...key }, { api_key: 'login' }],
  ['deleteJson', () => deleteJson('a', 'b'), { ...bearer, ...key }, key],
  [
    'getWithHeaders',
    () => getWithHeaders('a', 'b'),
    { ...bearer, ...tenant, ...key },
    { Authorization: 'Bearer ', ...tenant, ...key },
  ],
  ['postWithHeaders', () => postWithHeaders('a', 'b', {}), key, key],
  [
    'postWithHeadersCDS',
    () => postWithHeadersCDS('a', 'b', {}),
    { ...tenant, ...key },
    { ...tenant, ...key },
  ],
])('%s sends the headers of its kind, with and without a session', async (_, call, during, before) => {
  Object.assign(g, { X_API_KEY: 'K', LocalComId: '7/' })
  await call()
  g.User.sessionId = 'token'
  await call()
  expect(sent.map(({ url, headers }) => [url, headers])).toEqual([
    ['ab', before],
    ['ab', during],
  ])
})

test('a form is sent as it is, also when payloads are encrypted', async () => {
  g.encKeyServer = 'k'.repeat(32)
  const form = new FormData()
  await postJson(base(), 'v1/picture', form)
  expect(sent[0]?.body).toBe(form)
})

// Kept replies

test('a kept reply answers until its time is over, and never the caller who wants a fresh one', async () => {
  g.cacheRoutes = [route()]
  let count = 0
  server.answer = () => ({ body: { status: 'success', count: ++count } })
  expect(await getJson(base(), 'orders?page=1&reset=true')).toMatchObject({ count: 1 })
  expect(sent[0]?.url).toBe(`${base()}orders?page=1`)
  expect(await getJson(base(), 'orders?page=1')).toMatchObject({ count: 1 })
  expect(await getJson(base(), asking('orders?page=1'))).toMatchObject({ count: 2 })
  vi.advanceTimersByTime(300_000)
  expect(await getJson(base(), 'orders?page=1')).toMatchObject({ count: 2 })
  vi.advanceTimersByTime(1000)
  expect(await getJson(base(), 'orders?page=1')).toMatchObject({ count: 3 })
})

test('everybody who reads a kept reply may change it without harm to the next', async () => {
  g.cacheRoutes = [route()]
  server.answer = () => ({ body: { data: [{ nMarketSegmentId: 8 }] } })
  type Rows = { data: { nMarketSegmentId: number }[] }
  const first = await getJson<Rows>(base(), 'orders')
  first.data[0]!.nMarketSegmentId = 3
  const second = await getJson<Rows>(base(), 'orders')
  second.data[0]!.nMarketSegmentId = -1
  const direct = g.User.cacheurl.get(`${base()}orders`)!.response.body as Rows
  expect(direct.data[0]!.nMarketSegmentId).toBe(8)
  direct.data.pop()
  expect(await getJson(base(), 'orders')).toEqual({ data: [{ nMarketSegmentId: 8 }] })
})

test('a read that hangs is answered by a later one like it, and its own reply changes nothing any more', async () => {
  g.cacheRoutes = [route()]
  const answers: ((reply: object) => void)[] = []
  server.answer = () => new Promise((resolve) => answers.push(resolve))
  const ask = (path = asking('orders')) => getJson<{ data: number[] }>(base(), path)
  const [hung, refused, next, last] = [ask('orders'), ask(), ask(), ask()]
  await vi.waitFor(() => expect(answers).toHaveLength(4))
  answers[1]!({ body: { status: 'error' } })
  expect(await refused).toEqual({ status: 'error' })
  answers[2]!({ body: { data: [2] } })
  const [first, second] = await Promise.all([hung, next])
  expect([first, second]).toEqual([{ data: [2] }, { data: [2] }])
  first.data.pop()
  expect(second.data).toEqual([2])
  answers[0]!({ body: { data: [0] } })
  await new Promise((resolve) => setTimeout(resolve))
  expect(await ask('orders')).toEqual({ data: [2] })
  answers[3]!({ body: { data: [3] } })
  expect(await last).toEqual({ data: [3] })
})

test('a read is given up when no answer begins, unless it waits for its turn; a write gets its time', async () => {
  server.answer = () => new Promise(() => {})
  const path = 'v1/getScripbyISIN'
  void postJson(base(), 'appsync/watchlist', {})
  void HttpService.deleteJson(base(), 'appsync/watchlist?id=1')
  for (let times = 0; times < 3; times++) void getJson(base(), path)
  void postJson(base(), path, {})
  void getJson(base(), 'orders')
  await vi.waitFor(() => expect(sent).toHaveLength(7))
  expect(sent.map(({ patience, cache }) => [patience, cache])).toEqual([
    [undefined, 'default'],
    [25_000, 'default'],
    [25_000, 'default'],
    // It passes the one before, but the next would leave no room for others.
    [25_000, 'no-store'],
    [undefined, 'default'],
    // A POST is never held back.
    [25_000, 'default'],
    [undefined, 'default'],
  ])
})

test.each([
  ['a refusal in the reply', [route()], { status: 'error' }, 0],
  ['a refusal by number', [route()], { status: 0 }, 0],
  ['a refusal by false', [route()], { status: false }, 0],
  ['a refusal by "0"', [route()], { status: '0' }, 0],
  ['a refusal in capitals', [route()], { status: 'Error' }, 0],
  ['a success by true', [route()], { status: true }, 1],
  ['no routes, though there is a default', [], {}, 0],
  ['no route for this address', [route({ url: 'else' })], {}, 1],
])('kept or not: %s', async (_, routes, body, kept) => {
  Object.assign(g, { cacheRoutes: routes, defaultCache: route({ id: 'DEFAUTLCACHE' }) })
  server.answer = () => ({ body })
  await getJson(base(), 'orders')
  expect(g.User.cacheurl.size).toBe(kept)
})

test.each([
  ['a new user record', () => (g.User = new clsUser())],
  ['a new session in the same record', () => (g.User.sessionId = 'of the next client')],
])('a reply that comes after %s is not kept', async (_, change) => {
  g.cacheRoutes = [route()]
  server.answer = () => {
    change()
    return { body: { positions: 'of the former client' } }
  }
  await getJson(base(), 'orders')
  expect(g.User.cacheurl.size).toBe(0)
})

test.each([200, 504])(
  'after a write that ends with %i, only the lists of its service are read anew',
  async (status) => {
    g.cacheRoutes = [route({ url: 'master', type: 'db' })]
    g.defaultCache = route({ id: 'DEFAUTLCACHE', type: 'db' })
    const readAll = async () => {
      sent.length = 0
      for (const path of ['trade/v1/positions', 'trade/v1/master', 'other/v1/list'])
        await getJson(base(), path)
      return sent.map(({ url }) => url.slice(base().length))
    }
    await readAll()
    await postJson(base(), 'trade/v1/getOrderMarginInfo', {})
    expect(await readAll()).toEqual([])
    server.answer = ({ method }) => ({ status: method ? status : 200, body: {} })
    await deleteJson(base(), 'trade/v1/orders/1').catch(() => {})
    expect(await readAll()).toEqual(['trade/v1/positions'])
  },
)

test('a reply that a write has overtaken is not kept, unless it is master data', async () => {
  g.cacheRoutes = [route(), route({ url: 'master', type: 'db' })]
  server.answer = async ({ method }) => {
    if (!method) await deleteJson(base(), 'trade/v1/orders/1')
    return { body: {} }
  }
  await getJson(base(), 'trade/v1/master')
  // Last, because the next write would remove it.
  await getJson(base(), 'trade/v1/orders')
  expect([...g.User.cacheurl.keys()]).toEqual([`${base()}trade/v1/master`])
})

test('a GET that changes an order is not cached, and outdates the order book', async () => {
  g.cacheRoutes = [route()]
  g.defaultCache = route({ id: 'DEFAUTLCACHE' })
  await getJson(base(), 'trade/v1/orders')
  await getJson(base(), 'trade/7/v1/updateEDISRefNo/1/2')
  expect(g.User.cacheurl.size).toBe(0)
})

test('replies whose time is over do not pile up', async () => {
  g.cacheRoutes = [route()]
  for (const page of [1, 2, 3]) {
    await getJson(base(), `orders?page=${page}`)
    vi.advanceTimersByTime(200_000)
  }
  expect(g.User.cacheurl.size).toBe(2)
})

test('an entry in an unknown unit is never fresh, nor is one from the future', () => {
  const entry = { ttl: 5, unit: 'w' as 'm', cachedTime: new Date() }
  expect([timediff(entry), timediff({ ...entry, unit: 'd' })]).toEqual([false, true])
  expect(timediff({ ...entry, unit: 'd', cachedTime: new Date(Date.now() + 60_000) })).toBe(false)
})

// The end of a session

const ended = (status: number) => ({
  data: { status, errorCode: 'SESSION_EXPIRED', errorString: 'Sign in again' },
})

test.each([
  [ended(0), 'Sign in again'],
  [ended(1), undefined],
  [{ message: ' Invalid session. ' }, 'Session Expired!'],
  ['INVALID SESSION', 'Session Expired!'],
  [{ message: 'The user is not authorized' }, 'Session Expired!'],
  [{ status: 'error', message: 'Error in fetching sessionId' }, 'Session Expired!'],
  [{ message: 'Price is out of range' }, undefined],
])('the refusal %j means %s', async (body, text) => {
  g.encKeyServer = keyText
  server.answer = () => ({ status: 401, body })
  await expect(getJson(base(), 'a')).rejects.toMatchObject({ status: 401, error: body })
  expect(expired.mock.calls).toEqual(text ? [[text]] : [])
})

test('a late refusal of the old session does not end the new one', async () => {
  server.answer = () => {
    g.User.sessionId = 'new'
    return { status: 401, body: ended(0) }
  }
  await expect(getJson(base(), 'a')).rejects.toBeDefined()
  expect(expired).not.toHaveBeenCalled()
})

// Without a network

test.each([
  ['v1/placeOrder', 0, 1],
  ['authentication/7/v1/handshake', 1, 0],
  ['loggerservice/log', 0, 0],
  ['analytics/7/v1/writetoAnalytics', 0, 0],
])('offline, a POST of %s is sent %i times with %i notices', async (path, requests, notices) => {
  d.NetWorkConnected = false
  const outcome = await postJson(base(), path, {}).catch((reason: unknown) => reason)
  if (!requests) expect(outcome).toMatchObject({ status: 0 })
  expect([sent.length, showAtBottom.mock.calls.length]).toEqual([requests, notices])
})
