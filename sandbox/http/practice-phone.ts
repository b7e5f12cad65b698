import { constants, publicEncrypt, randomBytes } from 'node:crypto'
import { decrypt, encrypt } from '../gateway/payloads'

export interface Answer {
  status: number
  /** As it travelled. */
  raw: Record<string, unknown>
  /** Decrypted, when it was encrypted. */
  body: Record<string, unknown>
}

export interface Session {
  access_token: string
  session_token: string
  others: { feedToken: string; loginAllowed: number; messageSocket: string }
}

/** A phone for tests: it speaks to the broker over real HTTP, encrypted once it has shaken hands. */
export class PracticePhone {
  token = ''
  private secret?: { key: string; header: string }

  constructor(
    readonly origin: string,
    readonly device = randomBytes(4).toString('hex'),
  ) {}

  async call(method: string, path: string, body?: unknown, plain = false): Promise<Answer> {
    const secret = plain ? undefined : this.secret
    const url = new URL(path, `${this.origin}/gateway/`)
    if (secret && url.search) {
      const query = JSON.stringify(Object.fromEntries(url.searchParams))
      url.search = new URLSearchParams({
        payload: Buffer.from(encrypt(secret.key, query)).toString('base64'),
      }).toString()
    }
    const content =
      secret && body !== undefined ? { payload: encrypt(secret.key, JSON.stringify(body)) } : body
    const reply = await fetch(url, {
      method,
      headers: {
        'content-type': 'application/json',
        ...(this.token ? { authorization: `Bearer ${this.token}` } : {}),
        ...(secret ? { 'x-bts-enc': secret.header } : {}),
      },
      ...(content === undefined ? {} : { body: JSON.stringify(content) }),
    })
    const raw = (await reply.json()) as Answer['raw']
    const text = secret && typeof raw.payload === 'string' ? decrypt(secret.key, raw.payload) : undefined
    return { status: reply.status, raw, body: text ? (JSON.parse(text) as Answer['body']) : raw }
  }

  /** What a call that must go well has to say. */
  async data<T>(method: string, path: string, body?: unknown, plain = false): Promise<T> {
    const answer = await this.call(method, path, body, plain)
    if (answer.status !== 200 || answer.body.status === 'error') throw new Error(JSON.stringify(answer.body))
    return answer.body.data as T
  }

  control = <T>(path: string, body: object = {}): Promise<T> =>
    this.data('POST', `/control/${path}`, body, true)

  async shakeHands(): Promise<void> {
    const info = await this.data<{ metaData: string; version: string }>(
      'POST',
      'authentication/1/v1/info',
      {},
    )
    const own = randomBytes(32).toString('hex')
    const message = publicEncrypt(
      {
        key: Buffer.from(info.metaData, 'base64').toString('utf8'),
        padding: constants.RSA_PKCS1_OAEP_PADDING,
        oaepHash: 'sha256',
      },
      Buffer.from(own),
    ).toString('base64')
    const { version } = info
    const reply = await this.data<string>('POST', 'authentication/1/v1/handshake', { message, version })
    const agreed = JSON.parse(decrypt(own, reply)) as Record<string, string>
    this.secret = { key: agreed.serverKey ?? '', header: agreed['x-bts-enc'] ?? '' }
  }

  logIn = (fields: object) =>
    this.call('POST', 'authentication/v1/user/session', {
      user_id: 'ZOLT01',
      login_type: 'PASSWORD',
      password: 'Practice@1',
      second_auth: '',
      second_auth_type: 'REGISTER',
      api_key: 'practice-key',
      UDID: this.device,
      version: '2.0.0',
      ...fields,
    })

  /** Password and one-time password, as on the first day. */
  async signIn(userId = 'ZOLT01'): Promise<Session> {
    const { register_token } = (await this.logIn({ user_id: userId })).body.data as { register_token: string }
    await this.data('POST', 'authentication/v1/user/sendotp', { register_token, api_key: 'practice-key' })
    const second = { login_type: 'TOKEN', second_auth: '123456', second_auth_type: 'OTP' }
    const { body } = await this.logIn({ user_id: userId, password: register_token, ...second })
    const session = body.data as Session
    this.token = session.access_token
    return session
  }
}
