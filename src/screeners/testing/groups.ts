import type { ScreenerGroupRow } from '@/services/records'
import { screenerGroup } from '@/services/records/screeners'
import type { ScreenerParam } from '../screeners.routes'

export const group = (GroupName: string, fields: Partial<ScreenerGroupRow> = {}): ScreenerGroupRow =>
  screenerGroup({ GroupId: GroupName, GroupName, Category: 'Price Based', ...fields })

export const param = (scannerItem: ScreenerGroupRow, fields: Partial<ScreenerParam> = {}): ScreenerParam => ({
  eqAllowed: true,
  dervAllowed: true,
  commAllowed: true,
  currAllowed: true,
  segSelcted: 1,
  scannerItem,
  ...fields,
})
