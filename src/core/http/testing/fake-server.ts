import { afterEach, beforeEach, vi } from 'vitest'
import type { CacheRoute } from '@/core/records'
import { clsUser } from '@/core/records'
import { d, g } from '@/core/state'
import { http, type HttpReply, type HttpRequest } from '@/platform/http'
import { renewKeyWith } from '..'

// Puts `server.answer` in the place of the network. Begin with `import './testing/fake-server'`: it mocks the dialogs.

const showAtBottom = vi.hoisted(() => vi.fn())
vi.mock('@/core/dialogs', () => ({ toastservice: { showAtBottom } }))

export const sent: HttpRequest[] = []
export const server = {} as {
  answer: (request: HttpRequest) => Partial<HttpReply> | Promise<Partial<HttpReply>>
}
export const expired = vi.fn()

export const base = () => g.VirtualDirectory
export const route = (fields: Partial<CacheRoute> = {}): CacheRoute => ({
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
  server.answer = () => ({ body: { status: 'success' } })
  vi.spyOn(http, 'request').mockImplementation(async (request: HttpRequest) => {
    sent.push(request)
    const reply = {
      url: request.url,
      status: 200,
      statusText: '',
      headers: {},
      body: null,
      ...(await server.answer(request)),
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

export const keyText = 'server-key-'.repeat(6)

export { showAtBottom }
