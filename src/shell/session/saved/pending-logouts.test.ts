import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { d, g } from '@/core/state'
import { http, type HttpReply } from '@/platform/http'
import { storage } from '@/platform/storage'
import { repeatLogoutOnFailure } from './pending-logouts'

const agreeOnKey = vi.hoisted(() => vi.fn())
vi.mock('../../start/handshake', () => ({ agreeOnKey }))

const request = vi.spyOn(http, 'request')
const replyWith = (status: number) =>
  request.mockResolvedValue({ status, body: { message: 'Invalid session' } } as HttpReply<never>)
const sentTokens = () => request.mock.calls.map(([{ headers }]) => headers?.Authorization)

beforeEach(async () => {
  vi.useFakeTimers()
  await storage.clear()
  request.mockClear()
  d.NetWorkConnected = true
  g.encKeyServer = ''
  g.User.sessionId = 'old-token'
})
afterEach(() => vi.useRealTimers())

test('a logout that succeeds is not repeated and leaves nothing in storage', async () => {
  await repeatLogoutOnFailure(Promise.resolve())
  await vi.advanceTimersByTimeAsync(60_000)
  expect([sentTokens(), await storage.keys()]).toEqual([[], []])
})

test('a failed logout is stored encrypted and repeated with its own token until the gateway replies', async () => {
  const expired = vi.fn()
  g.pubsub.subscribe('SESSIONEXPIRE_GATEWAY', expired)
  await repeatLogoutOnFailure(Promise.reject(new Error('offline')))
  const [key] = await storage.keys()
  expect(JSON.stringify([key, await storage.get(key!)])).not.toContain('old-token')

  g.User.sessionId = 'new-token'
  replyWith(503)
  await vi.advanceTimersByTimeAsync(30_000)
  replyWith(401)
  await vi.advanceTimersByTimeAsync(120_000)
  expect(sentTokens()).toEqual(['Bearer old-token', 'Bearer old-token'])
  expect([await storage.keys(), expired.mock.calls]).toEqual([[], []])
})

test('a logout is dropped when its token is in use again', async () => {
  await repeatLogoutOnFailure(Promise.reject(new Error('offline')))
  await vi.advanceTimersByTimeAsync(30_000)
  expect([sentTokens(), await storage.keys()]).toEqual([[], []])
})

test('an encrypted logout is repeated only in that form, and until the gateway could read it', async () => {
  const key = { encKeyServer: 'a'.repeat(64), xbts: 'key-id' }
  Object.assign(g, key)
  await repeatLogoutOnFailure(Promise.reject(new Error('offline')))
  Object.assign(g, { encKeyServer: '', xbts: '' })
  g.User.sessionId = ''
  await vi.advanceTimersByTimeAsync(30_000)
  expect(request).not.toHaveBeenCalled()

  agreeOnKey.mockImplementation(() => Object.assign(g, key))
  for (const reply of [
    { status: 400, ok: false, body: { message: 'The payload cannot be decrypted' } },
    { status: 200, ok: true, body: '<h1>Free Wi-Fi</h1>' },
    { status: 204, ok: true, body: null },
  ])
    request.mockResolvedValueOnce(reply as HttpReply<never>)
  await vi.advanceTimersByTimeAsync(300_000)
  const sent = { Authorization: 'Bearer old-token', 'x-bts-enc': 'key-id' }
  expect(request.mock.calls.map(([{ headers }]) => headers)).toMatchObject([sent, sent, sent])
  expect(await storage.keys()).toEqual([])
})
