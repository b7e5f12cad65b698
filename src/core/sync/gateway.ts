import { clsConstants } from '@/core/constants'
import { serverMessage } from '@/core/http'
import { isRecord } from '@/core/kinds'
import { logError } from '@/core/log'
import { g } from '@/core/state'

/** The owner of the broker's rows: tenant, or tenant and sub-tenant. */
export const tenantKey = () => (g.SubComId ? `${g.ComId}-${g.SubComId}` : g.ComId)

export const syncBase = () => g.VirtualDirectory + clsConstants.NONTRANSACTIONAL + g.versionId

/** A reply counts only when its `status` is "success". */
export interface SyncReply<Data> {
  status?: string
  data?: Data
}

export const isGood = <Data>(reply: SyncReply<Data> | null): reply is SyncReply<Data> =>
  reply?.status === 'success'

/** What a reply tells of a document; nothing when it has none. Null stands for a field that it leaves out. */
export function dataOf<Data extends object>(reply: SyncReply<Data> | null) {
  const data: Record<string, unknown> = isRecord(reply?.data) ? reply.data : {}
  return Object.fromEntries(Object.entries(data).filter(([, value]) => value !== null)) as Partial<Data>
}

/** Whether the gateway refused a change because it was based on an old version of the document. */
export const isConflict = (reason: unknown) => serverMessage(reason) === 'Conditions failed.'

/** Returns a function that tells whether the current user is still the signed-in one. */
export function samePerson() {
  const user = g.User
  const { APPSyncID } = user
  return () => g.User === user && user.APPSyncID === APPSyncID
}

export const report = (method: string, error: unknown, cls = 'AppsyncDbService') =>
  logError(cls, method, error, tenantKey())
