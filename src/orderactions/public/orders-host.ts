import type { NetPositions } from '@/positions/public/net-positions'
import type { SelectedOrder } from './selected-order'

/** What the orders screen offers to the sheets and actions that it hosts. */
export interface OrdersHost {
  readonly selection: SelectedOrder
  readonly positions: NetPositions
  /** False when the user may start no kind of SIP transaction. */
  readonly hasSIPTransactionAllowed: boolean
  /** Reads the kind and mode on show again, from the first page. The old rows stay meanwhile. Never rejects. */
  reload(): Promise<void>
}
