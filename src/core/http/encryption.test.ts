import './testing/fake-server'
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { expect, test, vi } from 'vitest'
import { g } from '@/core/state'
import { type HttpReply } from '@/platform/http'
import { HttpService, renewKeyWith, serverMessage } from '.'
import { base, expired, keyText, route, sent, server } from './testing/fake-server'

const { getJson, postJson, deleteJson } = HttpService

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
  server.answer = () => ({ body: sealed({ status: 'success', name: 'Zoë' }) })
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
  server.answer = () => ({ body: null })
  await postJson(g.URL, '/v1/login', { password: 'secret' }).finally(() => (g.URL = URL))
  expect(Object.keys(sent[0]!.body as object)).toEqual(['payload'])
})

test('a reply that can not be decrypted is a failure, an empty one is none', async () => {
  g.encKeyServer = keyText
  server.answer = () => ({ body: { payload: 'AAAA' } })
  await expect(getJson(base(), 'a')).rejects.toMatchObject({ status: 200, msg: expect.any(String) as string })
  server.answer = () => ({ status: 204, body: null })
  expect(await deleteJson(base(), 'a')).toBeNull()
})

test('a refusal comes through with its status, encrypted or not', async () => {
  g.encKeyServer = keyText
  server.answer = () => ({ status: 400, body: sealed({ message: 'No funds' }) })
  const refusal: unknown = await postJson(base(), 'a', {}).catch((reason: unknown) => reason)
  expect(refusal).toMatchObject({ status: 400, error: { message: 'No funds' } })
  expect(serverMessage(refusal)).toBe('No funds')
  server.answer = () => ({ status: 502, statusText: 'Bad Gateway', body: '<html>' })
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
  server.answer = ({ headers }) => (headers!['x-bts-enc'] === 'old' ? outdated : current)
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
  const gateway = server.answer
  server.answer = async (request) => {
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
