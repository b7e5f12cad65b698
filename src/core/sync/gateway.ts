import { clsConstants } from '@/core/constants'
import { isHttpFailure, serverMessage } from '@/core/http'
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

export function report(method: string, error: unknown, cls = 'AppsyncDbService') {
  const { stack } = error instanceof Error ? error : {}
  const message = isHttpFailure(error) ? error.msg : String(error)
  const payload = g.logManager.createLogPayload(cls, method, message, undefined, stack)
  g.logManager.writeLog(tenantKey(), clsConstants.C_S_LOGTYPE_APPERROR, undefined, payload)
}
