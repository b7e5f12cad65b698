import { g } from '@/core/state'

let handshake: (() => Promise<unknown>) | undefined
let renewal: Promise<unknown> | undefined

/** The handshake itself uses this layer, so it registers here instead of being imported. */
export function renewKeyWith(work: () => Promise<unknown>) {
  handshake = work
}

/**
 * Resolves with true when there is a newer key than `outdated`. All requests that failed under the same key share one
 * handshake. If it fails, the old key stays: no request falls back to plain text.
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
