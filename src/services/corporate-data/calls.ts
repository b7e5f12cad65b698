import { HttpService } from '@/core/http'
import { id, record, rows, text, type Kind } from '@/core/kinds'
import { g } from '@/core/state'
import { reported } from '../gateway'
import type { CDSResponse } from '../records'

export const noData = 'Unable to fetch data.'
export const oops = 'Oops something went wrong. Please try again later.'

/** For rows of which no field is known. */
export const anyRows: Kind<Record<string, unknown>[]> = rows(record({}))

type Options<Result> = {
  result: Kind<Result>
  /** What the call rejects with. */
  failure?: string
  /** Some of the server's texts hold blanks of other kinds, at which no line breaks. */
  plainBlanks?: boolean
}

/** Sends a request. Why it failed goes to the log; the caller is told no more than that there is no data. */
export async function ask<Reply>(
  method: string,
  request: () => Promise<Reply>,
  { failure = noData }: { failure?: string } = {},
) {
  try {
    return await reported('CDSServicesProvider', method, request())
  } catch {
    throw failure
  }
}

/** Line breaks and tabs stay: in JSON they are written as codes. */
const withPlainBlanks = <Reply>(reply: Reply) =>
  JSON.parse(JSON.stringify(reply).replace(/\s/g, ' ')) as Reply

export const tenantBase = () => g.URL_CDSSERVER + g.LocalComId + g.versionId

/**
 * Reads the result. Rows count as data even when the envelope forgets to say so. Throws when there is no envelope, or
 * when something else stands in the place of a list: neither must look like an empty one.
 */
export function readResult<Result>(
  reply: CDSResponse<unknown> | null,
  result: Kind<Result>,
): CDSResponse<Result> {
  if (!reply) throw new Error('The reply is empty')
  const { type, recordcount, resultset } = reply.ResponseObject
  const read = result(resultset)
  if (!Array.isArray(read))
    return { ResponseObject: { type: text(type), recordcount: id(recordcount), resultset: read } }
  if (resultset != null && !Array.isArray(resultset)) throw new Error('The reply has no list')
  const { length } = read
  return {
    ResponseObject: {
      type: text(type) || (length ? 'success' : ''),
      recordcount: id(recordcount) || length,
      resultset: read,
    },
  }
}

const askFor = <Result>(
  method: string,
  request: () => Promise<CDSResponse<unknown>>,
  { result, plainBlanks, failure }: Options<Result>,
) =>
  ask(
    method,
    async () => {
      const reply = await request()
      return readResult(plainBlanks ? withPlainBlanks(reply) : reply, result)
    },
    { failure },
  )

export const get = <Result>(method: string, address: string, options: Options<Result>) =>
  askFor(method, () => HttpService.getWithHeaders<CDSResponse>(tenantBase(), address), options)

/**
 * A call that takes a part of its address, which stands where `address` has an asterisk: values with slashes between
 * them. A free text among them is for the caller to encode.
 */
export const read =
  <Result>(method: string, address: string, options: Options<Result>) =>
  (tail: string) =>
    get<Result>(
      method,
      address.replace('*', () => tail),
      options,
    )

/** An older kind of call, with its request in the body and the same answer for every tenant. */
export const post =
  <Result>(method: string, serverMethod: string, options: Options<Result>) =>
  (request: object) =>
    askFor(
      method,
      () => HttpService.postWithHeaders<CDSResponse>(g.URL_CDSSERVER, serverMethod, request),
      options,
    )
