import { clsConstants as c } from '@/core/constants'
import type { clsOrderEntryFormDetl } from '@/core/records'
import { openTicket } from '@/orderentry/ticket/testing/open-ticket'
import type { PopupOrderEntry } from '@/orderentry/ticket/ticket.page'
import type { Account } from '../../../sandbox/control/trading.routes'
import type { Instrument } from '../../../sandbox/market/instrument'
import { prices } from '../../../sandbox/market/prices'
import { port } from '../app'
import { scripOf } from '../sample-scrips'

export const control = async <Data>(what: string) =>
  (await fetch(`http://127.0.0.1:${port}/control/${what}`)).json() as Promise<Data>

export const account = () => control<Account>('account?userId=ZOLT02')

/** The ticket's model for an instrument of the practice broker, on the market tab and with the last price. */
export function ticketFor(row: Instrument, fields: Partial<clsOrderEntryFormDetl> = {}) {
  const page = openTicket(scripOf(row), { orderType: c.C_S_ORDER_REGULARLOT_MARKET_TEXT, ...fields })
  page.prices.last = prices.last(row)
  return page
}

/** Taps the order button, then swipes. */
export async function send({ sending }: PopupOrderEntry) {
  await sending.validateConfirmation()
  await sending.placeOrder()
}
