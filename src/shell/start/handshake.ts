import { atMost } from '@/core/at-most'
import { PreHandShake } from '@/core/handshake'

let agreeing: Promise<unknown> | undefined

/**
 * Agrees with the gateway on a key for all payloads, once per launch; the HTTP layer renews a key that goes out of
 * date. After a failure the next call tries again, so that a start without a network does not leave the login unencrypted.
 */
export function agreeOnKey(): Promise<unknown> {
  agreeing ??= PreHandShake().catch(() => (agreeing = undefined))
  return agreeing
}

/** Returns false when the gateway has not responded in time. A failed attempt may be an old one, so it is repeated once. */
export async function isHandshakeOver(patience: number) {
  const tries = agreeOnKey()
    .then(agreeOnKey)
    .then(() => true)
  if (await atMost(patience, tries)) return true
  // The request may have been lost, so the next caller starts a new one.
  agreeing = undefined
  return false
}
