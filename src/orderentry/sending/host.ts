import type { clsOrderEntryFormDetl } from '@/core/records'
import type { Lifespan } from '@/core/screen/lifespan'
import type { MarketPrices, OrderDraft } from '@/exchange/orders/draft'
import type { TicketMode } from '../ticket/mode'

/** What sending needs of the ticket. */
export interface SendingHost {
  readonly draft: OrderDraft
  readonly prices: MarketPrices
  readonly mode: TicketMode
  readonly objOEDetail: clsOrderEntryFormDetl
  readonly lifespan: Lifespan
  /** False while the form is that of an equity SIP or a multileg order, which are sent in their own ways. */
  readonly isSingleOrder: boolean
  /** `approve` returns whether stop-loss and target fit the order, and asks the user for them otherwise. */
  readonly exits: { approve(): boolean }
  /** `GTDNoOfDays` counts from today to the last day of a good-till-date order, `recount` counts them anew. */
  readonly validity: { readonly GTDNoOfDays: number; recount(): void }
  /** Sets the order quantity and derives the box from it. */
  setQuantity(orderQuantity: number): void
  /** Asks the exchange's rules again, after the order type has changed. */
  applyRules(): void
  /** Leaves the ticket. */
  closePopUp(): void
}

/** A reply or an answer that arrives after the ticket was left must not open anything. */
export const isOnShow = ({ lifespan }: SendingHost) => lifespan.phase !== 'left' && lifespan.phase !== 'gone'
