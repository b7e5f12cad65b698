import { g } from '@/core/state'
import { fromBase64, fromUtf8, toBase64, toHex, toUtf8 } from './bytes'

export const generateAESKey = () => crypto.getRandomValues(new Uint8Array(32))

/** Base64 of the text, encrypted for the owner of the key; nothing when the key can't be read. */
export async function encryptWithRSAPublicKey(data: string, pem: string) {
  try {
    const keyBytes = fromBase64(pem.replace(/-----[^-]+-----/g, ''))
    const algorithm = { name: 'RSA-OAEP', hash: 'SHA-256' }
    const key = await crypto.subtle.importKey('spki', keyBytes, algorithm, false, ['encrypt'])
    return toBase64(new Uint8Array(await crypto.subtle.encrypt(algorithm, key, toUtf8(data))))
  } catch (error) {
    console.error('Error encryptWithRSAPublicKey : ', error)
  }
}

/**
 * Makes the key under which the gateway answers the handshake, keeps it in `DQuindleKey` and gives its envelope for
 * the gateway. `metaData` is the gateway's public key: PEM, once more in Base64.
 */
export async function clientEncryptionHelper(metaData: string) {
  try {
    const pem = fromUtf8(fromBase64(metaData))
    if (!pem) return
    const keyText = toHex(generateAESKey())
    g.DQuindleKey = keyText
    return await encryptWithRSAPublicKey(keyText, pem)
  } catch (error) {
    console.error('Error clientEncryptionHelper : ', error)
  }
}
