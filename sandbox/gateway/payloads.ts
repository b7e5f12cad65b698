import {
  constants,
  createCipheriv,
  createDecipheriv,
  createHmac,
  createPrivateKey,
  createPublicKey,
  generateKeyPairSync,
  privateDecrypt,
  randomBytes,
  type KeyObject,
} from 'node:crypto'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import { payloadKey } from '@/core/constants/payload-key'

/** Kept between runs, because phones keep the public half. */
const file = fileURLToPath(new URL('../../.practice/gateway-key.pem', import.meta.url))

let current: { key: KeyObject; pem: string } | undefined

const withPem = (key: KeyObject) => ({ key, pem: key.export({ type: 'pkcs8', format: 'pem' }) as string })

function privateKey(): NonNullable<typeof current> {
  if (current) return current
  try {
    current = withPem(createPrivateKey(readFileSync(file)))
  } catch {
    renewKey()
    keep()
  }
  return privateKey()
}

/** A new key pair: phones that know the old one must ask for it again. Other brokers on this machine keep theirs. */
export function renewKey(): void {
  current = withPem(generateKeyPairSync('rsa', { modulusLength: 2048 }).privateKey)
}

function keep(): void {
  try {
    mkdirSync(dirname(file), { recursive: true })
    writeFileSync(file, privateKey().pem, { mode: 0o600 })
  } catch {
    // Without a place to keep it the key lasts as long as this run.
  }
}

/** Proves later that a text comes from this broker, also after a restart. */
export const signature = (text: string): string =>
  createHmac('sha256', privateKey().pem).update(text).digest('hex')

/** Tells the gateway under which of its keys a phone encrypted its own. */
export const keyVersion = (): string => signature('version').slice(0, 8)

export const publicKey = (): string =>
  createPublicKey(privateKey().key).export({ type: 'spki', format: 'pem' }) as string

/** The phone's own key, which it sends under our public one. */
export function openEnvelope(message: string): string {
  const bytes = Buffer.from(message, 'base64')
  return privateDecrypt(
    { key: privateKey().key, padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha256' },
    bytes,
  ).toString('utf8')
}

/** The header by which a phone is known later on, and the key that belongs to it. Nothing has to be remembered. */
export const newHeader = (): string => randomBytes(12).toString('hex')
export const keyOfHeader = (header: string): string => signature(`payload ${header}`)

export function encrypt(keyText: string, text: string): string {
  const vector = randomBytes(16)
  const cipher = createCipheriv('aes-256-cbc', payloadKey(keyText), vector)
  return Buffer.concat([vector, cipher.update(text, 'utf8'), cipher.final()]).toString('base64')
}

export function decrypt(keyText: string, payload: string): string {
  const bytes = Buffer.from(payload, 'base64')
  const decipher = createDecipheriv('aes-256-cbc', payloadKey(keyText), bytes.subarray(0, 16))
  return Buffer.concat([decipher.update(bytes.subarray(16)), decipher.final()]).toString('utf8')
}
