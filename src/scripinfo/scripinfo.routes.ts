import { handover } from '@/core/browser/handover'
import type { clsScripDetail } from '@/core/records'
import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    scripinfo: NoParams
  }
}

route('scripinfo', () => import('./screen/scripinfo.page.vue'), 'needsRecord')

/** The scrip is the caller's own record: the screen must not write into it. */
export const quoteScreen = handover<'scripinfo', clsScripDetail>('scripinfo')
