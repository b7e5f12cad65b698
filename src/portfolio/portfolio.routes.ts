import { route } from '@/ui/stack'

export interface PortfolioParams {
  /** Opens on the mutual funds, if the user may trade them. */
  instrument?: 'MF'
}

declare module '@/ui/stack/routes' {
  interface Screens {
    portfolio: PortfolioParams
  }
}

route('portfolio', () => import('./portfolio.page.vue'))
