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
  rows.forEach((row) => mergeSetting(row, row.sParamName, row.sParamValue))

export const mergeMessages = (rows: readonly MessageRow[]) =>
  rows.forEach((row) => mergeMessage(row, row.sMsgCode, row.sMessage))

const mergeSetting = mergerInto(() => g.dConfigMaster)
const mergeMessage = mergerInto(() => g.dMsgMaster)

/**
 * The tenant's own value overrides the general one in any order; other tenants' values are ignored. A general value is
 * replaced by a newer one: with yesterday's login key nobody gets in.
 */
function mergerInto(masterOf: () => Dictionary<string>) {
  /** When each general value in the master was last changed. All others are the tenant's own. */
  const generalSince = new Map<string, number>()
  return ({ sTenantId, _lastChangedAt }: TenantRow, key: string, value: string) => {
    const master = masterOf()
    const changedAt = Number(_lastChangedAt) || 0
    if (sTenantId === tenantKey()) generalSince.delete(key)
    else if (sTenantId !== '0') return
    else if (master.ContainsKey(key) && changedAt <= (generalSince.get(key) ?? Infinity)) return
    else generalSince.set(key, changedAt)
    master.Add(key, value)
  }
}
