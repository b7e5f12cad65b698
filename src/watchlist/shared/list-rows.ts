import type { clsScripDetail } from '@/core/records'
import { settings } from '@/core/settings'
import { tradable } from '../public/tradable'

/** A row that stays in the list as long as it is `added`. */
export interface ListRow<Record> {
  scripDetail: Record
  added: boolean
}
export type ScripListRow = ListRow<clsScripDetail>

export const rowsOf = (scrips: readonly clsScripDetail[]): ScripListRow[] =>
  tradable(scrips).map((scripDetail) => ({ scripDetail, added: true }))

/** The number under which a row is stored to keep its place. Where the newest scrip stands first, the highest does. */
export const sequenceNo = (place: number, rows: readonly unknown[]) =>
  settings.newestScripFirst ? rows.length - place : place + 1
