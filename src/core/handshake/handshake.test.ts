import {
  constants,
  createCipheriv,
  createHash,
  generateKeyPairSync,
  privateDecrypt,
  randomBytes,
} from 'node:crypto'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { HttpService } from '@/core/http'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { PlatformError } from '@/platform/error'
import { http, type HttpReply, type HttpRequest } from '@/platform/http'
import { PreHandShake } from '.'

const pairs = [1, 2].map(() => generateKeyPairSync('rsa', { modulusLength: 2048 }))
const serverKey = createHash('sha256').update('server').digest('hex')

/** The gateway's side: knows one key version at a time. */
const gateway = { version: 1, refusal: 400, connected: true, asked: [] as string[] }

function answer({ url, body }: HttpRequest): HttpReply {
  if (!gateway.connected) throw new PlatformError('offline', 'No connection')
  const reply = (status: number, data: unknown) =>
    ({ url, status, ok: status < 300, statusText: '', headers: {}, body: { data } }) as HttpReply
  const call = url.slice(g.VirtualDirectory.length)
  gateway.asked.push(call)
  const { publicKey, privateKey } = pairs[gateway.version - 1]!
  if (call.endsWith('info')) {
    const pem = publicKey.export({ type: 'spki', format: 'pem' })
    return reply(200, { metaData: Buffer.from(pem).toString('base64'), version: gateway.version })
  }
  if (!call.endsWith('handshake')) return reply(200, body)
  const { message, version } = body as { message: string; version: number }
  if (version !== gateway.version) return reply(gateway.refusal, 'nonsense')
  const padding = constants.RSA_PKCS1_OAEP_PADDING
  const keyText = privateDecrypt(
    { key: privateKey, padding, oaepHash: 'sha256' },
    Buffer.from(message, 'base64'),
  )
  const iv = randomBytes(16)
  const cipher = createCipheriv('aes-256-cbc', keyText.subarray(0, 32), iv)
  const plain = JSON.stringify({ serverKey, 'x-bts-enc': 'mark' })
  return reply(200, Buffer.concat([iv, cipher.update(plain), cipher.final()]).toString('base64'))
}

const info = 'authentication/7/v1/info'
const handshake = 'authentication/7/v1/handshake'

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(http, 'request').mockImplementation(async (request) => answer(request) as HttpReply<never>)
  Object.assign(gateway, { version: 1, refusal: 400, connected: true, asked: [] })
  Object.assign(g, { LocalComId: '7/', ENVMODE: 'PROD', encKeyServer: '', xbts: '' })
  await LocalStorageService.clearStorage()
})

test('the first start asks for the public key, later ones keep it and still make a new key of their own', async () => {
  expect(await PreHandShake()).toBe('true')
  expect(g).toMatchObject({ encKeyServer: serverKey, xbts: 'mark' })
  const first = g.DQuindleKey
  await PreHandShake()
  expect(gateway.asked).toEqual([info, handshake, handshake])
  expect(g.DQuindleKey).not.toBe(first)

  await HttpService.postJson(g.VirtualDirectory, 'v1/orders', { price: 105.5 }).catch(() => {})
  expect(Object.keys(vi.mocked(http.request).mock.lastCall![0].body as object)).toEqual(['payload'])
})

test.each([400, 200])(
  'a new key of the gateway is fetched when the old one is answered with %i',
  async (refusal) => {
    await PreHandShake()
    Object.assign(gateway, { version: 2, refusal, asked: [] })
    expect(await PreHandShake()).toBe('true')
    expect(gateway.asked).toEqual([handshake, info, handshake])
  },
)

test('without a connection the handshake fails and the stored key stays', async () => {
  await PreHandShake()
  g.encKeyServer = ''
  gateway.connected = false
  await expect(PreHandShake()).rejects.toBe('false')
  expect(g.encKeyServer).toBe('')
  Object.assign(gateway, { connected: true, asked: [] })
  await PreHandShake()
  expect(gateway.asked).toEqual([handshake])
})

test('a left-over "undefined" is no key, and a test build needs none', async () => {
  await LocalStorageService.setItem('QUINDLEINIT', 'undefined')
  await PreHandShake()
  expect(gateway.asked).toEqual([info, handshake])
  g.ENVMODE = 'UAT'
  expect(await PreHandShake()).toBe('true')
  expect(gateway.asked).toHaveLength(2)
})

test('a failed handshake is logged as soon as the log is switched on', async () => {
  const writeLog = vi.spyOn(g.logManager, 'writeLog').mockImplementation(() => {})
  gateway.connected = false
  await PreHandShake().catch(() => {})
  expect(writeLog).not.toHaveBeenCalled()
  g.writeLogs = 1
  await nextTick()
  expect(writeLog.mock.calls.map(([, , , payload]) => payload.function)).toEqual(['PreHandShake'])
  g.writeLogs = 0
})
