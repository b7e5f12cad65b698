import type { clsOrderEntryFormDetl } from '@/core/records'
import type { Lifespan } from '@/core/screen/lifespan'
import type { MarketPrices, OrderDraft } from '@/exchange/orders/draft'
import type { TicketDraft } from '../ticket/chosen'
import type { TicketMode } from '../ticket/mode'

/** What sending needs of the ticket. */
export interface SendingHost {
  readonly draft: TicketDraft
  readonly prices: MarketPrices
  readonly mode: TicketMode
  readonly objOEDetail: clsOrderEntryFormDetl
  readonly lifespan: Lifespan
  /** False while the form is that of an equity SIP or a multileg order, which are sent in their own ways. */
  readonly isSingleOrder: boolean
  /** `approve` returns whether stop-loss and target fit the order, and asks the user for them otherwise. */
  readonly exits: { approve(): boolean }
  /** Sets the order quantity and derives the box from it. */
  setQuantity(orderQuantity: number): void
  /** Takes over prices and exits that have changed in the book. */
  takeTerms(order: OrderDraft): void
  /** Leaves the ticket. */
  closePopUp(): void
}

/** A reply or an answer that arrives after the ticket was left must not open anything. */
export const isOnShow = ({ lifespan }: SendingHost) => lifespan.phase !== 'left' && lifespan.phase !== 'gone'
