import { decrypt, encrypt } from '@/core/crypto/triple-des-text'
import { safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { build } from '@/core/state/build'

// The cipher library weighs 12 kB. Code of the first download reaches this file only through `import()`.

function key() {
  const keyText = settings.tripleDesKey || build.tripleDesKey
  // Anybody could undo an encryption under the empty key.
  if (!keyText) throw new Error('No triple-DES key is configured.')
  return keyText
}

/** For values that the app sends or links in encrypted form. Returns "" on a failure, which must not be sent. */
export const TripleDESEncrypt = (text: string) =>
  safely('CommonMethods', 'TripleDESEncryptOCToken', '', () => encrypt(key(), text))

export const TripleDESDecrypt = (text: string) =>
  safely('CommonMethods', 'TripleDESDecrypt', '', () => decrypt(key(), text))
