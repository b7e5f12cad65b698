import { handover } from '@/core/browser/handover'
import type { clsScripDetail } from '@/core/records'
import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    managealerts: NoParams
    setalerts: NoParams
    'alert-lookup': NoParams
  }
}

route('managealerts', later('Price alerts'))
route('setalerts', later('Price alert'))
route('alert-lookup', later('Price alert'))

/** Edits the scrip's `alertobj`, or starts a new alert when it has none. */
export const setAlertScreen = handover<'setalerts', clsScripDetail>('setalerts')
