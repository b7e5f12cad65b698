import { HttpService } from '@/core/http'
import { g } from '@/core/state'
import { reported } from '../gateway'
import type { CDSResponse } from '../records'

export const noData = 'Unable to fetch data.'
export const oops = 'Oops something went wrong. Please try again later.'

type Options = {
  /** What the call rejects with. */
  failure?: string
  /** Some of the server's texts hold blanks of other kinds, at which no line breaks. */
  plainBlanks?: boolean
}

/** Sends a request. Why it failed goes to the log; the caller is told no more than that there is no data. */
export async function ask<Reply>(
  method: string,
  request: () => Promise<Reply>,
  { failure = noData, plainBlanks }: Options = {},
) {
  try {
    const reply = await reported('CDSServicesProvider', method, request())
    return plainBlanks ? withPlainBlanks(reply) : reply
  } catch {
    throw failure
  }
}

/** Line breaks and tabs stay: in JSON they are written as codes. */
const withPlainBlanks = <Reply>(reply: Reply) =>
  JSON.parse(JSON.stringify(reply).replace(/\s/g, ' ')) as Reply

export const tenantBase = () => g.URL_CDSSERVER + g.LocalComId + g.versionId

export const get = <Result>(method: string, address: string, options?: Options) =>
  ask(method, () => HttpService.getWithHeaders<CDSResponse<Result>>(tenantBase(), address), options)

/**
 * A call that takes a part of its address, which stands where `address` has an asterisk: values with slashes between
 * them. A free text among them is for the caller to encode.
 */
export const read =
  <Result>(method: string, address: string, options?: Options) =>
  (tail: string) =>
    get<Result>(
      method,
      address.replace('*', () => tail),
      options,
    )

/** An older kind of call, with its request in the body and the same answer for every tenant. */
export const post =
  <Result = Record<string, unknown>[]>(method: string, serverMethod: string, options?: Options) =>
  (request: object) =>
    ask(
      method,
      () => HttpService.postWithHeaders<CDSResponse<Result>>(g.URL_CDSSERVER, serverMethod, request),
      options,
    )
