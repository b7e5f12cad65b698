import { safely } from '@/core/screen/guard'
import { build } from '@/core/state/build'
import { protect, unprotect } from '@/core/storage/protected-value'

/** Base64 of the text's UTF-8 bytes, with line ends as "\n". Each half of a character pair is coded by itself. */
export function EncodeToBase64(text: string) {
  let bytes = ''
  for (const unit of text.replace(/\r\n/g, '\n').split('')) {
    const code = unit.charCodeAt(0)
    if (code < 0x80) bytes += unit
    else if (code < 0x800) bytes += String.fromCharCode(0xc0 | (code >> 6), 0x80 | (code & 63))
    else bytes += String.fromCharCode(0xe0 | (code >> 12), 0x80 | ((code >> 6) & 63), 0x80 | (code & 63))
  }
  return btoa(bytes)
}

/** RSA with the public key of the build; a 1024-bit key takes 86 bytes at most. */
export const EncryptString = (text: string) =>
  safely('CommonMethods', 'EncryptString', '', async () => {
    const part = (name: string) =>
      new RegExp(`<${name}>([^<]+)</${name}>`)
        .exec(build.rsaPublicKey)?.[1]
        ?.replace(/\+/g, '-')
        .replace(/\//g, '_')
        .replace(/=+$/, '')
    const key = await crypto.subtle.importKey(
      'jwk',
      { kty: 'RSA', n: part('Modulus'), e: part('Exponent'), alg: 'RSA-OAEP' },
      { name: 'RSA-OAEP', hash: 'SHA-1' },
      false,
      ['encrypt'],
    )
    const cipher = await crypto.subtle.encrypt({ name: 'RSA-OAEP' }, key, new TextEncoder().encode(text))
    return btoa(String.fromCharCode(...new Uint8Array(cipher)))
  })

/** A session token in the form in which the phone keeps it (mode 1), and back (mode 2). */
export async function generatetoken(token: string, mode: 1 | 2): Promise<string> {
  if (!token) return ''
  if (mode === 1) return JSON.stringify(await protect(token))
  return safely('CommonMethods', 'generatetoken', '', async () =>
    String((await unprotect(JSON.parse(token))) ?? ''),
  )
}

/** A PDF that arrived as Base64 text. */
export const _base64ToBlob = (text: string) =>
  new Blob([Uint8Array.from(atob(text), (char) => char.charCodeAt(0))], { type: 'application/pdf' })

/** "\u20b9 500" as written by a message server → "₹ 500". */
export const unicodeToChar = (text: string) =>
  (text ?? '').replace(/\\u([0-9a-f]{4})/gi, (_, code: string) => String.fromCharCode(parseInt(code, 16)))
