import { settings } from '@/core/settings'

let encrypt: ((text: string) => string) | undefined

/** The cipher is not part of the first download. Call this before building a body with encrypted passwords. */
export async function loadCipher() {
  encrypt ??= (await import('@/core/common/triple-des')).TripleDESEncrypt
}

/** Throws rather than let an empty password be sent in place of one that could not be encrypted. */
export function encryptedSecret(secret: string) {
  const encrypted = encrypt?.(secret)
  if (!encrypted) throw new Error('The password could not be encrypted.')
  return encrypted
}

/** The message for the user when passwords are sent encrypted and these have characters that the cipher cannot take. */
export function unusableCharacters(...passwords: (string | undefined)[]) {
  if (!settings.encryptsSecrets) return undefined
  const unusable = new Set([...passwords.join('')].filter((character) => character.charCodeAt(0) > 255))
  return unusable.size
    ? `These characters cannot be used in a password: ${[...unusable].join(' ')}`
    : undefined
}
