import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    'introp-orderentry': NoParams
  }
}

route('introp-orderentry', later('Square off'))
