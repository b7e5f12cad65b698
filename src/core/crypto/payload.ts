import { payloadKey } from '@/core/constants/payload-key'
import { fromBase64, fromUtf8, toBase64, toUtf8 } from './bytes'

const vectorLength = 16

const cipherKey = (keyText: string, use: 'encrypt' | 'decrypt') =>
  crypto.subtle.importKey('raw', payloadKey(keyText), 'AES-CBC', false, [use])

/** Returns the Base64 of a random IV followed by the AES-CBC cipher of the text; undefined on a failure. */
export async function encryptWithAEScbc(keyText: string, plainText: string) {
  try {
    const iv = crypto.getRandomValues(new Uint8Array(vectorLength))
    const key = await cipherKey(keyText, 'encrypt')
    const cipher = await crypto.subtle.encrypt({ name: 'AES-CBC', iv }, key, toUtf8(plainText))
    const payload = new Uint8Array(vectorLength + cipher.byteLength)
    payload.set(iv)
    payload.set(new Uint8Array(cipher), vectorLength)
    return toBase64(payload)
  } catch (error) {
    console.error('Error encryptWithAEScbc : ', error)
  }
}

/** Returns the plain text, or undefined when the payload is damaged or belongs to another key. */
export async function decryptWithAEScbc(keyText: string, payload: string) {
  try {
    const bytes = fromBase64(payload)
    const iv = bytes.subarray(0, vectorLength)
    const key = await cipherKey(keyText, 'decrypt')
    return fromUtf8(await crypto.subtle.decrypt({ name: 'AES-CBC', iv }, key, bytes.subarray(vectorLength)))
  } catch (error) {
    console.error('Error decryptWithAEScbc : ', error)
  }
}
