import type { SyncedRow } from '@/core/database'
import type { Dictionary } from '@/core/dictionary'
import { g } from '@/core/state'
import { tenantKey } from './gateway'

interface TenantRow extends SyncedRow {
  /** "0" for every tenant. */
  sTenantId: string
}
export interface ConfigurationRow extends TenantRow {
  sParamName: string
  sParamValue: string
}
export interface MessageRow extends TenantRow {
  sMsgCode: string
  sMessage: string
}

export const mergeConfiguration = (rows: readonly ConfigurationRow[]) =>
  rows.forEach((row) => merge(g.dConfigMaster, row, row.sParamName, row.sParamValue))

export const mergeMessages = (rows: readonly MessageRow[]) =>
  rows.forEach((row) => merge(g.dMsgMaster, row, row.sMsgCode, row.sMessage))

/** The tenant's own value overrides the general one in any order; other tenants' values are ignored. */
function merge(master: Dictionary<string>, { sTenantId }: TenantRow, key: string, value: string) {
  const own = sTenantId === tenantKey()
  if (own || (sTenantId === '0' && !master.ContainsKey(key))) master.Add(key, value)
}
