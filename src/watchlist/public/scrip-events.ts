import type { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { glbEvtService } from '@/services/events'
import { keyOfScrip } from '@/services/scrips'

/** Loads the events of all scrips, unless another screen has. Rows show them once they are there. */
export async function loadEvents() {
  if (!glbEvtService.hasEvents() && !g.User.isGuestUser) await glbEvtService.fetchEvents()
}

/** A scrip's events, for `event-tags.vue`. Empty until they have been loaded. */
export const eventsOf = (scrip: clsScripDetail) => g.EventListKeyValue.getItem(keyOfScrip(scrip)) ?? []
