import { handover } from '@/core/browser/handover'
import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    indexview: NoParams
    /** Opens on the constituents, unless `optionfuture` names another tab. */
    indexviewdetails: { optionfuture?: 'OptionChain' | 'Futures' }
  }
}

route('indexview', () => import('./list/indexview.page.vue'))
route('indexviewdetails', () => import('./details/indexviewdetails.page.vue'))

/** Takes the index as JSON text. Use `openIndexDetails` of public/open-index.ts, which builds it. */
export const indexDetailsScreen = handover<'indexviewdetails', string>('indexviewdetails')
