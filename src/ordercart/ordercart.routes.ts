import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    'order-cart': NoParams
    'add-scrip-ordercart': NoParams
    'select-scrip-ordercart': NoParams
  }
}

route('order-cart', later('Order baskets'))
route('add-scrip-ordercart', later('Order cart'))
route('select-scrip-ordercart', later('Order cart'))
