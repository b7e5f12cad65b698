import type { ScreenerGroupRow } from '@/services/records'
import type { ScreenerParam } from '../screeners.routes'

export const group = (GroupName: string, fields: Partial<ScreenerGroupRow> = {}) =>
  ({ GroupId: GroupName, GroupName, Category: 'Price Based', ...fields }) as ScreenerGroupRow

export const param = (scannerItem: ScreenerGroupRow, fields: Partial<ScreenerParam> = {}): ScreenerParam => ({
  eqAllowed: true,
  dervAllowed: true,
  commAllowed: true,
  currAllowed: true,
  segSelcted: 1,
  scannerItem,
  ...fields,
})
