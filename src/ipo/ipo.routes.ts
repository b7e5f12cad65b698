/*
 * Declares three screens without parameters and registers a loader for each, which imports its
 * page on demand.
 */
import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    'ipo-main': NoParams
    'nfo-main': NoParams
    'ofs-main': NoParams
  }
}

route('ipo-main', () => import('./lists/ipo-main.page.vue'))
route('nfo-main', () => import('./lists/nfo-main.page.vue'))
route('ofs-main', () => import('./lists/ofs-main.page.vue'))
