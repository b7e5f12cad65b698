// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { clsConstants as c, type PriceTab } from '@/core/constants'
import type { clsOrderEntryFormDetl } from '@/core/records'
import { checkOrder } from '@/exchange/orders/checks'
import type { Exits } from '@/exchange/orders/draft'
import { noEntries } from '../exits/ticket-exits'
import { closeTickets, logIn, openTicket, quote, scrips } from './testing/open-ticket'
import type { PopupOrderEntry } from './ticket.page'

vi.mock('@/core/dialogs')
vi.spyOn(console, 'error').mockImplementation(() => {})

const { nse, bse, future } = scrips
const [limit, market] = [c.C_S_ORDER_LIMIT_TEXT, c.C_S_ORDER_MARKET_TEXT] as const
const [stopLimit, stopMarket] = [c.C_S_ORDER_SLLIMIT_TEXT, c.C_S_ORDER_SLMARKET_TEXT] as const

/** What the client can choose in the form, and how it is chosen. */
const controls: Record<
  string,
  (page: PopupOrderEntry) => [now: string, all: string[], choose: (one: never) => void]
> = {
  product: ({ draft, products }) => [
    draft.product,
    products.arrProductTypes,
    products.prodTypeSegmentChanges as never,
  ],
  'price tab': ({ draft, pricing }) => [
    draft.priceTab,
    [limit, market, stopLimit, stopMarket],
    pricing.deliveryPriceTypeSegmentChanges as never,
  ],
  validity: ({ draft, validity }) => [draft.validity, validity.arrValidity, validity.setValidity as never],
  unit: ({ size }) => [size.orderPriceCaption, size.ordersTypeArr, size.selectFavoriteType as never],
  exchange: (page) => [
    page.draft.scrip.ExchangeName,
    page.draft.scrip.scripDet.MktSegId === nse.scripDet.MktSegId ? ['BSE'] : [],
    ((name: string) => page.setScrip(name === 'NSE' ? nse : bse)) as never,
  ],
  side: (page) => [page.draft.side, ['BUY', 'SELL'], page.segmentChanged as never],
}

const typed =
  (tab: PriceTab, price: string, trigger: string, exits?: Exits) =>
  ({ exits: { complete }, pricing }: PopupOrderEntry) => {
    pricing.deliveryPriceTypeSegmentChanges(tab)
    pricing.setPrice(price)
    pricing.setTrigger(trigger)
    if (exits) complete(exits)
  }
const pending = { pageSource: c.C_V_ORDERBOOK_PAGENO, orderQty: 20, orderPrice: 95, productType: 'DELIVERY' }

/** What the client chooses anew after some choices. A pending order keeps it. */
const startsOver: Record<string, string[]> = {
  product: ['validity'],
  'price tab': ['validity', 'disclosed'],
  validity: ['disclosed'],
  exchange: ['validity'],
}

function termsOf({ draft, mode }: PopupOrderEntry, control: string) {
  const startOver = mode.modifyFlag ? [] : (startsOver[control] ?? [])
  const terms = Object.entries(draft).filter(([name]) => name !== 'scrip' && !startOver.includes(name))
  return JSON.stringify(terms)
}

test.each<[string, typeof nse, Partial<clsOrderEntryFormDetl>, (page: PopupOrderEntry) => void]>([
  ['a limit order', nse, { productType: 'MARGIN', orderQty: 20 }, typed(limit, '95.00', '')],
  ['a stop-loss order', nse, { productType: 'MARGIN', orderQty: 20 }, typed(stopLimit, '95.00', '94.00')],
  [
    'a cover order',
    nse,
    { productType: 'COVER', orderQty: 20 },
    typed(limit, '95.00', '', { ...noEntries, kind: 'cover', stopTrigger: '90.00' }),
  ],
  [
    'an immediate order',
    nse,
    { productType: 'MARGIN', orderQty: 20, validity: 'IOC' },
    typed(limit, '95.00', ''),
  ],
  [
    'a cart line',
    nse,
    { ...pending, pageSource: c.C_V_ORDERCART_PAGENO, validity: 'GTD', day: 5, discQty: 5 },
    () => {},
  ],
  ['a future', future, { orderQty: 150 }, typed(limit, '95.00', '')],
  ['a share on BSE', bse, { productType: 'DELIVERY', orderQty: 20 }, typed(limit, '95.00', '')],
  ['a pending order', nse, { ...pending, validity: 'DAY', discQty: 5 }, () => {}],
  ['a pending order till a day', nse, { ...pending, validity: 'GTD', day: 5, discQty: 5 }, () => {}],
  [
    'a pending stop-loss order',
    nse,
    { ...pending, orderType: 'SL', orderTrigPrice: 94, validity: 'DAY' },
    () => {},
  ],
])(
  'after a look at another choice and back, %s is as before, or cannot be sent',
  async (_, scrip, fields, fill) => {
    const changed: string[] = []
    const first = openTicket(scrip, fields)
    for (const [name, control] of Object.entries(controls))
      for (const other of control(first)[1]) {
        const page = openTicket(scrip, fields)
        quote(page, '100.00', '100.00')
        await nextTick()
        fill(page)
        const [now, , choose] = control(page)
        const before = termsOf(page, name)
        choose(other as never)
        await nextTick()
        choose(now as never)
        await nextTick()
        const canGoOut = page.canSubmit && !checkOrder(page.draft)
        if (canGoOut && termsOf(page, name) !== before)
          changed.push(`${name} ${other}: ${before} -> ${termsOf(page, name)}`)
      }
    expect(changed).toEqual([])
  },
)

beforeEach(() => void logIn())
afterEach(closeTickets)
