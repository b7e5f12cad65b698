import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http'

/** One request as a handler sees it. */
export interface Call {
  method: string
  path: string
  /** What stands in the path for `:name` (one step) and `*name` (the rest), decoded. */
  params: Record<string, string>
  query: Record<string, string>
  headers: IncomingHttpHeaders
  /** The parsed JSON, or the text of any other body; undefined without a body. */
  body: unknown
  bytes: Buffer
}

/** What a handler returns: one of `json`, `text` and `bytes`, or nothing at all. */
export interface Reply {
  status?: number
  headers?: Record<string, string>
  json?: unknown
  text?: string
  bytes?: Uint8Array
}

export interface Route {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE'
  /** For instance `/content/:tenant/*file`. */
  path: string
  handle: (call: Call) => Reply | Promise<Reply>
}

/** Thrown by a handler: the request fails with this HTTP status and this body. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly body: unknown = { status: 'error', message },
  ) {
    super(message)
  }
}

const largestBody = 12_000_000

const escaped = (text: string) => text.replace(/[\\^$.+?()[\]{}|]/g, '\\$&')

/** `/a/:b/*c` as a regular expression with the groups b and c. */
function patternOf(path: string): RegExp {
  const steps = path.split('/').map((step) => {
    if (step.startsWith(':')) return `(?<${step.slice(1)}>[^/]+)`
    if (step.startsWith('*')) return `(?<${step.slice(1)}>.*)`
    return escaped(step)
  })
  return new RegExp(`^${steps.join('/')}$`)
}

export class Router {
  private routes: (Route & { pattern: RegExp })[] = []

  add(routes: Route[]): this {
    this.routes.push(...routes.map((route) => ({ ...route, pattern: patternOf(route.path) })))
    return this
  }

  /** Never throws. Without a response the request is carried out and its reply dropped. */
  async answer(request: IncomingMessage, response?: ServerResponse): Promise<void> {
    try {
      const url = request.url?.startsWith('/') && URL.parse(`http://localhost${request.url}`)
      if (!url) throw new Refusal(400, 'Malformed address')
      const known = this.routes.filter((route) => route.pattern.test(url.pathname))
      if (known.length === 0) throw new Refusal(404, 'There is nothing at this address')
      const method = request.method === 'HEAD' ? 'GET' : request.method
      const route = known.find((one) => one.method === method)
      if (!route) throw new Refusal(405, 'Method not allowed')
      const groups = route.pattern.exec(url.pathname)?.groups ?? {}
      const bytes = await bodyOf(request)
      const call: Call = {
        method: route.method,
        path: url.pathname,
        params: Object.fromEntries(Object.entries(groups).map(([name, text]) => [name, decoded(text)])),
        query: Object.fromEntries(url.searchParams),
        headers: request.headers,
        body: parsed(bytes, request.headers['content-type']),
        bytes,
      }
      send(response, await route.handle(call), request.method === 'HEAD')
    } catch (error) {
      if (error instanceof Refusal) send(response, { status: error.status, json: error.body })
      // A client that hung up in the middle of its request needs no reply.
      else if (!response?.destroyed) {
        console.error(`${request.method} ${request.url}`, error)
        send(response, { status: 500, json: { status: 'error', message: 'Internal server error' } })
      }
    }
  }
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    throw new Refusal(400, 'Malformed address')
  }
}

async function bodyOf(request: IncomingMessage): Promise<Buffer> {
  const parts: Buffer[] = []
  let size = 0
  for await (const part of request as AsyncIterable<Buffer>) {
    size += part.length
    if (size > largestBody) throw new Refusal(413, 'Request too large')
    parts.push(part)
  }
  return Buffer.concat(parts)
}

function parsed(bytes: Buffer, type = ''): unknown {
  if (bytes.length === 0) return undefined
  const text = bytes.toString('utf8')
  if (!type.includes('json')) return text
  try {
    // What is nested too deeply to be walked could be kept, but never be sent back.
    return JSON.parse(text, (_name, value: unknown) => value) as unknown
  } catch {
    throw new Refusal(400, 'Malformed request')
  }
}

function send(response: ServerResponse | undefined, reply: Reply, headOnly = false): void {
  if (!response || response.headersSent || response.destroyed) return
  const [type, body] =
    reply.bytes !== undefined
      ? ['application/octet-stream', reply.bytes]
      : reply.text !== undefined
        ? ['text/plain; charset=utf-8', reply.text]
        : ['application/json; charset=utf-8', reply.json === undefined ? '' : JSON.stringify(reply.json)]
  const status = reply.status ?? 200
  response.writeHead(status, {
    'content-type': type,
    'cache-control': 'no-store',
    'content-length': String(Buffer.byteLength(body)),
    ...reply.headers,
  })
  response.end(headOnly ? undefined : body)
}
