import type { clsScripDetail } from '@/core/records'
import { settings } from '@/core/settings'
import { clsTradingMethod } from '@/market'

/** A row that stays in the list as long as it is `added`. */
export interface ListRow<Record> {
  scripDetail: Record
  added: boolean
}
export type ScripListRow = ListRow<clsScripDetail>

export const keyOf = ({ scripDet }: clsScripDetail) => `${scripDet.MktSegId}_${scripDet.token}`

/** Each scrip once, without contracts that have expired. */
export function rowsOf(scrips: readonly clsScripDetail[]): ScripListRow[] {
  const rows = new Map<string, ScripListRow>()
  for (const scripDetail of scrips) {
    const { maturityDate, expiryInMilliSec } = scripDetail
    const key = keyOf(scripDetail)
    if (!rows.has(key) && clsTradingMethod.removeExpiriedScrip(maturityDate || expiryInMilliSec))
      rows.set(key, { scripDetail, added: true })
  }
  return [...rows.values()]
}

/** The number under which a row is stored to keep its place. Where the newest scrip stands first, the highest does. */
export const sequenceNo = (place: number, rows: readonly unknown[]) =>
  settings.newestScripFirst ? rows.length - place : place + 1
