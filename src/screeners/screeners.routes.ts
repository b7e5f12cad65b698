import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    'screener-main': NoParams
  }
}

route('screener-main', later('Screeners'))
