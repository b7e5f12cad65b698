import { PreHandShake } from '@/core/handshake'
import { atMost } from './at-most'

let agreeing: Promise<unknown> | undefined

/**
 * Agrees with the gateway on a key for all payloads, once per launch. A start without a network leaves it to the next
 * one who asks, so that a password never goes out unencrypted for that reason.
 */
export function agreeOnKey(): Promise<unknown> {
  agreeing ??= PreHandShake().catch(() => (agreeing = undefined))
  return agreeing
}

/** False when the gateway has not answered in time. A try that fails may stem from a worse moment, so one more follows. */
export async function isHandshakeOver(patience: number) {
  const tries = agreeOnKey()
    .then(agreeOnKey)
    .then(() => true)
  if (await atMost(patience, tries)) return true
  // The question may have been lost on the way: the next one who asks does not wait for it.
  agreeing = undefined
  return false
}
