import { describe, expect, test, vi } from 'vitest'
import { clsConstants as c, type PriceTab } from '@/core/constants'
import * as prices from '@/exchange/orders/prices'
import { writeFavouriteUnit } from '@/orderentry/public/favourite-unit'
import { confirmPriceBand } from '@/orderentry/public/price-band-question'
import { type NetPositionRow } from '@/services'
import { scripOf } from '../rows/scrip-of'
import { row } from '../testing/positions'
import {
  bulk,
  dollar,
  future,
  gold,
  open,
  pass,
  refused,
  reply,
  send,
  toast,
  toastWithButton,
} from '../testing/square-off'
import { IntropOrderentryPage } from './introp-orderentry.page'

vi.mock('@/core/dialogs')
vi.mock('@/orderentry/public/price-band-question')
vi.mock('../rows/scrip-of')
vi.mock('@/ui/overlays/dialogs')
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), back: vi.fn() }))
describe('the ticket', () => {
  const {
    C_S_ORDER_MARKET_TEXT: market,
    C_S_ORDER_LIMIT_TEXT: limit,
    C_S_ORDER_SLLIMIT_TEXT: stopLimit,
    C_S_ORDER_SLMARKET_TEXT: stopMarket,
  } = c

  async function editing(held: NetPositionRow) {
    const page = open(IntropOrderentryPage, [held])
    const order = page.netPositionData[0]!
    await page.accordiontoggle(order)
    return { page, order, edit: page.edit! }
  }

  function price({ edit }: IntropOrderentryPage, tab: PriceTab, selPrice = '', selTriggerPrice = '') {
    edit!.segmentChanged(tab)
    Object.assign(edit!, { selPrice, selTriggerPrice })
  }

  test("starts with every leg ticked and its segment's first validity, and has no timer", async () => {
    const page = open(IntropOrderentryPage, [row('nse', 50), row('bse', 30, 100, { exchange: 'BSE_EQ' })])
    expect(await send(page)).toMatchObject([
      { quantity: 50, validity: 'DAY' },
      { quantity: 30, validity: 'EOSESS' },
    ])
    await pass(10_000)
    expect(page.stage).toBe('result')
  })

  test('slices the edited quantity, and sends nothing while a panel is open', async () => {
    const { page, edit } = await editing(future(4500))
    edit.qtyChange('07')
    expect(await send(page)).toEqual([])
    await page.modifyOrderData()
    expect(await send(page)).toMatchObject([{ quantity: 525 }])
  })

  test('a change of unit keeps the edited quantity', async () => {
    const { page, order, edit } = await editing(dollar(5))
    edit.qtyChange('2')
    edit.selectFavoriteType('Quantity')
    expect(edit.selLot).toBe('2000')
    await page.modifyOrderData()
    expect(order.modifiedNetQuantity).toBe(2)
  })

  test.each([
    ['Quantity', '150'],
    ['Amount', '2'],
  ] as const)('with the favourite unit %s the box reads %s', async (unit, box) => {
    await writeFavouriteUnit('NSE', 'FUTIDX', unit, true)
    expect((await editing(future(150))).edit.selLot).toBe(box)
  })

  test.each([
    [future(150), '225', '150', 'Quantity/Lot should not be greater than original Quantity/Lot'],
    [future(150), '80', '150', 'Quantity should be multiple of lot size 75'],
    [future(150), '10', '75', 'Minimum Quantity/Lot required 75'],
    [future(150), '', '75', 'Minimum Quantity/Lot required 75'],
    [dollar(5), '1500', '5000', 'Quantity should be multiple of lot size 1000'],
    [dollar(5), '5500', '5000', 'Quantity/Lot should not be greater than original Quantity/Lot'],
  ])('leaving the box writes the correction into it, case %#', async (held, typed, box, message) => {
    const { edit } = await editing(held)
    edit.selectFavoriteType('Quantity')
    edit.qtyChange(typed)
    edit.qtyOnLostFocus()
    expect([edit.selLot, toast.mock.lastCall?.[0]]).toEqual([box, message])
  })

  test.each([
    [future(150), '0', market, '', '', 'Minimum Quantity/Lot required'],
    [future(150), '225', market, '', '', 'should not be greater'],
    [future(150), '225', stopMarket, '', '', 'should not be greater'],
    [dollar(5), '1500', market, '', '', 'multiple of lot size'],
    [future(150), '75', limit, '0.00', '', 'Price is Required'],
    [gold(2), '100', limit, '0', '', 'Price is Required'],
    [gold(2), '100', stopLimit, '0', '105', 'SL Limit Price must be provided'],
    [future(150), '75', stopMarket, '', '', 'Trigger Price must be provided'],
    [future(150), '75', limit, '101.04', '', 'Price should be a multiple of 0.05'],
    [future(150), '75', stopMarket, '', '101.04', 'Trigger price should be a multiple of 0.05'],
    [future(-150), '75', stopLimit, '100', '105', 'cannot be above'],
    [future(150), '75', stopLimit, '105', '100', 'cannot be below'],
  ])(
    'a rejected edit leaves the order as it was, case %#',
    async (held, box, tab, typed, trigger, message) => {
      const { page, order, edit } = await editing(held)
      const before = { ...order }
      edit.selectFavoriteType('Quantity')
      edit.qtyChange(box)
      price(page, tab as PriceTab, typed, trigger)
      await page.modifyOrderData()
      expect([...toast.mock.calls, ...toastWithButton.mock.calls]).toEqual([
        [expect.stringContaining(message)],
      ])
      expect([order, page.edit]).toEqual([before, edit])
    },
  )

  test('after a refusal the order can be edited, and a market order keeps no trigger', async () => {
    const { page, order, edit } = await editing(row('nse', 10))
    expect(edit.arrValidity).toEqual(['DAY', 'IOC'])
    price(page, stopMarket, '', '95')
    await page.modifyOrderData()
    bulk.mockResolvedValueOnce(reply(refused))
    expect(await send(page)).toMatchObject([{ order_type: 'SL-MKT', price: '', trigger_price: 95 }])
    page.closeSquareOffOrderPopup()

    await page.accordiontoggle(order)
    expect(page.edit!.selTriggerPrice).toBe('95.00')
    page.edit!.segmentChanged(market)
    await page.modifyOrderData()
    expect(await send(page)).toMatchObject([{ order_type: 'RL-MKT', trigger_price: 0 }])
  })

  test.each([
    [true, '120.00'],
    [false, ''],
  ])('a price outside the band is applied only when confirmed: %s', async (answer, applied) => {
    vi.spyOn(prices, 'checkPriceBand').mockReturnValueOnce({
      valid: false,
      isRestrictive: false,
      errorMsg: '',
    })
    vi.mocked(confirmPriceBand).mockResolvedValue(answer)
    const { page, order } = await editing(row('nse', 10))
    price(page, limit, '120')
    await Promise.all([page.modifyOrderData(), page.modifyOrderData(), pass(1000)])
    expect(confirmPriceBand).toHaveBeenCalledOnce()
    expect([order.price, !page.edit]).toEqual([applied, answer])
  })

  test('confirming the band does not apply a quantity that the user did not type', async () => {
    vi.spyOn(prices, 'checkPriceBand').mockReturnValueOnce({
      valid: false,
      isRestrictive: false,
      errorMsg: '',
    })
    const { page, order, edit } = await editing(row('nse', 10))
    vi.mocked(confirmPriceBand).mockImplementation(async () => {
      edit.qtyOnLostFocus()
      return true
    })
    edit.qtyChange('11')
    price(page, limit, '120')
    await Promise.all([page.modifyOrderData(), pass(1000)])
    expect(confirmPriceBand).toHaveBeenCalledOnce()
    expect([order.price, edit.selLot]).toEqual(['', '11'])
  })

  test('without its scrip an order cannot be edited, and the next tap looks it up again', async () => {
    vi.mocked(scripOf).mockResolvedValueOnce(undefined)
    const { page, order, edit } = await editing(gold(1))
    expect(edit).toBeUndefined()
    await page.accordiontoggle(order)
    expect(page.edit?.selLot).toBe('1')
  })
})
