import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    orderentry: NoParams
  }
}

route('orderentry', later('Order'))
