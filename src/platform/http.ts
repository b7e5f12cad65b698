import './simulated/simulated-network'
import { PlatformError } from './error'
import { guarded } from './plugin'

export interface HttpRequest {
  url: string
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE'
  headers?: Record<string, string>
  /** Text, bytes and forms go as they are; anything else goes as JSON. */
  body?: unknown
  /** What the reply's body is taken as; `json` when left out. */
  as?: 'json' | 'text' | 'binary'
  /** Milliseconds until the request is given up; without it the system's own limit holds. */
  timeout?: number
  /** Milliseconds until it is given up when no answer has begun. */
  patience?: number
  /** "no-store" sends it although an equal one still waits for its answer. */
  cache?: 'default' | 'no-store'
  signal?: AbortSignal
  /** Bytes received so far, and how many there will be when the server says so. */
  onProgress?: (received: number, total?: number) => void
}

export interface HttpReply<Body = unknown> {
  /** The address that answered, after redirections. */
  url: string
  status: number
  statusText: string
  /** True for the statuses 200 to 299. */
  ok: boolean
  headers: Record<string, string>
  /** The parsed JSON (null when empty), the text, or the bytes. A failure's body that is no JSON stays text. */
  body: Body
}

/**
 * Any answer of the server is a reply, whatever its status; the promise rejects (`PlatformError`) only when there
 * was none: `offline`, `timeout`, `aborted`, or `unreadable` for a success whose body isn't the JSON it should be.
 */
export interface HttpClient {
  request(request: HttpRequest & { as: 'text' }): Promise<HttpReply<string>>
  request(request: HttpRequest & { as: 'binary' }): Promise<HttpReply<Uint8Array<ArrayBuffer>>>
  request<Body = unknown>(request: HttpRequest): Promise<HttpReply<Body>>
}

const asItIs = (body: unknown): body is BodyInit =>
  typeof body === 'string' ||
  body instanceof Blob ||
  body instanceof FormData ||
  body instanceof URLSearchParams ||
  body instanceof ArrayBuffer ||
  ArrayBuffer.isView(body)

async function request(asked: HttpRequest): Promise<HttpReply<unknown>> {
  const { url, method = 'GET', body, as = 'json', timeout, patience, cache, signal, onProgress } = asked
  const headers = new Headers(asked.headers)
  const init: RequestInit = { method, headers, cache }
  if (asItIs(body)) init.body = body
  else if (body != null) {
    init.body = JSON.stringify(body)
    if (!headers.has('content-type')) headers.set('content-type', 'application/json')
  }
  // By hand, because the web views of older phones can't join signals.
  const stop = new AbortController()
  let late = false
  const callOff = () => stop.abort()
  const expire = () => {
    late = true
    stop.abort()
  }
  const expireAfter = (limit?: number) => (limit === undefined ? undefined : setTimeout(expire, limit))
  const timer = expireAfter(timeout)
  const silence = expireAfter(patience)
  signal?.addEventListener('abort', callOff)
  if (signal?.aborted) callOff()

  let answer: Response, bytes: Uint8Array<ArrayBuffer>
  try {
    answer = await fetch(url, { ...init, signal: stop.signal }).finally(() => clearTimeout(silence))
    bytes = onProgress
      ? await readWithProgress(answer, onProgress)
      : new Uint8Array(await answer.arrayBuffer())
  } catch (cause) {
    const address = withoutQuery(url)
    if (late) throw new PlatformError('timeout', `No answer in time from ${address}`, { cause })
    if (signal?.aborted)
      throw new PlatformError('aborted', `The request to ${address} was called off`, { cause })
    throw new PlatformError('offline', `No connection to ${address}`, { cause })
  } finally {
    clearTimeout(timer)
    signal?.removeEventListener('abort', callOff)
  }
  const { ok, status, statusText } = answer
  return {
    url: answer.url || url,
    status,
    statusText,
    ok,
    headers: Object.fromEntries(answer.headers),
    body: as === 'binary' ? bytes : as === 'text' ? toText(bytes) : parsed(toText(bytes), ok, url),
  }
}

const toText = (bytes: Uint8Array) => new TextDecoder().decode(bytes)

function parsed(text: string, ok: boolean, url: string): unknown {
  if (text.trim() === '') return null
  try {
    return JSON.parse(text)
  } catch (cause) {
    if (!ok) return text
    throw new PlatformError('unreadable', `The answer of ${withoutQuery(url)} is no JSON`, { cause })
  }
}

async function readWithProgress(answer: Response, onProgress: NonNullable<HttpRequest['onProgress']>) {
  // A compressed reply announces its packed length, which says nothing about the bytes that arrive here.
  const length = answer.headers.has('content-encoding')
    ? NaN
    : Number(answer.headers.get('content-length') ?? NaN)
  const total = length > 0 ? length : undefined
  const parts: Uint8Array[] = []
  let received = 0
  const reader = answer.body?.getReader()
  for (let part = await reader?.read(); part && !part.done; part = await reader?.read()) {
    parts.push(part.value)
    received += part.value.length
    onProgress(received, total)
  }
  const all = new Uint8Array(received)
  let at = 0
  for (const part of parts) {
    all.set(part, at)
    at += part.length
  }
  return all
}

/** Queries may carry what belongs in no message. */
const withoutQuery = (url: string) => url.replace(/[?#].*$/s, '')

export const http: HttpClient = {
  request: <Body>(asked: HttpRequest) => guarded(() => request(asked) as Promise<HttpReply<Body>>),
}
