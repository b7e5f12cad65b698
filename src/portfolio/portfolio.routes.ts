import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    portfolio: NoParams
  }
}

route('portfolio', () => import('./portfolio.page.vue'))
