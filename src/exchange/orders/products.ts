import type { Product } from '@/core/constants'

type Trait =
  /** Legs close its position: it is a cover or bracket order. */
  | 'exits'
  /** Bought and sold on the same day. */
  | 'intraday'
  /** Kept until it is sold, or until the contract ends: its orders may be good till date. */
  | 'carried'
  /** A sale takes the shares out of the holdings. */
  | 'fromHoldings'
  | 'sharesOnly'
  /** A contract's order above the freeze quantity may go out in slices. */
  | 'sliced'
  /** Its tab replaces the ticket's form for a single order. */
  | 'ownForm'

/**
 * All products, and what is decided by them. For a new one the compiler also asks in `market/orders/`. It can't ask in
 * these lists, so go through them by hand:
 * - `depository/public/depository-check.ts`: which sales the depository must authorise. Others go out without it; the
 *   product's code in the request is in `depository/screen/authorisation.ts`.
 * - `ordercart/cart/cart-order.ts`: which sales in a cart come from the holdings and need no margin.
 * - `account/position.ts`: which positions can't be squared off, because the depository has to release them first.
 * - `exchange/offered-products.ts`: which products contracts don't have. `exchange/order-codes.ts`: those that have a
 *   code of their own after market.
 * - `market/orders/order-messages.ts`: the conversions of a position. `getAllProductType` is in `products.ts` there.
 * - `core/widgets/display-transforms.ts`: which names are shown as "Intraday" for "INTRADAY".
 * - In `sandbox/`, the practice broker: `requests.ts` and `margin.routes.ts` in `gateway/transactional/`,
 *   `gateway/authentication/login-reply.ts`, `exchange/funds.ts`, `exchange/exchange.ts`,
 *   `exchange/authorisations.ts` and `accounts/entitlements.ts`.
 */
const products: Record<Product, readonly Trait[]> = {
  DELIVERY: ['carried', 'fromHoldings'],
  CARRYFORWARD: ['carried', 'sliced'],
  MARGIN: ['intraday'],
  INTRADAY: ['intraday', 'sliced'],
  MTF: ['fromHoldings', 'sharesOnly'],
  BTST: ['fromHoldings', 'sharesOnly'],
  PTST: [],
  COVER: ['exits'],
  BRACKET: ['exits'],
  SIP: ['ownForm'],
  MULTILEGORDER: ['ownForm'],
  OFS: [],
  AMO_MARGIN: [],
  AMO_INTRADAY: [],
  AMO_DELIVERY: [],
  AMO_CARRYFORWARD: [],
}

/** False for "" and for products that only the broker knows. */
export const productIs = (product: string, trait: Trait) =>
  products[product as Product]?.includes(trait) ?? false

export const hasExits = (product: string) => productIs(product, 'exits')
export const productWith = { cover: 'COVER', bracket: 'BRACKET' } as const
