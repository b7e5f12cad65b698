/*
 * Checks the crypto helper against Node's own ciphers, hash and RSA, so that a mistake made alike
 * in encrypting and decrypting cannot cancel itself out. Bad input is tested too: triple-DES
 * throws, while AES and the handshake give undefined. The handshake tests share `g.DQuindleKey`,
 * so the last one sets its own starting value.
 */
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
import { clsCryptoHelper } from '.'

afterEach(() => vi.restoreAllMocks())

/** The same format from the cipher of Node. */
function reference(keyText: string, plain: Buffer, isPadded = true) {
  // MD5 gives 16 bytes; repeating the first 8 makes the 24 that three DES keys need. ECB takes no
  // vector, hence the null.
  const digest = createHash('md5').update(keyText).digest()
  const cipher = createCipheriv('des-ede3', Buffer.concat([digest, digest.subarray(0, 8)]), null)
  return Buffer.concat([cipher.setAutoPadding(isPadded).update(plain), cipher.final()]).toString('base64')
}

test('triple-DES agrees with another implementation, whatever the length of key and text', () => {
  for (let length = 0; length <= 130; length++) {
    // Ten characters times 13 cover all lengths up to 130. The rupee sign takes three bytes in
    // UTF-8, so hashing characters instead of bytes would show.
    const keyText = '1₹34567890'.repeat(13).slice(0, length)
    const plain = randomBytes(length)
    const cipher = clsCryptoHelper.encrypt(keyText, plain.toString('latin1'))
    expect(cipher).toBe(reference(keyText, plain))
    expect(clsCryptoHelper.decrypt(keyText, cipher)).toBe(plain.toString('latin1'))
  }
})

// The cut text keeps 16 Base64 characters, 12 bytes, which is one and a half blocks. The last two
// are full blocks encrypted without padding: one ends in 0, the other in 2 after a 1, and neither
// is valid PKCS#7.
test.each([
  ['is empty', ''],
  ['is cut short', reference('key', Buffer.from('a longer text')).slice(0, 16)],
  ['has no padding', reference('key', Buffer.from('1234567\x00'), false)],
  ['has a wrong padding', reference('key', Buffer.from('123456\x01\x02'), false)],
])('a triple-DES text that %s is refused', (_, cipher) =>
  expect(() => clsCryptoHelper.decrypt('key', cipher)).toThrow(),
)

test('a text comes back from triple-DES, and not under another key', () => {
  const text = 'UserId=ZOLT01&Price=105.50&Name=Jos\u00e9'
  const cipher = clsCryptoHelper.encrypt('1234567890', text)
  expect(clsCryptoHelper.encrypt('1234567890', text)).toBe(cipher)
  expect(clsCryptoHelper.decrypt('1234567890', cipher)).toBe(text)
  // A wrong key is noticed by the padding alone, which can come out valid by chance; fixed key and
  // text keep this result the same on each run.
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
  // The first 16 bytes of a payload are its vector, the rest is the cipher text.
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

// The sizes reach both long length forms of `der`: the bit string around a PKCS#1 key holds 205
// bytes at 1536 bits (one length byte) and 271 at 2048 (two).
test.each([
  ['spki', 2048],
  ['pkcs1', 2048],
  ['pkcs1', 1536],
] as const)(
  'the gateway can open the envelope made with its %s key of %i bits',
  async (type, modulusLength) => {
    const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength })
    const pem = publicKey.export({ type, format: 'pem' }) as string
    const envelope = await clsCryptoHelper.clientEncryptionHelper(Buffer.from(pem).toString('base64'))
    const opened = privateDecrypt(
      { key: privateKey, padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha256' },
      Buffer.from(envelope!, 'base64'),
    )
    expect(opened.toString()).toMatch(/^[0-9a-f]{64}$/)
    expect(g.DQuindleKey).toBe(opened.toString())
  },
)

test('without a public key the old handshake key stays', async () => {
  g.DQuindleKey = 'old'
  expect(await clsCryptoHelper.clientEncryptionHelper('')).toBeUndefined()
  expect(g.DQuindleKey).toBe('old')
})
