import { clsConstants } from '@/core/constants'
import { g } from '@/core/state'
import type { HttpRequest } from '@/platform/http'

/** Questions that go as a POST because they have a body. They change nothing at the gateway. */
const postedReads = ['/getOrderMarginInfo', '/brokerage-and-charges', '/getBannedScripStatus']
const logins = [clsConstants.C_S_API_AUTHENTICATION, '/applogin']

const isPostTo = (addresses: string[], { method, url }: HttpRequest) =>
  method === 'POST' && addresses.some((address) => url.split('?')[0]!.endsWith(address))

export const isRead = (request: HttpRequest) =>
  (request.method ?? 'GET') === 'GET' || isPostTo(postedReads, request)

/** Only reads and the login. The gateway may have carried out any other request although its reply is unreadable. */
export const mayRepeat = (request: HttpRequest) => isRead(request) || isPostTo(logins, request)

let handshake: (() => Promise<unknown>) | undefined
let renewal: Promise<unknown> | undefined

/** The handshake itself uses this layer, so it registers here instead of being imported. */
export function renewKeyWith(work: () => Promise<unknown>) {
  handshake = work
}

/**
 * Resolves with true when there is a newer key than `outdated`. All requests that failed under the same key share one
 * handshake. If it fails, the old key stays: nothing falls back to the clear.
 */
export async function renewKey(outdated: string) {
  if (g.encKeyServer === outdated) {
    renewal ??= handshake?.()
      .catch(() => {})
      .finally(() => (renewal = undefined))
    await renewal
  }
  return !!g.encKeyServer && g.encKeyServer !== outdated
}
