import type { SyncedRow } from '@/core/database'
import type { Dictionary } from '@/core/dictionary'
import { record, text, typed, type Read } from '@/core/kinds'
import { g } from '@/core/state'
import { tenantKey } from './gateway'

/** `sTenantId` is "0" for every tenant. */
const tenantRow = { id: text, sTenantId: text }
type TenantRow = SyncedRow & { sTenantId: string }

export const configurationRow = record({ ...tenantRow, sParamName: text, sParamValue: typed })
export type ConfigurationRow = SyncedRow & Read<typeof configurationRow>

export const messageRow = record({ ...tenantRow, sMsgCode: text, sMessage: typed })
export type MessageRow = SyncedRow & Read<typeof messageRow>

export const mergeConfiguration = (rows: readonly ConfigurationRow[]) =>
  rows.forEach((row) => merge(g.dConfigMaster, row, row.sParamName, row.sParamValue))

export const mergeMessages = (rows: readonly MessageRow[]) =>
  rows.forEach((row) => merge(g.dMsgMaster, row, row.sMsgCode, row.sMessage))

/** The tenant's own value overrides the general one in any order; other tenants' values are ignored. */
function merge(master: Dictionary<string>, { sTenantId }: TenantRow, key: string, value: string) {
  const own = sTenantId === tenantKey()
  if (own || (sTenantId === '0' && !master.ContainsKey(key))) master.Add(key, value)
}
