import { g } from '@/core/state'
import { glbEvtService } from '@/services/events'
import { keyOfRow, type RowOfScrip } from '@/services/scrips'

/** Loads the events of all scrips, unless another screen has. Rows show them once they are there. */
export async function loadEvents() {
  if (!glbEvtService.hasEvents() && !g.User.isGuestUser) await glbEvtService.fetchEvents()
}

export const eventsOfRow = (row: RowOfScrip | undefined) =>
  (row && g.EventListKeyValue.getItem(keyOfRow(row))) ?? []
