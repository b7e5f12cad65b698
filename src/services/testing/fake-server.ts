import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { payloadKey } from '@/core/constants'
import { clsUser } from '@/core/records'
import { d, g } from '@/core/state'
import type { HttpReply, HttpRequest } from '@/platform/http'
import { loginData } from '../records/login'

/** For tests: what the app sends, as the gateway reads it, and the answer that it gets. */
export class FakeServer {
  /** Verb and address without the server's part. */
  asked: string[] = []
  bodies: unknown[] = []
  headers: Record<string, string>[] = []
  status = 200
  answer: unknown = { status: 'success', ResponseObject: { type: 'success' } }

  /** A session with a client whose ids need encoding. */
  constructor() {
    Object.assign(g, { ComId: '1', LocalComId: '1/', versionId: 'v1', encKeyServer: '', cacheRoutes: [] })
    Object.assign(g, { interceptorMode: 'true', defaultCache: undefined, writeLogs: 0 })
    g.User = Object.assign(new clsUser(), {
      userId: 'A&B',
      groupId: 'R 1',
      userCode: '7',
      sessionId: 'token',
    })
    g.User.loginAllowed = 15
    g.User.registerresponse = { status: 'success', data: loginData({ register_token: 'T1' }) }
    d.NetWorkConnected = true
  }

  readonly request = async ({ method = 'GET', url, body, headers = {} }: HttpRequest) => {
    const encrypted = 'x-bts-enc' in headers
    this.asked.push(`${method} ${encrypted ? opened(url) : plain(url)}`)
    this.bodies.push(encrypted && body ? decrypt((body as Payload).payload) : body)
    this.headers.push(headers)
    const reply = JSON.parse(JSON.stringify(this.answer ?? null)) as unknown
    return {
      url,
      status: this.status,
      ok: this.status < 300,
      statusText: '',
      headers: {},
      body: encrypted ? { payload: encrypt(reply) } : reply,
    } as HttpReply<never>
  }
}

type Payload = { payload: string }

const short = (url: string) => url.replace(g.VirtualDirectory, '')

/** The address with its values decoded, whichever way they have travelled. */
function plain(url: string) {
  const [path = '', query] = short(url).split('?')
  return address(path, Object.fromEntries(new URLSearchParams(query)))
}

function opened(url: string) {
  const [path = '', query] = short(url).split('?')
  const payload = new URLSearchParams(query).get('payload')
  const parameters = payload && decrypt(Buffer.from(payload, 'base64').toString())
  return address(path, (parameters || {}) as Record<string, string>)
}

const address = (path: string, parameters: Record<string, string>) =>
  path +
  Object.entries(parameters)
    .map(([name, value], i) => `${i ? '&' : '?'}${name}=${value}`)
    .join('')

const key = () => Buffer.from(payloadKey(g.encKeyServer))

function encrypt(value: unknown) {
  const iv = randomBytes(16)
  const cipher = createCipheriv('aes-256-cbc', key(), iv)
  return Buffer.concat([iv, cipher.update(JSON.stringify(value)), cipher.final()]).toString('base64')
}

function decrypt(payload: string) {
  const bytes = Buffer.from(payload, 'base64')
  const cipher = createDecipheriv('aes-256-cbc', key(), bytes.subarray(0, 16))
  return JSON.parse(Buffer.concat([cipher.update(bytes.subarray(16)), cipher.final()]).toString()) as unknown
}
