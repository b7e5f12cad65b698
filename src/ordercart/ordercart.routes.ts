import { handover } from '@/core/browser/handover'
import type { Outcome } from '@/services'
import { route, type NoParams } from '@/ui/stack'
import type { CartOrder } from './cart/cart-order'

/** The editor names its purpose. Without one, the open cart is a new one and has no editor yet. */
export type ChooserParams = { purpose?: 'remove' | 'clone' }

export type CartOutcome = Pick<Outcome, 'state' | 'entries'>

declare module '@/ui/stack/routes' {
  interface Screens {
    'order-cart': NoParams
    /** Shows `g.User.ordercartItem`. Open it through `public/open-cart.ts` or `public/open-recommended-cart.ts`. */
    'add-scrip-ordercart': NoParams
    'select-scrip-ordercart': ChooserParams
    'confirm-ordercart': NoParams
    'orderplaced-ordercart': NoParams
  }
}

route('order-cart', () => import('./list/order-cart.page.vue'))
route('add-scrip-ordercart', () => import('./editor/add-scrip-ordercart.page.vue'))
route('select-scrip-ordercart', () => import('./chooser/select-scrip-ordercart.page.vue'))
route('confirm-ordercart', () => import('./placement/confirm-ordercart.page.vue'))
route('orderplaced-ordercart', () => import('./placement/orderplaced-ordercart.page.vue'), 'needsRecord')

/** The editor's orders to place, and their margin if it is known. Without a record the whole open cart is placed. */
export const cartConfirmation = handover<
  'confirm-ordercart',
  { orders: CartOrder[]; approxAmount?: number; availableAmount?: number }
>('confirm-ordercart')

export const cartResult = handover<'orderplaced-ordercart', CartOutcome>('orderplaced-ordercart')
