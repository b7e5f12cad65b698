import { handover } from '@/core/browser/handover'
import type { clsScripDetail } from '@/core/records'
import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    managealerts: NoParams
    setalerts: NoParams
    'alert-lookup': NoParams
  }
}

route('managealerts', () => import('./manage/managealerts.page.vue'))
route('setalerts', () => import('./form/setalerts.page.vue'))
route('alert-lookup', () => import('./lookup/alert-lookup.page.vue'))

/** Edits the scrip's `alertobj`, or starts a new alert when it has none. */
export const setAlertScreen = handover<'setalerts', clsScripDetail>('setalerts')
