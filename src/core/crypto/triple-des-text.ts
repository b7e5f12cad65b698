import type Forge from 'node-forge'
import cipher from 'node-forge/lib/cipher'
import 'node-forge/lib/des'
import md5 from 'node-forge/lib/md5'
import util from 'node-forge/lib/util'
import { binaryText, bytesFromBinaryText, toUtf8 } from './bytes'

// The library passes bytes as texts with one byte per character.

const blockSize = 8

/** The digest's first eight bytes are repeated as the third DES key. */
function keyOf(keyText: string) {
  const digest = md5
    .create()
    .update(binaryText(toUtf8(keyText)))
    .digest()
    .getBytes()
  return digest + digest.slice(0, 8)
}

/** Adds no padding and removes none: `bytes` must fill whole blocks. */
function transform(blocks: Forge.cipher.BlockCipher, bytes: string) {
  blocks.start()
  blocks.update(util.createBuffer(bytes))
  return blocks.output.getBytes()
}

const paddingOf = (length: number) => String.fromCharCode(length).repeat(length)

/** Returns the Base64 of the text's triple-DES cipher. Throws when a character is not a single byte. */
export function encrypt(keyText: string, plainText: string) {
  const bytes = binaryText(bytesFromBinaryText(plainText))
  const padded = bytes + paddingOf(blockSize - (bytes.length % blockSize))
  return btoa(transform(cipher.createCipher('3DES-ECB', keyOf(keyText)), padded))
}

/** Throws for a wrong key or a damaged text. The library's own check of the padding would let many of them pass. */
export function decrypt(keyText: string, text: string) {
  const bytes = atob(text)
  const padded = transform(cipher.createDecipher('3DES-ECB', keyOf(keyText)), bytes)
  const length = padded.charCodeAt(padded.length - 1)
  const isPadded = length >= 1 && length <= blockSize && padded.endsWith(paddingOf(length))
  if (bytes.length % blockSize || !isPadded) throw new Error('This text was not encrypted with this key.')
  return padded.slice(0, -length)
}

/** Hexadecimal text to characters, two digits each. */
export const hTS = (hex: string) => util.hexToBytes(hex)
