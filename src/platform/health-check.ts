import { PlatformError } from './error'
import { http } from './http'
import { olderPlugin } from './plugin'
import { onPhone } from './runtime'

/** The plugin puts itself there. It trusts only the certificates in the native app's `www/certificates`. */
declare const cordova: {
  plugin: {
    http: {
      setServerTrustMode(mode: 'pinned', done: () => void, failed: (reason: unknown) => void): void
      get(
        url: string,
        parameters: object,
        headers: object,
        done: (reply: { status: number }) => void,
        failed: (reply: { status: number; error: string }) => void,
      ): void
    }
  }
}

/**
 * Asks the server for a sign of life over a connection that only its own certificate can open. Anything but a
 * success is an error.
 */
export const checkServer = (url: string): Promise<void> =>
  onPhone ? olderPlugin(() => pinned(url)) : unpinned(url)

const pinned = (url: string) =>
  new Promise<void>((resolve, reject) => {
    const { http } = cordova.plugin
    const refuse = (reply: { status: number; error: string }) =>
      reject(new PlatformError(reply.status > 0 ? 'failed' : 'refused', reply.error))
    http.setServerTrustMode('pinned', () => http.get(url, {}, {}, () => resolve(), refuse), reject)
  })

/** A browser decides by itself whom it trusts. */
async function unpinned(url: string) {
  const { ok, status } = await http.request({ url, as: 'text' })
  if (!ok) throw new PlatformError('failed', `The server answered with status ${status}`)
}
