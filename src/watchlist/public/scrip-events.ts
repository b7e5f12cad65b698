import type { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { keyOfScrip } from '@/services/scrips'

/** A scrip's events, for `event-tags.vue`. Empty until `glbEvtService.fetchEvents()` has loaded them. */
export const eventsOf = (scrip: clsScripDetail) => g.EventListKeyValue.getItem(keyOfScrip(scrip)) ?? []
