import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { http, type HttpRequest } from './http'

let server: Server
let base = ''

beforeAll(async () => {
  server = createServer(({ url = '' }, reply) => {
    const path = url.replace(/\?.*/, '')
    if (path === '/silent') return
    if (path === '/slow') return void reply.write('{', () => setTimeout(() => reply.end('}'), 100))
    if (path === '/late') return void reply.writeHead(200).write('{')
    if (path === '/broken')
      return void reply.writeHead(200, { 'content-length': 9 }).write('{', () => reply.destroy())
    const status = Number(path.slice(1, 4))
    reply.writeHead(status).end(path.endsWith('json') ? '{"a":1}' : path.endsWith('none') ? '' : '<h1>')
  })
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  base = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => void (server.closeAllConnections(), server.close()))

test.each([
  ['/200json', { ok: true, status: 200, body: { a: 1 } }],
  ['/500json', { ok: false, status: 500, body: { a: 1 } }],
  ['/502html', { ok: false, status: 502, body: '<h1>' }],
  ['/200none', { ok: true, status: 200, body: null }],
])('%s answers %j', async (path, reply) => {
  expect(await http.request({ url: base + path })).toMatchObject(reply)
})

test.each<[string, Partial<HttpRequest>, string]>([
  ['/200html', {}, 'unreadable'],
  ['/late', { timeout: 50 }, 'timeout'],
  ['/silent', { patience: 50 }, 'timeout'],
  ['/broken', {}, 'offline'],
])('%s with %j fails as %s', async (path, more, kind) => {
  await expect(http.request({ url: `${base}${path}?token=secret`, ...more })).rejects.toMatchObject({
    kind,
    message: expect.not.stringContaining('secret'),
  })
})

test('an answer that has begun may take longer', async () => {
  expect(await http.request({ url: `${base}/slow`, patience: 50 })).toMatchObject({ body: {} })
})

test('a request can be called off, also before it starts', async () => {
  const stop = new AbortController()
  const running = http.request({ url: `${base}/late`, signal: stop.signal })
  setTimeout(() => stop.abort(), 20)
  await expect(running).rejects.toMatchObject({ kind: 'aborted' })
  await expect(http.request({ url: `${base}/200json`, signal: stop.signal })).rejects.toMatchObject({
    kind: 'aborted',
  })
})
