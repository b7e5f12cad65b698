/*
 * Gives a row's events, or an empty list without any.
 */
import { g } from '@/core/state'
import { keyOfRow, type RowOfScrip } from '@/services/scrips'

export const eventsOfRow = (row: RowOfScrip | undefined) =>
  (row && g.EventListKeyValue.getItem(keyOfRow(row))) ?? []
