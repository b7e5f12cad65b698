import { HttpService } from '@/core/http'
import { logError } from '@/core/log'
import { d, g } from '@/core/state'
import type { ApiResponse } from './reply'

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
 * whatever its `status`, or rejects with an `HttpFailure`. `method` is for the log.
 */
export function callsOf(service: string, prefix: () => string) {
  const { getJson, postJson, putJson, deleteJson } = HttpService
  const base = () => g.VirtualDirectory
  return {
    get: <Data = unknown, Metadata = unknown>(method: string, path: string) =>
      reported(service, method, getJson<ApiResponse<Data, Metadata>>(base(), prefix() + path)),

    post: <Data = unknown, Metadata = unknown>(method: string, path: string, body: unknown) =>
      reported(service, method, postJson<ApiResponse<Data, Metadata>>(base(), prefix() + path, body)),

    put: <Data = unknown, Metadata = unknown>(method: string, path: string, body?: unknown) =>
      reported(service, method, putJson<ApiResponse<Data, Metadata>>(base(), prefix() + path, body)),

    remove: <Data = unknown, Metadata = unknown>(method: string, path: string) =>
      reported(service, method, deleteJson<ApiResponse<Data, Metadata>>(base(), prefix() + path)),
  }
}

/** The caller's own record gets the member `deviceinfo`, which orders and withdrawals must carry. */
export const withDevice = <Body extends object>(body: Body) =>
  Object.assign(body, { deviceinfo: d.GetPluginDetails() })
