import {
  adjustedQuantity,
  changeNotice,
  readOrder,
  sameOrder,
  termsNotice,
  type BookedOrder,
} from '@/account/facts/same-order'
import { Model } from '@/core/screen'
import type { OrderDraft, PendingOrder } from '@/exchange/orders/draft'
import {
  bookedTermsOf,
  describeChanges,
  followBook,
  latestTerms,
  termsOf,
  type OrderTerms,
} from '@/exchange/orders/terms'
import type { GTDOrderRow } from '@/services'
import type { SendingHost } from './host'

/** The order that is being modified. It can trade, or be changed elsewhere, while its ticket is open. */
export class FollowedOrder extends Model {
  /** As the client has last been told them. */
  private bookedTerms: OrderTerms = {}

  constructor(private readonly host: SendingHost) {
    super()
  }

  start() {
    this.bookedTerms = termsOf(this.host.draft)
  }

  /** The order still has the open quantity and the terms that the ticket knows. */
  factOf(order: OrderDraft, { orderId, quantity }: PendingOrder) {
    return sameOrder(quantity, () => readOrder(orderId, this.host.objOEDetail.validity), {
      quantity: (open) => changeNotice(order, quantity, open),
      terms: (row) => {
        const changes = describeChanges(this.bookedTerms, bookedTermsOf(order.scrip, row))
        // A stop that has trailed must not be put back: it moves on until the order is sent.
        if (!changes) this.followTerms(row, order)
        return termsNotice(changes)
      },
    })
  }

  /** Brings what has changed into the ticket. Returns false when nothing of the order is open any more. */
  takeOver(wanted: number, original: PendingOrder, { open, traded, row }: BookedOrder<GTDOrderRow>) {
    const { host } = this
    if (open !== original.quantity) {
      if (!open) return false
      host.draft.original = { ...original, quantity: open, tradedQuantity: traded }
      host.setQuantity(adjustedQuantity(wanted, original.quantity, open))
    } else if (row) {
      this.followTerms(row)
      host.draft.original = { ...original, price: Number(this.bookedTerms.price) || 0 }
    }
    return true
  }

  private followTerms(row: GTDOrderRow, ...others: OrderDraft[]) {
    const { draft } = this.host
    const now = latestTerms(this.bookedTerms, bookedTermsOf(draft.scrip, row))
    const followed: OrderDraft = { ...draft }
    for (const one of [followed, ...others]) followBook(one, this.bookedTerms, now)
    this.host.takeTerms(followed)
    this.bookedTerms = now
  }
}
