import '../orders/cart-screens'
import { expect, vi } from 'vitest'
import { Kind, type ListedKind } from '@/account/order-rows'
import { isWhole } from '@/account/position'
import { clsConstants as c } from '@/core/constants'
import { make, Screen } from '@/core/screen'
import { legOfRow } from '@/exchange/orders/spread-leg'
import type { QuoteHolder } from '@/feed'
import { MultilegConfirmationPage } from '@/multileg/confirmation/multileg-confirmation.page'
import type { ConfirmInput } from '@/multileg/public/open-confirmation'
import { OrderActions } from '@/orderactions/actions/order-actions'
import { SelectedOrder } from '@/orderactions/public/selected-order'
import { readPage } from '@/orderbook/list/read-page'
import type { SipEntry } from '@/orderentry/sip/sip-entry'
import { openTicket } from '@/orderentry/ticket/testing/open-ticket'
import type { PopupOrderEntry } from '@/orderentry/ticket/ticket.page'
import { NetPositions } from '@/positions/public/net-positions'
import { TransactionService as t } from '@/services'
import { share } from '../../../sandbox/accounts/practice-clients'
import { instruments } from '../../../sandbox/market/instruments'
import { prices } from '../../../sandbox/market/prices'
import { draft, reliance, spreadContract } from '../order-drafts'
import { toTicket } from '../orders/cart-screens'
import { ticketFor } from '../orders/ticket-on-broker'
import { ledger, since, type MoneyForm } from './operation'

// Opens the forms that place or change orders, up to the tap that sends.

const refusedIf = (reason: unknown) => (reason ? 'refused' : undefined)

/** The ticket's confirmation for this order. */
export const confirmed = (...order: Parameters<typeof ticketFor>) => confirmationOf(ticketFor(...order))

async function confirmationOf(page: PopupOrderEntry) {
  const { sending } = page
  await sending.validateConfirmation()
  return {
    screen: page,
    send: sending.placeOrder,
    shown: () => (sending.showOrderResult ? sending.outcome?.state : refusedIf(sending.errorMessage)),
    isLocked: () => sending.stage === 'sending',
  }
}

/** The question of a button on an order's sheet. */
export async function asked(
  action: 'cancel' | 'exit' | 'modify' | 'pause',
  orderId: string,
  kind: ListedKind = Kind.normal,
) {
  const { rows: orders } = await readPage({ kind, mode: 'all' }, 1)
  const quotes = { tick: () => ({ hasQuote: false }), last: () => undefined } as unknown as QuoteHolder
  const selection = new SelectedOrder({ orders }, quotes)
  const host = { selection, hasSIPTransactionAllowed: true, reload() {} }
  const screen = make(OrderActions, { props: { host } })
  selection.viewOrderDetails(orders.find(({ id }) => id === orderId)!)
  await screen.run(action)
  const { dialogs } = screen
  return {
    screen,
    send: dialogs.confirm,
    shown: () => (dialogs.showConfirmDialog ? dialogs.result?.outcome.state : undefined),
    isLocked: () => !dialogs.canDismiss(),
  }
}

/** Another price for a pending order, from its sheet to the ticket's confirmation. */
export async function repriced(orderId: string, price: number, kind?: ListedKind) {
  toTicket.mockClear()
  await asked('modify', orderId, kind)
  await vi.waitFor(() => expect(toTicket).toHaveBeenCalled(), { interval: 5 })
  const [record] = toTicket.mock.lastCall!
  const page = openTicket(record.scripDetl!, record)
  page.prices.last = prices.last(reliance())
  page.pricing.setPrice(String(price))
  return confirmationOf(page)
}

export function reviewed(order: object): MoneyForm {
  const margin = { figures: undefined, isStale: false }
  const scrip = { margin, validity: 'DAY', ...order } as unknown as ConfirmInput
  const screen = make(MultilegConfirmationPage, { props: { scrip } })
  return {
    screen,
    send: screen.confirmOrder,
    shown: () => screen.outcome?.state ?? refusedIf(screen.errorMessage),
    isLocked: () => screen.stage === 'sending',
    done: since(() => ledger().multileg.length),
  }
}
export const futures = (totallegLot = 1) =>
  instruments
    .legs(spreadContract())
    .map((row, i) =>
      legOfRow(row, { legbuysell: i ? c.C_S_ORDER_SELL_TEXT : c.C_S_ORDER_BUY_TEXT, totallegLot }),
    )

export const planned = (entry: SipEntry) => ({
  send: entry.placeOrderEQ,
  shown: () => (entry.stage === 'result' ? entry.outcome?.state : refusedIf(entry.errorMessage)),
  isLocked: () => entry.stage === 'sending',
})

class Orders extends Screen {
  readonly positions = new NetPositions(this, { host: 'orders' })
}
/** Buys five shares within the day, and returns the list that has their position. */
export async function holding(symbol: string) {
  await t.placeOrder(draft({ product_type: 'INTRADAY' }, share(symbol)))
  const screen = make(Orders)
  await screen.positions.getNetPositionData()
  const rows = screen.positions.book.data!.ordinary.expiry
  const position = rows
    .filter(isWhole)
    .find((row) => row.symbol === symbol && row.product_type === 'INTRADAY')!
  return { screen, position }
}
