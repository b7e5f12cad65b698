import { clsConstants } from '@/core/constants'
import { serverMessage } from '@/core/http'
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

/** The answer to a change that was made on an old copy of the document. */
export const isConflict = (reason: unknown) => serverMessage(reason) === 'Conditions failed.'

/** Answers a test that holds as long as the person who uses the app now is still there. */
export function samePerson() {
  const user = g.User
  const { APPSyncID } = user
  return () => g.User === user && user.APPSyncID === APPSyncID
}

export const report = (method: string, error: unknown, cls = 'AppsyncDbService') =>
  logError(cls, method, error, tenantKey())
