/*
 * Registers the market screens by name, none of them with parameters; a page's module is imported
 * only when its loader is called.
 */
import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    marketmain: NoParams
    'vis-trel': NoParams
    'market-status': NoParams
    widgets: NoParams
  }
}

route('marketmain', () => import('./home/marketmain.page.vue'))
route('vis-trel', () => import('./vistrel/vis-trel.page.vue'))
route('market-status', () => import('./status/market-status.page.vue'))
route('widgets', () => import('./widgets/widgets.page.vue'))
