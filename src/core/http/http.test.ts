import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CacheRoute } from '@/core/records'
import { clsUser } from '@/core/records'
import { d, g } from '@/core/state'
import { http, type HttpReply, type HttpRequest } from '@/platform/http'
import { asking, HttpService, renewKeyWith, serverMessage, timediff } from '.'

const showAtBottom = vi.hoisted(() => vi.fn())
vi.mock('@/core/dialogs', () => ({ toastservice: { showAtBottom } }))

const sent: HttpRequest[] = []
let answer: (request: HttpRequest) => Partial<HttpReply> | Promise<Partial<HttpReply>>
const expired = vi.fn()

const base = () => g.VirtualDirectory
const route = (fields: Partial<CacheRoute> = {}): CacheRoute => ({
  id: 'ORDERS',
  url: 'orders',
  ttl: 5,
  unit: 'm',
  flushId: '1',
  type: 'memory',
  ...fields,
})

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-03-04T10:00:00Z') })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  showAtBottom.mockReset()
  expired.mockReset()
  sent.length = 0
  renewKeyWith(async () => {})
  answer = () => ({ body: { status: 'success' } })
  vi.spyOn(http, 'request').mockImplementation(async (request: HttpRequest) => {
    sent.push(request)
    const reply = {
      url: request.url,
      status: 200,
      statusText: '',
      headers: {},
      body: null,
      ...(await answer(request)),
    }
    return { ...reply, ok: reply.status < 300 } as HttpReply<never>
  })
  Object.assign(g, {
    User: new clsUser(),
    X_API_KEY: '',
    encKeyServer: '',
    interceptorMode: 'true',
    cacheRoutes: [],
  })
  g.defaultCache = undefined
  d.NetWorkConnected = true
  g.pubsub.unsubscribe('SESSIONEXPIRE_GATEWAY')
  g.pubsub.subscribe('SESSIONEXPIRE_GATEWAY', expired)
})
afterEach(() => vi.useRealTimers())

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
  answer = () => ({ body: { status: 'success', count: ++count } })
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
  answer = () => ({ body: { data: [{ nMarketSegmentId: 8 }] } })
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
  answer = () => ({ body })
  await getJson(base(), 'orders')
  expect(g.User.cacheurl.size).toBe(kept)
})

test.each([
  ['a new user record', () => (g.User = new clsUser())],
  ['a new session in the same record', () => (g.User.sessionId = 'of the next client')],
])('a reply that comes after %s is not kept', async (_, change) => {
  g.cacheRoutes = [route()]
  answer = () => {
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
    answer = ({ method }) => ({ status: method ? status : 200, body: {} })
    await deleteJson(base(), 'trade/v1/orders/1').catch(() => {})
    expect(await readAll()).toEqual(['trade/v1/positions'])
  },
)

test('a reply that a write has overtaken is not kept, unless it is master data', async () => {
  g.cacheRoutes = [route(), route({ url: 'master', type: 'db' })]
  answer = async ({ method }) => {
    if (!method) await deleteJson(base(), 'trade/v1/orders/1')
    return { body: {} }
  }
  await getJson(base(), 'trade/v1/orders')
  await getJson(base(), 'trade/v1/master')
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

test('an entry in an unknown unit is never fresh', () => {
  const entry = { ttl: 5, unit: 'w' as 'm', cachedTime: new Date() }
  expect([timediff(entry), timediff({ ...entry, unit: 'd' })]).toEqual([false, true])
})

// Encryption

const keyText = 'server-key-'.repeat(6)
function sealed(value: unknown) {
  const iv = randomBytes(16)
  const cipher = createCipheriv('aes-256-cbc', keyText.slice(0, 32), iv)
  return {
    payload: Buffer.concat([iv, cipher.update(JSON.stringify(value)), cipher.final()]).toString('base64'),
  }
}
function opened(payload: string) {
  const bytes = Buffer.from(payload, 'base64')
  const cipher = createDecipheriv('aes-256-cbc', keyText.slice(0, 32), bytes.subarray(0, 16))
  return JSON.parse(Buffer.concat([cipher.update(bytes.subarray(16)), cipher.final()]).toString()) as unknown
}

test('after the handshake nothing of a request or its reply can be read on the wire', async () => {
  Object.assign(g, { encKeyServer: keyText, xbts: 'mark', cacheRoutes: [route()] })
  answer = () => ({ body: sealed({ status: 'success', name: 'Zoë' }) })
  expect(await postJson(base(), 'orders?id=A%2F1&id=2&sum=+5', { price: '₹ 105.50' })).toEqual({
    status: 'success',
    name: 'Zoë',
  })
  const [request] = sent
  const url = new URL(request!.url)
  expect([url.pathname.split('/').at(-1), [...url.searchParams.keys()]]).toEqual(['orders', ['payload']])
  expect(opened(Buffer.from(url.searchParams.get('payload')!, 'base64').toString())).toEqual({
    id: '2',
    sum: '+5',
  })
  expect(Object.keys(request!.body as object)).toEqual(['payload'])
  expect(opened((request!.body as { payload: string }).payload)).toEqual({ price: '₹ 105.50' })
  expect(request!.headers).toMatchObject({ 'x-bts-enc': 'mark' })

  // Kept under the caller's address, not under one that changes with each encryption.
  await getJson(base(), 'orders?id=1')
  await getJson(base(), 'orders?id=1')
  expect(sent).toHaveLength(2)
})

test.each(['cds/news', 'uploadProfilePicture', 'v1/handshake', 'v1/info'])(
  '%s goes in the clear',
  async (path) => {
    g.encKeyServer = keyText
    await postJson(base(), path, { a: 1 })
    expect(sent[0]).toMatchObject({ url: base() + path, body: { a: 1 } })
  },
)

test('such a word in the name of the server does not', async () => {
  const { URL } = g
  Object.assign(g, { URL: 'https://trade.broker.info', encKeyServer: keyText })
  answer = () => ({ body: null })
  await postJson(g.URL, '/v1/login', { password: 'secret' }).finally(() => (g.URL = URL))
  expect(Object.keys(sent[0]!.body as object)).toEqual(['payload'])
})

test('a reply that can not be decrypted is a failure, an empty one is none', async () => {
  g.encKeyServer = keyText
  answer = () => ({ body: { payload: 'AAAA' } })
  await expect(getJson(base(), 'a')).rejects.toMatchObject({ status: 200, msg: expect.any(String) as string })
  answer = () => ({ status: 204, body: null })
  expect(await deleteJson(base(), 'a')).toBeNull()
})

test('a refusal comes through with its status, encrypted or not', async () => {
  g.encKeyServer = keyText
  answer = () => ({ status: 400, body: sealed({ message: 'No funds' }) })
  const refusal: unknown = await postJson(base(), 'a', {}).catch((reason: unknown) => reason)
  expect(refusal).toMatchObject({ status: 400, error: { message: 'No funds' } })
  expect(serverMessage(refusal)).toBe('No funds')
  answer = () => ({ status: 502, statusText: 'Bad Gateway', body: '<html>' })
  await expect(getJson(base(), 'a')).rejects.toEqual({
    error: '<html>',
    msg: '502 - Bad Gateway Details: "<html>"',
    status: 502,
  })
})

// A new key at the gateway

const cannotDecrypt = { status: 400, body: { message: 'The payload cannot be decrypted' } }
const underAnotherKey = (status: number) => ({ status, body: { payload: 'AAAA' } })

/** The app has an old key. The gateway gives `outdated` to requests under it, and `current` to all others. */
function changeKey(outdated: Partial<HttpReply>, current: Partial<HttpReply> = { body: sealed('done') }) {
  Object.assign(g, { encKeyServer: 'old key '.repeat(8), xbts: 'old' })
  answer = ({ headers }) => (headers!['x-bts-enc'] === 'old' ? outdated : current)
  const handshake = vi.fn(async () => {
    await new Promise((resolve) => setTimeout(resolve, 5))
    Object.assign(g, { encKeyServer: keyText, xbts: 'new' })
  })
  renewKeyWith(handshake)
  return handshake
}

test.each([cannotDecrypt, underAnotherKey(200), underAnotherKey(401)])(
  'after %j one handshake serves all requests, and only reads and the login are repeated',
  async (outdated) => {
    const handshake = changeKey(outdated)
    const repeated = [
      getJson(base(), 'v1/orders?page=1'),
      postJson(base(), 'v1/getOrderMarginInfo', {}),
      postJson(base(), '7/v1/getScripbytokenandMktSegId', {}),
      postJson(base(), '7/v1/getScripBySymbol/-1/0/25/true', {}),
      postJson(base(), 'v1/user/session', {}),
    ]
    const writes = await Promise.allSettled([
      postJson(base(), 'v1/orders/regular', {}),
      HttpService.putJson(base(), 'v1/orders/regular/1', {}),
      deleteJson(base(), 'v1/orders/regular/1'),
      deleteJson(base(), 'v1/user/session'),
      getJson(base(), '7/v1/updateEDISRefNo/1/2'),
    ])
    expect(writes.map(({ status }) => status)).toEqual(Array(5).fill('rejected'))
    expect(await Promise.all(repeated)).toEqual(Array(5).fill('done'))
    expect([sent.length, handshake.mock.calls.length, expired.mock.calls]).toEqual([15, 1, []])
  },
)

test('a write alone renews the key for the next one, and a late reply starts no second handshake', async () => {
  const handshake = changeKey(cannotDecrypt)
  const gateway = answer
  answer = async (request) => {
    if (!request.method) await vi.waitUntil(() => g.xbts === 'new')
    return gateway(request)
  }
  const late = getJson(base(), 'v1/orders')
  await expect(postJson(base(), 'v1/orders/regular', {})).rejects.toMatchObject({ status: 400 })
  expect(await late).toBe('done')
  expect(await postJson(base(), 'v1/orders/regular', {})).toBe('done')
  expect(handshake).toHaveBeenCalledOnce()
})

test.each([
  ['under the new key', true, 2],
  ['because the handshake fails', false, 1],
])('a 401 that stays unreadable %s ends the session', async (_, agrees, requests) => {
  const handshake = changeKey(underAnotherKey(401), underAnotherKey(401))
  if (!agrees) handshake.mockRejectedValue('false')
  await expect(getJson(base(), 'v1/user/profile')).rejects.toMatchObject({ status: 401 })
  expect([sent.length, handshake.mock.calls.length]).toEqual([requests, 1])
  expect(expired.mock.calls).toEqual([['Session Expired!']])
})

test.each([
  ['a log record', 'loggerservice/log', cannotDecrypt],
  [
    'a login that is refused in the clear',
    'v1/user/session',
    { status: 401, body: { message: 'Wrong password' } },
  ],
])('%s starts no handshake', async (_, path, outdated) => {
  const handshake = changeKey(outdated)
  await expect(postJson(base(), path, {})).rejects.toBeDefined()
  expect([sent.length, handshake.mock.calls.length]).toEqual([1, 0])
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
  answer = () => ({ status: 401, body })
  await expect(getJson(base(), 'a')).rejects.toMatchObject({ status: 401, error: body })
  expect(expired.mock.calls).toEqual(text ? [[text]] : [])
})

test('a late refusal of the old session does not end the new one', async () => {
  answer = () => {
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
