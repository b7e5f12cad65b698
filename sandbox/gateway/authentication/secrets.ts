import { createDecipheriv, createHash } from 'node:crypto'
import type { Client } from '../../accounts/client'
import { Refusal, type Call } from '../../http/router'
import { fieldsOf, textOf } from '../gateway'
import { setting } from '../masters'
import { signature } from '../payloads'
import { refused, refusedOtp } from './refused'

/** Every one-time password and every authenticator code of the practice broker. */
export const PRACTICE_OTP = '123456'
const OTP_LIVES = 5 * 60_000
const OTP_TOKEN_LIVES = 15 * 60_000

const sent = new Map<string, number>()
/** Tokens of verified one-time passwords that are not younger than this are over. */
let tokensEndedAt = 0

export const sendOtp = (userId: string): void => void sent.set(userId.toUpperCase(), Date.now())
/** Ends those that were sent, and what verified ones have been exchanged for. */
export function expireOtps(): void {
  sent.forEach((_, userId) => sent.set(userId, 0))
  tokensEndedAt = Date.now()
}

/** A one-time password counts once, and only after it was asked for. */
export function checkOtp(userId: string, otp: string): void {
  const at = sent.get(userId.toUpperCase())
  if (!/^\d*$/.test(otp)) throw refusedOtp('OTP should be numeric only.')
  if (at === undefined || otp !== PRACTICE_OTP) throw refusedOtp('Incorrect OTP.')
  if (Date.now() - at > OTP_LIVES) throw refusedOtp('The entered OTP is expired.')
  sent.delete(userId.toUpperCase())
}

/** Signed texts that only this broker can have made, for one client and one purpose. */
export type Purpose = 'register' | 'request' | 'otp' | 'device'
export const tokenFor = (purpose: Purpose, { userId, password }: Client, more = ''): string =>
  `${userId}.${more}.${signature([purpose, userId, password, more].join(' ')).slice(0, 40)}`
export const isTokenFor = (purpose: Purpose, client: Client, token: string): boolean =>
  tokenFor(purpose, client, token.split('.').slice(1, -1).join('.')) === token

/** What a verified one-time password is exchanged for. Later requests send it in place of the password. */
export const otpToken = (client: Client): string => tokenFor('otp', client, String(Date.now()))

export function checkOtpToken(client: Client, token: string, message = 'INCORRECT OTP TOKEN.'): void {
  const at = Number(token.split('.')[1])
  if (!isTokenFor('otp', client, token) || at <= tokensEndedAt || Date.now() - at > OTP_TOKEN_LIVES)
    throw new Refusal(401, message)
}

/** An authenticator counts as set up from its first correct code. */
export function checkTotp(client: Client, code: string, status = 401): void {
  if (code !== PRACTICE_OTP || !(client.totp || client.totpOffered))
    throw new Refusal(status, 'Incorrect TOTP.')
  Object.assign(client, { totp: true, totpOffered: false })
}

export function checkApiKey({ body }: Call): void {
  const key = textOf(fieldsOf(body).api_key)
  if (!key) throw new Refusal(401, 'API KEY MUST BE PROVIDED.')
  if (key !== setting('APP_MAVO_API_KEY')) throw new Refusal(401, 'INCORRECT API KEY.')
}

/**
 * A password may travel under triple DES, and must once that is switched on. The key is the digest of the configured
 * text, its first half twice.
 */
export function uncovered(text: string, isCovered: boolean): string {
  if (!isCovered) {
    if (setting('APP_TDES_MODE') === 'ON' && setting('APP_TRIPLEDES_KEY'))
      throw refused('ECODE_REQ_BODY_VALIDATIONS', 'The password must be encrypted')
    return text
  }
  const digest = createHash('md5').update(setting('APP_TRIPLEDES_KEY')).digest()
  const decipher = createDecipheriv('des-ede3', Buffer.concat([digest, digest.subarray(0, 8)]), null)
  try {
    return Buffer.concat([decipher.update(text, 'base64'), decipher.final()]).toString('latin1')
  } catch {
    throw refused('ECODE_REQ_BODY_VALIDATIONS', 'The password cannot be decrypted')
  }
}
