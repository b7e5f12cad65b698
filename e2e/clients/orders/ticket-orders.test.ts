import { beforeAll, expect, test, vi } from 'vitest'
import { clsConstants as c, type PriceTab, type Product } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { downToTick } from '@/exchange/orders/prices'
import type { QuantityUnit } from '@/exchange/orders/quantity'
import { closeTickets } from '@/orderentry/ticket/testing/open-ticket'
import type { PopupOrderEntry } from '@/orderentry/ticket/ticket.page'
import { indianToday } from '@/platform/indian-time'
import { isCountedInLots, isShare } from '../../../sandbox/exchange/contract-value'
import type { Instrument } from '../../../sandbox/market/instrument'
import { prices } from '../../../sandbox/market/prices'
import { cause, configure, logIn } from '../app'
import { part } from '../order-drafts'
import { isTraded, samples, scripOf } from '../sample-scrips'
import { account, ticketFor } from './ticket-on-broker'

// Every order that the ticket offers goes to the practice broker, whose book must hold what the confirmation showed.

vi.mock('@/core/dialogs/question', () => ({ askToGoOn: async () => true }))
const toast = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

beforeAll(async () => {
  await cause('setting', { key: 'APP_MTF_PREPLEDGE', value: 'OFF' })
  await cause('client', { userId: 'ZOLT02', cash: 1e11 })
  await configure()
  await logIn('ZOLT02')
})

interface Choice {
  product: Product
  tab: PriceTab
  validity: string
}

const enabled = <T>(options: { value: T; disabled?: boolean }[]) =>
  options.filter(({ disabled }) => !disabled).map(({ value }) => value)

function choose(page: PopupOrderEntry, { product, tab, validity }: Partial<Choice>) {
  if (product) page.products.prodTypeSegmentChanges(product)
  if (tab) page.pricing.deliveryPriceTypeSegmentChanges(tab)
  if (validity) page.validity.setValidity(validity)
  return page
}

function choicesOf(row: Instrument): Choice[] {
  const page = ticketFor(row)
  const products = page.products.arrProductTypes.filter((one) => !['SIP', 'MULTILEGORDER'].includes(one))
  return products.flatMap((product) =>
    enabled(choose(page, { product }).pricing.tabs).flatMap((tab) => {
      const { flags, validity, draft } = choose(page, { tab })
      const validities = flags.hasValidity ? validity.arrValidity : [draft.validity]
      return validities.map((validity) => ({ product, tab, validity }))
    }),
  )
}

/** Prices one per cent away, so that only market orders trade. */
function fillPrices({ draft, pricing, validity }: PopupOrderEntry, row: Instrument) {
  const away = (percent: number) => String(part(row, 1 + ((draft.side === 'BUY' ? 1 : -1) * percent) / 100))
  // Both fields are always filled: what the tab does not show must not go out.
  pricing.setPrice(away(draft.priceTab === c.C_S_ORDER_SLLIMIT_TEXT ? 1.5 : -1))
  pricing.setTrigger(away(1))
  validity.onCurrentDateChanged(indianToday(5))
}

/** Enters the exits as the sheet does, in the middle of the ranges that it shows. */
async function fillExits({ draft, exits }: PopupOrderEntry, row: Instrument) {
  if (!['COVER', 'BRACKET'].includes(draft.product)) return
  // There is no feed in this test.
  vi.spyOn(exits.limits, 'priceOfUnderlying').mockResolvedValue(Number(row.nStrikePrice1))
  await exits.clickAddstoploss()
  for (const field of ['stopTrigger', 'stopPrice', 'target'] as const) {
    const { low = 0, high = 0 } = exits.ranges?.[field] ?? {}
    exits.setEntry(field, String(downToTick(draft.scrip, (low + high) / 2)))
  }
  exits.save()
}

/** Asks for two lots in the given unit. */
async function fillSize(page: PopupOrderEntry, row: Instrument, unit: QuantityUnit) {
  page.size.selectFavoriteType(unit)
  if (unit !== 'Amount') return page.size.qtyChange(String(unit === 'Lot' ? 2 : 2 * row.nRegularLot))
  page.size.selAmount = String(Math.ceil(2.5 * (await page.fundsRequiredPerLot())!))
  await page.size.amountOnLostFocus()
}

/** Opens the confirmation, sends the order and returns what the confirmation showed. */
async function sendOne(row: Instrument, choice: Choice, turn: number) {
  const page = ticketFor(row)
  const units = page.flags.hasQty ? page.size.ordersTypeArr : [page.size.orderPriceCaption]
  const unit = units[Math.floor(turn / 2) % units.length]!
  // The client holds nothing to sell for delivery, and a short position would make an amount's margin 0.
  const maySell = !isShare(row) || ['MARGIN', 'COVER', 'BRACKET'].includes(choice.product)
  const sells = turn % 2 && maySell && unit !== 'Amount' && choice.tab !== c.C_S_ORDER_MARKET_TEXT
  if (sells) page.segmentChanged('SELL')
  fillPrices(choose(page, choice), row)
  await fillExits(page, row)
  await fillSize(page, row, unit)

  const name = `${row.ExchangeSegment} ${row.sSecurityDesc} ${Object.values(choice).join(' ')} ${unit}`
  const { sending } = page
  await sending.validateConfirmation()
  expect(sending.stage, `${name}: ${String(toast.mock.lastCall)}`).toBe('confirming')
  const shown = Object.fromEntries(sending.lines.map(({ text, value }) => [text, value]))
  const { side, scrip } = sending.order!
  expect(side, name).toBe(sells && page.flags.hasBuySell ? 'SELL' : 'BUY')
  await sending.placeOrder()
  expect(sending.outcome?.state, `${name}: ${sending.errorMessage}`).toBe('accepted')
  return { name, row, choice, shown, side, symbol: scrip.symbol, id: sending.outcome!.entries[0]!.orderId }
}

const types = { marketPrice: 'RL-MKT', limitPrice: 'RL', triggerPrice: 'SL-MKT', slLimitPrice: 'SL' }

test('the broker books every order that the ticket offers as its confirmation showed it', async () => {
  const sent: Awaited<ReturnType<typeof sendOne>>[] = []
  for (const row of samples().filter((one) => !one.nSpread && isTraded(one))) {
    await cause('price', { exchange: row.ExchangeSegment, token: row.nToken, price: prices.last(row) })
    for (const choice of choicesOf(row)) {
      sent.push(await sendOne(row, choice, sent.length))
      closeTickets()
    }
  }
  expect(sent.length).toBeGreaterThan(400)

  const { orders, standing } = await account()
  for (const { name, row, choice, shown, side, symbol, id } of sent) {
    const booked = [...orders, ...standing].find(({ order_id }) => order_id === id)!
    const units = booked.total_quantity * (isCountedInLots(row) ? row.nRegularLot : 1)
    const lots = units / row.nRegularLot
    expect(shown.Exchange, name).toBe(scripOf(row).displayExchange)
    expect(lots, name).toBe(2)
    expect(
      [
        booked.exchange,
        String(booked.scrip_token),
        booked.symbol,
        booked.transaction_type,
        booked.order_type,
      ],
      name,
    ).toEqual([row.ExchangeSegment, String(row.nToken), symbol, side, types[choice.tab]])
    const asLots =
      shown.Quantity === `${lots} Lot` && units === lots ? shown.Quantity : `${lots} Lot (${units})`
    expect(shown.Quantity, name).toBe(isShare(row) ? `${units} share(s)` : asLots)
    expect(Number(booked.order_price), name).toBe(shown.Price === 'Market Price' ? 0 : Number(shown.Price))
    expect(Number(booked.trigger_price), name).toBe(Number(shown['Trigger Price'] ?? 0))
    expect(booked.validity, name).toBe(shown.Validity ?? 'DAY')
    const { stoploss_trigger_price, stoploss_price, profit_price } =
      (booked as (typeof orders)[number]).bracket_details ?? {}
    expect(
      [stoploss_trigger_price, stoploss_price, profit_price].map((price) => Number(price) || 0),
      name,
    ).toEqual(['Stop Loss Trigger', 'Stop Loss Limit', 'Book Profit'].map((line) => Number(shown[line]) || 0))
    // An offer for sale is booked as delivery.
    if (row.ExchangeSegment !== 'NSE_OTS')
      expect(booked.product_type, name).toBe(shown.Product!.toUpperCase())
  }
}, 120_000)
