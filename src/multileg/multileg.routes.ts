import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    'spread-orderentry': NoParams
  }
}

route('spread-orderentry', later('Spread order'))
