import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    edissummary: NoParams
  }
}

route('edissummary', () => import('./screen/edis-permission.page.vue'))
