/** Text whose characters are bytes (0 to 255), as Base64 and the triple-DES format take it. */
export function bytesFromBinaryText(text: string) {
  const bytes = new Uint8Array(text.length)
  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i)
    if (code > 255) throw new RangeError('This text holds characters that are no single byte.')
    bytes[i] = code
  }
  return bytes
}

export function binaryText(bytes: Uint8Array) {
  let text = ''
  // In chunks, because the number of arguments of a call is limited.
  for (let i = 0; i < bytes.length; i += 8192) text += String.fromCharCode(...bytes.subarray(i, i + 8192))
  return text
}

export const toBase64 = (bytes: Uint8Array) => btoa(binaryText(bytes))
export const fromBase64 = (text: string) => bytesFromBinaryText(atob(text))

export const toHex = (bytes: Uint8Array) => Array.from(bytes, (b) => b.toString(16).padStart(2, '0')).join('')

export const toUtf8 = (text: string) => new TextEncoder().encode(text)
/** Fails on bytes that are no UTF-8. */
export const fromUtf8 = (bytes: BufferSource) => new TextDecoder('utf-8', { fatal: true }).decode(bytes)
