import { toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { g } from '@/core/state'
import { quantityStep } from '@/exchange/orders/quantity'
import { emptyCartText } from './cart'
import { isWhole, quantityOf, type CartOrder } from './cart-order'

const incompleteText = 'This order is incomplete. Please remove it from the cart, and add it again.'

function objectionTo(orders: readonly CartOrder[]) {
  const scrips = orders.map(({ scripDetail }) => scripDetail)
  const odd = scrips.find((scrip) => !isWhole(scrip))
  if (odd) return `${odd.symbol || 'One order'} : ${incompleteText}`
  const broken = scrips.findLast((scrip) => quantityOf(scrip) % quantityStep(scrip))
  const lotText = g.dMsgMaster.getItem('KXQT46') || 'Quantity should be a multiple of '
  if (broken) return `${broken.symbol} : ${lotText}${broken.MarketLot}`
  return scrips.every(quantityOf) ? '' : 'The entered quantity should not be zero.'
}

/** Returns whether the cart has orders, all of them complete and of whole lots. If not, a toast says why it cannot be placed. */
export function checkQuantities(orders: readonly CartOrder[]) {
  const objection = objectionTo(orders)
  if (!passes(objection)) return false
  if (!orders.length) toastservice.showAtBottom(emptyCartText)
  return orders.length > 0
}
