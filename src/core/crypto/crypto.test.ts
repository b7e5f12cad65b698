import {
  constants,
  createCipheriv,
  createDecipheriv,
  createHash,
  generateKeyPairSync,
  privateDecrypt,
  randomBytes,
} from 'node:crypto'
import { afterEach, expect, test, vi } from 'vitest'
import { g } from '@/core/state'
import { clsCryptoHelper, toHex } from '.'
import { md5 } from './md5'
import { decryptTripleDes, encryptTripleDes } from './triple-des'

const bytes = (hex: string) => Uint8Array.from(Buffer.from(hex, 'hex'))

afterEach(() => vi.restoreAllMocks())

test.each([
  ['', 'd41d8cd98f00b204e9800998ecf8427e'],
  ['message digest', 'f96b697d7cb7938d525a2f31aaf161d0'],
  ['12345678901234567890'.repeat(4), '57edf4a22be3c955ac49da2e2107b67a'],
])('the MD5 of "%s" is that of RFC 1321', (text, digest) =>
  expect(toHex(md5(new TextEncoder().encode(text)))).toBe(digest),
)

test('MD5 pads every length right', () => {
  for (let length = 0; length <= 130; length++) {
    const message = randomBytes(length)
    expect(toHex(md5(message))).toBe(createHash('md5').update(message).digest('hex'))
  }
})

test('triple-DES gives the cipher of NIST SP 800-67', () => {
  const key = bytes('0123456789abcdef23456789abcdef01456789abcdef0123')
  const plain = new TextEncoder().encode('The qufck brown fox jump')
  expect(toHex(encryptTripleDes(key, plain).subarray(0, 24))).toBe(
    'a826fd8ce53b855fcce21c8112256fe668d5c05dd9b6b900',
  )
})

test('triple-DES agrees with another implementation, whatever the length', () => {
  for (let length = 0; length <= 24; length++) {
    const key = randomBytes(24)
    const plain = randomBytes(length)
    const other = createCipheriv('des-ede3', key, null)
    const cipher = encryptTripleDes(key, plain)
    expect(toHex(cipher)).toBe(Buffer.concat([other.update(plain), other.final()]).toString('hex'))
    expect(toHex(decryptTripleDes(key, cipher))).toBe(plain.toString('hex'))
  }
})

test('a text comes back from triple-DES, and not under another key', () => {
  const text = 'UserId=ZOLT01&Price=105.50&Name=Jos\u00e9'
  const cipher = clsCryptoHelper.encrypt('1234567890', text)
  expect(clsCryptoHelper.encrypt('1234567890', text)).toBe(cipher)
  expect(clsCryptoHelper.decrypt('1234567890', cipher)).toBe(text)
  expect(() => clsCryptoHelper.decrypt('another', cipher)).toThrow()
  expect(() => clsCryptoHelper.encrypt('1234567890', '₹ 5')).toThrow()
})

test('a payload is AES-CBC under the first 32 bytes of the key text, with a new vector each time', async () => {
  const keyText = 'a1'.repeat(32)
  const text = '{"name":"Zoë","sum":"₹ 5,000.00"}'
  const [payload, again] = [
    await clsCryptoHelper.encryptWithAEScbc(keyText, text),
    await clsCryptoHelper.encryptWithAEScbc(keyText, text),
  ]
  expect(payload).not.toBe(again)

  const raw = Buffer.from(payload!, 'base64')
  const other = createDecipheriv('aes-256-cbc', keyText.slice(0, 32), raw.subarray(0, 16))
  expect(Buffer.concat([other.update(raw.subarray(16)), other.final()]).toString()).toBe(text)
  expect(await clsCryptoHelper.decryptWithAEScbc(keyText, again!)).toBe(text)
})

test.each([
  ['shorter than its vector', 'AAAA'],
  ['no Base64', '*'],
  ['under another key', createPayload('b2'.repeat(32))],
])('a payload that is %s gives nothing', async (_, payload) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(await clsCryptoHelper.decryptWithAEScbc('a1'.repeat(32), payload)).toBeUndefined()
})

function createPayload(keyText: string) {
  const iv = Buffer.alloc(16, 7)
  const cipher = createCipheriv('aes-256-cbc', keyText.slice(0, 32), iv)
  return Buffer.concat([iv, cipher.update('{"status":"success"}'), cipher.final()]).toString('base64')
}

test('the gateway can open the envelope with the new handshake key', async () => {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
  const pem = publicKey.export({ type: 'spki', format: 'pem' }) as string
  const envelope = await clsCryptoHelper.clientEncryptionHelper(Buffer.from(pem).toString('base64'))
  const opened = privateDecrypt(
    { key: privateKey, padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha256' },
    Buffer.from(envelope!, 'base64'),
  )
  expect(opened.toString()).toMatch(/^[0-9a-f]{64}$/)
  expect(g.DQuindleKey).toBe(opened.toString())
})

test('without a public key the old handshake key stays', async () => {
  g.DQuindleKey = 'old'
  expect(await clsCryptoHelper.clientEncryptionHelper('')).toBeUndefined()
  expect(g.DQuindleKey).toBe('old')
})
