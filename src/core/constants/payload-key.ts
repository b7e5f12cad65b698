const LONGEST_AES_KEY = 32

/**
 * The AES key of an encrypted payload: the bytes of the key text, of which only the first 32 count.
 * Sessions hand out 64 characters, and no AES takes a key of that length.
 */
export function payloadKey(keyText: string): Uint8Array<ArrayBuffer> {
  return new TextEncoder().encode(keyText).slice(0, LONGEST_AES_KEY)
}
