import { HttpService } from '@/core/http'
import { logError } from '@/core/log'
import { d, g } from '@/core/state'
import { readReply, type ApiResponse, type Contents } from './reply'

/** Waits for a call. A failure goes to the log, and on to the caller. */
export async function reported<Reply>(service: string, method: string, call: Promise<Reply>) {
  try {
    return await call
  } catch (error) {
    logError(service, method, error)
    throw error
  }
}

/**
 * The calls of one service, whose addresses all begin with the same `prefix`. Each resolves with the reply as it came,
 * whatever its `status`, or rejects with an `HttpFailure`. `method` is for the log, `contents` says what the reply holds.
 */
export function callsOf(service: string, prefix: () => string) {
  const { getJson, postJson, putJson, deleteJson } = HttpService
  const base = () => g.VirtualDirectory
  const read = <Data, Metadata>(
    method: string,
    call: Promise<ApiResponse | null>,
    contents: Contents<Data, Metadata>,
  ) =>
    reported(
      service,
      method,
      call.then((reply) => readReply(reply, contents)),
    )
  return {
    get: <Data, Metadata>(method: string, path: string, contents: Contents<Data, Metadata>) =>
      read(method, getJson<ApiResponse>(base(), prefix() + path), contents),

    post: <Data, Metadata>(method: string, path: string, body: unknown, contents: Contents<Data, Metadata>) =>
      read(method, postJson<ApiResponse>(base(), prefix() + path, body), contents),

    put: <Data, Metadata>(method: string, path: string, body: unknown, contents: Contents<Data, Metadata>) =>
      read(method, putJson<ApiResponse>(base(), prefix() + path, body), contents),

    remove: <Data, Metadata>(method: string, path: string, contents: Contents<Data, Metadata>) =>
      read(method, deleteJson<ApiResponse>(base(), prefix() + path), contents),
  }
}

/** The caller's own record gets the member `deviceinfo`, which orders and withdrawals must carry. */
export const withDevice = <Body extends object>(body: Body) =>
  Object.assign(body, { deviceinfo: d.GetPluginDetails() })
