import { PreHandShake } from '@/core/handshake'

let agreeing: Promise<unknown> | undefined

/**
 * Agrees with the gateway on a key for all payloads, once per launch. A start without a network leaves it to the next
 * one who asks, so that a password never goes out unencrypted for that reason.
 */
export function agreeOnKey(): Promise<unknown> {
  agreeing ??= PreHandShake().catch(() => (agreeing = undefined))
  return agreeing
}
