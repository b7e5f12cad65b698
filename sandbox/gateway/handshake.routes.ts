/*
 * Agrees on keys with a phone in two calls: info gives out the public key and its version, and
 * handshake takes the phone's own key under it. The answer, encrypted with that phone key, carries
 * a server key and the header it is derived from.
 */
import { AUTHENTICATION } from '@/core/constants/service-paths'
import { Refusal } from '../http/router'
import { fieldsOf, open, success, textOf } from './gateway'
import { encrypt, keyOfHeader, keyVersion, newHeader, openEnvelope, publicKey } from './payloads'

export const routes = [
  open('GET', `${AUTHENTICATION}healthcheck`, () => success('OK')),

  open('POST', `${AUTHENTICATION}:tenant/v1/info`, () =>
    success({ metaData: Buffer.from(publicKey()).toString('base64'), version: keyVersion() }),
  ),

  open('POST', `${AUTHENTICATION}:tenant/v1/handshake`, ({ body }) => {
    const { message, version } = fieldsOf(body)
    // Checked before decrypting, so a phone with an outdated public key hears that, not that its
    // message is unreadable.
    if (textOf(version) !== keyVersion()) throw new Refusal(400, 'This key is no longer in use')
    const phoneKey = opened(textOf(message))
    const header = newHeader()
    return success(encrypt(phoneKey, JSON.stringify({ serverKey: keyOfHeader(header), 'x-bts-enc': header })))
  }),
]

function opened(message: string): string {
  try {
    return openEnvelope(message)
  } catch {
    throw new Refusal(400, 'The message cannot be decrypted')
  }
}
