import './sending-tickets'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { reportSent } from '@/account/changes'
import { clsConstants as c } from '@/core/constants'
import type { clsOrderEntryFormDetl } from '@/core/records'
import { g } from '@/core/state'
import { changeOf } from '@/exchange/orders/request'
import { openCart } from '@/ordercart/cart/cart'
import { updateOrdercart } from '@/ordercart/cart/cart-line'
import { TransactionService } from '@/services'
import { instruments } from '../../../sandbox/market/instruments'
import { cause } from '../app'
import { ledger } from '../forms/operation'
import { bracket, part, reliance, resting } from '../order-drafts'
import { scripOf } from '../sample-scrips'
import { ask, back, backTo, limit, newOrders, onBse, toast, userId } from './sending-tickets'
import { account, send, ticketFor } from './ticket-on-broker'

// Tickets that change what is there, a pending order or a line of a cart, against the practice broker.

describe('a modification', () => {
  const newPrice = () => part(reliance(), 0.96)
  const fill = (quantity: number) => cause('fill', { userId, quantity })

  /** Places an order for 10 and opens its ticket with a new price. */
  async function modifying(validity = 'DAY') {
    const terms = {
      productType: 'DELIVERY',
      validity,
      day: 5,
      orderQty: 10,
      ...limit(part(reliance(), 0.97)),
    }
    await send(ticketFor(reliance(), terms))
    const { orders, standing } = await account()
    const gwOrderNo = (validity === 'GTD' ? standing : orders).at(-1)!.order_id
    const record = { pageSource: c.C_V_ORDERBOOK_PAGENO, gwOrderNo, apiExchange: 'NSE_EQ' }
    const page = ticketFor(reliance(), { ...record, ...terms })
    page.pricing.setPrice(newPrice().toFixed(2))
    return page
  }

  test.each([
    { validity: 'DAY', typed: '10', isConfirming: false, open: 6 },
    { validity: 'DAY', typed: '10', isConfirming: true, open: 6 },
    { validity: 'DAY', typed: '15', isConfirming: true, open: 11 },
    { validity: 'GTD', typed: '10', isConfirming: false, open: 6 },
  ])(
    'does not order again what was filled meanwhile: %o',
    async ({ validity, typed, isConfirming, open }) => {
      const page = await modifying(validity)
      page.size.qtyChange(typed)
      if (isConfirming) await page.sending.validateConfirmation()
      await fill(4)
      await send(page)
      expect(ask.mock.lastCall![1]).toContain('now 6 share(s), not 10 share(s)')
      expect([page.sending.stage, page.size.selLot]).toEqual(['form', String(open)])
      expect(page.size.openNote).toContain('Already traded: 4 share(s)')
      expect(await newOrders()).toMatchObject([{ total_quantity: 10 }])

      await send(page)
      expect(await newOrders()).toMatchObject([
        { pending_quantity: open, order_price: newPrice().toFixed(2) },
      ])
    },
  )

  test.each([
    ['follows', 0.97, 0.98],
    ['keeps its own limit over', 0.96, 0.96],
  ])('%s a limit that another phone has set, once the client knows of it', async (_, typed, sent) => {
    const priceOf = (of: number) => part(reliance(), of).toFixed(2)
    const page = await modifying()
    page.pricing.setPrice(priceOf(typed))
    page.size.qtyChange('8')
    await page.sending.validateConfirmation()
    const original = page.draft.original!
    const elsewhere = resting({ quantity: 10, price: part(reliance(), 0.98) })
    await TransactionService.modifyOrder(changeOf(elsewhere, original), 'NSE_EQ', original.orderId)

    await page.sending.placeOrder()
    expect(ask.mock.lastCall![1]).toContain(`its limit is now ${priceOf(0.98)}, not ${priceOf(0.97)}`)
    expect(await newOrders()).toMatchObject([{ pending_quantity: 10, order_price: priceOf(0.98) }])

    await send(page)
    expect(await newOrders()).toMatchObject([{ pending_quantity: 8, order_price: priceOf(sent) }])
  })

  /** Places a bracket order whose stop trails, and opens its ticket. */
  async function trailing(told: Partial<clsOrderEntryFormDetl>) {
    const [terms, trail] = [bracket(newPrice()), { stoploss_jump_price: 2, ltp_jump_price: 4 }]
    const { legs } = terms.stoploss_leg
    await TransactionService.placeBracketOrder({ ...terms, stoploss_leg: { legs, trail } })
    return ticketFor(reliance(), {
      pageSource: c.C_V_ORDERBOOK_PAGENO,
      gwOrderNo: (await newOrders())[0]!.order_id,
      apiExchange: 'NSE_EQ',
      productType: 'BRACKET',
      orderQty: 5,
      ...limit(newPrice()),
      SLTrigOrderPrice: Number(legs[0]!.trigger_price),
      SLOrderPrice: Number(legs[0]!.price),
      profitOrderPrice: part(reliance(), 1.05),
      ...told,
    })
  }

  test('leaves a trail alone that the gateway has not told', async () => {
    const page = await trailing({ SLJumpPrice: undefined })
    page.pricing.setPrice(part(reliance(), 0.965).toFixed(2))
    await send(page)
    expect(await newOrders()).toMatchObject([
      {
        order_price: part(reliance(), 0.965).toFixed(2),
        bracket_details: { stoploss_jump_price: '2.00', ltp_jump_price: '4.00' },
      },
    ])
  })

  test.each<[string, Partial<clsOrderEntryFormDetl>]>([
    ['tells', { SLJumpPrice: 2, LTPJumpPrice: 4 }],
    ['hides', { SLJumpPrice: undefined }],
  ])('neither asks about a trailed stop nor puts it back when the gateway %s its trail', async (_, told) => {
    const page = await trailing(told)
    const { family } = ledger().orders.at(-1)!
    family!.stopTrigger += 1
    page.size.qtyChange('8')
    await page.sending.validateConfirmation()
    family!.stopTrigger += 1
    await page.sending.placeOrder()
    expect(ask).not.toHaveBeenCalled()
    const stoploss_trigger_price = (part(reliance(), 0.94) + 2).toFixed(2)
    expect(await newOrders()).toMatchObject([
      { total_quantity: 8, bracket_details: { stoploss_trigger_price } },
    ])
  })

  const lapse = () =>
    vi
      .spyOn(TransactionService, 'getOrderBookfromOrderId')
      .mockResolvedValueOnce({ status: 'success', data: [] })
  test.each([
    ['has been filled', () => fill(10)],
    ['has ended with its day', lapse],
  ])('ends the ticket when the order %s', async (_, happens) => {
    const page = await modifying()
    await page.sending.validateConfirmation()
    await happens()
    await page.sending.placeOrder()
    expect(ask.mock.lastCall![1]).toContain('no longer open')
    expect(back).toHaveBeenCalledOnce()
  })

  test('is not sent while the order cannot be read', async () => {
    const page = await modifying()
    await page.sending.validateConfirmation()
    await cause('fault', { call: 'v1/orders', method: 'GET', status: 500 })
    await page.sending.placeOrder()
    expect(page.sending).toMatchObject({
      stage: 'confirming',
      errorMessage: expect.stringContaining('nothing was sent'),
    })
    expect((await newOrders())[0]!.order_price).not.toBe(newPrice().toFixed(2))
  })
})

describe('a cart line', () => {
  const lineOf = (row = reliance()) => ({ scripDetail: Object.assign(scripOf(row), { Quantity: 1 }) })
  const inCart = (at: number): Partial<clsOrderEntryFormDetl> => {
    const line = openCart().orders[at]!
    return {
      pageSource: c.C_V_ORDERCART_PAGENO,
      productType: 'DELIVERY',
      orderQty: 7,
      updateCart: (order, prices) => updateOrdercart(line, order, prices),
    }
  }
  const lines = () => g.User.ordercartItem.orders!.map((line) => line.scripDetail)

  test("is written back with all of its price's decimals, and nothing is sent", async () => {
    const dollar = instruments.bySymbol('USDINR').find((row) => row.sInstrumentName === 'FUTCUR')!
    g.User.ordercartItem = { orders: [lineOf(), lineOf(dollar)] }
    await send(ticketFor(dollar, { ...inCart(1), productType: 'INTRADAY', ...limit(83.1275) }))
    expect(lines()).toMatchObject([{ Quantity: 1 }, { Quantity: 7, Price: '83.1275', OrderType: 'RL' }])
    expect(backTo).toHaveBeenCalledWith('add-scrip-ordercart')
    expect(await newOrders()).toEqual([])
  })

  test('replaces only the opened one of two for the same scrip', async () => {
    g.User.ordercartItem = { orders: [lineOf(), lineOf()] }
    await send(ticketFor(reliance(), inCart(1)))
    expect(lines()).toMatchObject([{ Quantity: 1 }, { Quantity: 7 }])
  })

  test('does not take holdings that failed to load for none', async () => {
    g.User.ordercartItem = { orders: [lineOf()] }
    vi.spyOn(TransactionService, 'getHoldingsDataForWatchList').mockRejectedValue(new Error('offline'))
    onTestFinished(() => vi.mocked(TransactionService.getHoldingsDataForWatchList).mockRestore())
    reportSent()
    await send(ticketFor(reliance(), { ...inCart(0), buySell: c.C_V_ORDER_SELL }))
    expect(toast).toHaveBeenLastCalledWith('Your holdings could not be loaded, please try again.')
  })

  test('cannot sell more than is held, nor move to a listing that is in the cart', async () => {
    g.User.ordercartItem = { orders: [lineOf(), lineOf(onBse())] }
    await send(ticketFor(reliance(), { ...inCart(0), buySell: c.C_V_ORDER_SELL }))
    const moved = ticketFor(reliance(), inCart(0))
    moved.setScrip(scripOf(onBse()))
    await send(moved)
    expect(toast.mock.calls.flat()).toEqual([
      'Entered quantity is greater than holdings quantity for scrip(s): RELIANCE',
      expect.stringContaining('already exist in ordercart'),
    ])
    expect(lines()).toMatchObject([{ Quantity: 1 }, { Quantity: 1 }])
  })
})
