import type { Client } from '../accounts/client'
import { sessions, type Session } from '../accounts/sessions'
import { withGaps } from '../control/gaps'
import { Refusal, type Call, type Reply, type Route } from '../http/router'
import { decrypt, encrypt, keyOfHeader } from './payloads'

/** The envelope of a call that went well. */
export const success = (data?: unknown, more: object = {}) => ({ status: 'success', data, ...more })

/** The envelope of a call that was understood and refused; it travels as an ordinary reply. */
export const refusal = (message: string, more: object = {}) => ({
  status: 'error',
  message,
  errorString: message,
  ...more,
})

type Method = Route['method']

/** A gateway address that anybody may call. What the handler returns is the reply's JSON. */
export const open = (method: Method, path: string, answer: (call: Call) => unknown): Route => ({
  method,
  path: `/gateway/${path}`,
  handle: (call) => unveiled(call, answer),
})

/** A text file beside the calls. It travels as it is, or encrypted like any reply. */
export function openText(path: string, text: () => string): Route {
  const route = open('GET', path, text)
  return { ...route, handle: (call) => (call.headers['x-bts-enc'] ? route.handle(call) : { text: text() }) }
}

/** A gateway address for clients who are signed in; guests have a session too. */
export const secured = (
  method: Method,
  path: string,
  answer: (call: Call, client: Client, session: Session) => unknown,
): Route =>
  open(method, path, (call) => {
    const session = sessionOf(call)
    return answer(call, session.client, session)
  })

export function sessionOf(call: Call): Session {
  const token = /^Bearer (\S+)$/.exec(call.headers.authorization ?? '')?.[1]
  if (!token) throw new Refusal(401, 'Session id not available')
  const session = sessions.find(token)
  if (session) return session
  throw new Refusal(401, 'INVALID SESSION', {
    status: 'error',
    message: 'INVALID SESSION',
    data: { status: 0, errorCode: 'SESSION_EXPIRED', errorString: 'Your session has expired.' },
  })
}

/** After the handshake query, body and reply travel encrypted, and the header says under which key. */
async function unveiled(call: Call, answer: (call: Call) => unknown): Promise<Reply> {
  const header = call.headers['x-bts-enc']
  const answered = async (one: Call) => withGaps(one.path, await answer(one))
  if (typeof header !== 'string' || !header) return { json: await answered(call) }
  const key = keyOfHeader(header)
  const veiled = (body: unknown) => ({ payload: encrypt(key, JSON.stringify(body ?? null)) })
  const plain = opened(call, key)
  try {
    return { json: veiled(await answered(plain)) }
  } catch (error) {
    if (error instanceof Refusal) throw new Refusal(error.status, error.message, veiled(error.body))
    throw error
  }
}

function opened(call: Call, key: string): Call {
  try {
    const query = call.query.payload
      ? textsOf(JSON.parse(decrypt(key, Buffer.from(call.query.payload, 'base64').toString('latin1'))))
      : call.query
    const payload = fieldsOf(call.body).payload
    return {
      ...call,
      query,
      body: typeof payload === 'string' ? (JSON.parse(decrypt(key, payload)) as unknown) : call.body,
    }
  } catch {
    throw new Refusal(400, 'The payload cannot be decrypted')
  }
}

const textsOf = (values: unknown): Record<string, string> =>
  Object.fromEntries(Object.entries(fieldsOf(values)).map(([name, value]) => [name, textOf(value)]))

/** The members of a body that should be a record; none when it is something else. */
export const fieldsOf = (body: unknown): Record<string, unknown> =>
  typeof body === 'object' && body !== null && !Array.isArray(body) ? (body as Record<string, unknown>) : {}

export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? (value as unknown[]) : [])

/** Texts and numbers as text, anything else as nothing: what arrives may have any form. */
export const textOf = (value: unknown): string =>
  typeof value === 'string' ? value.trim() : typeof value === 'number' ? String(value) : ''

export const numberOf = (value: unknown): number => {
  const number = typeof value === 'number' ? value : Number(textOf(value) || 'x')
  return Number.isFinite(number) ? number : 0
}

/** One page of a list; `page` counts from 1, and `usual` rows are sent when the size is not said. */
export function pageOf<T>(list: readonly T[], page: unknown, size: unknown, usual = 10): T[] {
  const count = numberOf(size) >= 1 ? Math.floor(numberOf(size)) : usual
  const from = Math.max(0, Math.floor(numberOf(page)) - 1) * count
  return list.slice(from, from + count)
}
