import { g } from '@/core/state'
import { fromBase64, fromUtf8, toBase64, toHex, toUtf8 } from './bytes'

export const generateAESKey = () => crypto.getRandomValues(new Uint8Array(32))

/** One DER element: tag, length and content. */
function der(tag: number, content: number[]) {
  const { length } = content
  const size = length < 0x80 ? [length] : length < 0x100 ? [0x81, length] : [0x82, length >> 8, length & 0xff]
  return [tag, ...size, ...content]
}

const sequence = 0x30
const bitString = 0x03
/** The algorithm identifier "rsaEncryption" (1.2.840.113549.1.1.1), without parameters. */
const rsaEncryption = der(sequence, [0x06, 9, 0x2a, 0x86, 0x48, 0x86, 0xf7, 0x0d, 1, 1, 1, 0x05, 0])

/** Web Crypto imports only SubjectPublicKeyInfo, so a bare PKCS#1 key gets that header. */
function subjectPublicKeyInfo(pem: string) {
  const key = fromBase64(pem.replace(/-----[^-]+-----/g, ''))
  if (!pem.includes('BEGIN RSA PUBLIC KEY')) return key
  return Uint8Array.from(der(sequence, [...rsaEncryption, ...der(bitString, [0, ...key])]))
}

/** Returns the Base64 of the text, encrypted for the owner of the key; undefined when the key cannot be read. */
export async function encryptWithRSAPublicKey(data: string, pem: string) {
  try {
    const keyBytes = subjectPublicKeyInfo(pem)
    const algorithm = { name: 'RSA-OAEP', hash: 'SHA-256' }
    const key = await crypto.subtle.importKey('spki', keyBytes, algorithm, false, ['encrypt'])
    return toBase64(new Uint8Array(await crypto.subtle.encrypt(algorithm, key, toUtf8(data))))
  } catch (error) {
    console.error('Error encryptWithRSAPublicKey : ', error)
  }
}

/**
 * Creates the key for the gateway's handshake response, keeps it in `DQuindleKey` and returns its envelope for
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
