import { binaryText, bytesFromBinaryText, fromBase64, toBase64, toHex, toUtf8 } from './bytes'
import { md5 } from './md5'
import { decryptTripleDes, encryptTripleDes } from './triple-des'

/** The digest's first eight bytes come again as the third DES key. */
function keyOf(keyText: string) {
  const digest = md5(toUtf8(keyText))
  return Uint8Array.from([...digest, ...digest.subarray(0, 8)])
}

/** The text as Base64 of its triple-DES cipher. Each of its characters has to be a single byte. */
export const encrypt = (keyText: string, plainText: string) =>
  toBase64(encryptTripleDes(keyOf(keyText), bytesFromBinaryText(plainText)))

export const decrypt = (keyText: string, text: string) =>
  hTS(toHex(decryptTripleDes(keyOf(keyText), fromBase64(text))))

/** Hexadecimal text to characters, two digits each. */
export const hTS = (hex: string) =>
  binaryText(Uint8Array.from(hex.match(/../g) ?? [], (digits) => parseInt(digits, 16)))
