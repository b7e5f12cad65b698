import { describe, expect, test, vi } from 'vitest'
import { changesOf } from '@/account/changes'
import { legsOf } from '@/account/legs'
import { positions } from '@/account/read-positions'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { type NetPositionRow } from '@/services'
import { tell } from '@/ui/overlays'
import { back } from '@/ui/stack'
import { bookOf, onTwoExchanges, publishQuote, row } from '../testing/positions'
import {
  accepted,
  bulk,
  dollar,
  future,
  gatewayHas,
  gold,
  open,
  pass,
  reads,
  refused,
  reply,
  send,
  toast,
  toastWithButton,
} from '../testing/square-off'
import { IntropOrderentryPage } from './introp-orderentry.page'
import { SquareoffOrdersPage } from './squareoff-orders.page'

vi.mock('@/core/dialogs')
vi.mock('@/orderentry/public/price-band-question')
vi.mock('../rows/scrip-of')
vi.mock('@/ui/overlays/dialogs')
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), back: vi.fn() }))
describe('the bulk screen', () => {
  function allOf(...rows: NetPositionRow[]) {
    const page = open(SquareoffOrdersPage, rows)
    page.selectAllOrders(true)
    return page
  }

  test('ticks a single position by itself, and none of several', async () => {
    expect(open(SquareoffOrdersPage, [gold(1)]).selectAll).toBe(true)
    const page = open(SquareoffOrdersPage, [gold(1), dollar(1)])
    expect(await send(page)).toEqual([])
    expect(toast).toHaveBeenCalledWith('You need to select orders for square off')
    page.checkUncheckOrder(page.netPositionData[1]!)
    expect([page.selectAll, page.isIndeterminate]).toEqual([false, true])
  })

  test('sends the opposite side at the market, with quantities as held', async () => {
    const page = allOf(
      row('bse', 50, 100, { exchange: 'BSE_EQ' }),
      dollar(-5),
      future(-75, { product_type: 'DELIVERY' }),
    )
    expect(page.live.valuationOf(page.netPositionData[0]!.position)).toBeUndefined()
    publishQuote('bse', '0.00', 'BSE_EQ', '99.50')
    await pass(100)
    const [share, ...others] = await send(page)
    expect(share).toEqual({
      scrip_info: {
        exchange: 'BSE_EQ',
        scrip_token: 'bse',
        symbol: 'bse',
        series: 'EQ',
        expiry_date: '',
        strike_price: '',
        option_type: '',
      },
      transaction_type: 'SELL',
      product_type: 'INTRADAY',
      order_type: 'RL-MKT',
      quantity: 50,
      price: '99.50',
      trigger_price: 0,
      disclosed_quantity: 0,
      validity: 'DAY',
      is_amo: false,
      order_identifier: '',
      order_source: c.C_V_ORDER_IDENTIFICATION_FROM_NETPOSITION,
    })
    expect(others).toMatchObject([
      { transaction_type: 'BUY', quantity: 5 },
      { transaction_type: 'BUY', quantity: 75, product_type: 'DELIVERY' },
    ])
  })

  test.each([
    [
      future(-4000),
      [1800, 1800, 400],
      ['2 order(s) with 1800 quantity', '1 order with 400 quantity will be placed.'],
    ],
    [
      future(3600, { product_type: 'CARRYFORWARD' as const }),
      [1800, 1800],
      ['2 order(s) with 1800 quantity will be placed.'],
    ],
    [
      future(3600, { max_single_transaction_qty: 1850 }),
      [1800, 1800],
      ['2 order(s) with 1800 quantity will be placed.'],
    ],
    [future(1800), [1800], []],
    [future(4000, { max_single_transaction_qty: undefined }), [4000], []],
    [future(4000, { exchange: 'BSE_FO' }), [4000], []],
    [future(4000, { product_type: 'MARGIN' }), [4000], []],
    [row('nse', 40_000), [40_000], []],
  ])('slicing, case %#', async (held, quantities, lines) => {
    const page = allOf(held)
    expect((await send(page)).map(({ quantity }) => quantity)).toEqual(quantities)
    expect(page.plan[0]!.orderSlicingInfo).toEqual(lines)
  })

  test('sends nothing before the plan is ready, and no slice of a row that was unticked', async () => {
    const page = allOf(future(4000), gold(2))
    await page.confirm()
    page.closeSquareOffOrderPopup()
    page.checkUncheckOrder(page.netPositionData[0]!)
    await Promise.all([page.confirm(), page.squareOffAllOrders()])
    expect(bulk).not.toHaveBeenCalled()
    await Promise.all([page.squareOffAllOrders(), page.squareOffAllOrders()])
    await send(page)
    expect(bulk.mock.calls).toMatchObject([[[{ quantity: 2 }]]])
  })

  test.each([
    ['accepted', reply(accepted, accepted), 1],
    ['partial', reply(refused, accepted), 0],
    ['refused', reply(refused, refused), 0],
    ['unknown', reply(accepted), 0],
  ])('a reply that is %s is shown so, and only success closes by itself', async (state, answer, backs) => {
    bulk.mockResolvedValue(answer)
    const before = changesOf(['balances'])
    const page = allOf(future(75), gold(2))
    await send(page)
    expect([page.stage, page.outcome?.state]).toEqual(['result', state])
    expect(changesOf(['balances']) > before).toBe(state !== 'refused')
    await pass(5000)
    expect(back).toHaveBeenCalledTimes(backs)
    page.closeSquareOffOrderPopup()
    await send(page)
    expect([bulk.mock.calls.length, vi.mocked(back).mock.calls.length]).toEqual([1, 1])
  })

  test('a refusal without a reason is a toast, and leaves the screen', async () => {
    bulk.mockResolvedValue({ status: 'error' })
    await send(allOf(gold(2)))
    expect(toast).toHaveBeenCalledWith('Failed to submit Square-off orders request')
    expect(back).toHaveBeenCalledOnce()
  })

  test('the back key waits for the reply, and a screen that is gone still tells it', async () => {
    bulk.mockImplementation(
      () => new Promise((resolve) => setTimeout(resolve, 3000, reply(refused, accepted))),
    )
    const page = allOf(future(75), gold(2))
    await page.confirm()
    void page.squareOffAllOrders()
    await pass(100)
    page.closeSquareOffOrderPopup()
    expect([page.onBack(), page.showSquareOrdersPopup]).toEqual([true, true])
    page.lifespan.finish()
    await pass(9000)
    expect(toastWithButton).toHaveBeenCalledWith(
      expect.stringContaining('Only some of your Square-off orders'),
    )
    expect(back).not.toHaveBeenCalled()
  })

  test('"View Order Status" stops the timer', async () => {
    const root = vi.spyOn(ordersScreen, 'root').mockImplementation(() => {})
    const page = allOf(gold(2))
    await send(page)
    page.gotoTransaction()
    await pass(5000)
    expect(root).toHaveBeenCalledWith({ mode: 'all', type: 'squareOffAll' })
    expect(back).not.toHaveBeenCalled()
  })
})

describe('the positions are read again before sending', () => {
  test.each([
    ['is as it was', [gold(-5)], [1, 5]],
    ['has grown', [gold(-7)], [1, 5]],
    ['has shrunk', [gold(-4)], [1, 4]],
    ['is flat', [gold(0)], [1]],
    ['has turned', [gold(5)], [1]],
    ['was converted', [{ ...gold(-5), product_type: 'CARRYFORWARD' as const }], [1]],
    ['is open only in the other list', [{ ...gold(-5), daily_or_expiry: 'EXPIRY' as const }], [1]],
  ])('a position that %s', async (_, now, quantities) => {
    const page = open(IntropOrderentryPage, [dollar(1), gold(-5)])
    await positions.read()
    await page.confirm()
    gatewayHas({ ordinary: [dollar(1), ...now] })
    await page.squareOffAllOrders()
    if (quantities[1] !== 5) {
      expect(bulk).not.toHaveBeenCalled()
      expect(tell).toHaveBeenCalledWith(expect.stringMatching(/in gold.*MCX has changed/), 'Square Off')
      // The orders have followed the positions, and go out once they are confirmed again.
      expect(page.stage).toBe('browsing')
      await send(page)
    }
    expect(bulk.mock.calls).toMatchObject([[quantities.map((quantity) => ({ quantity }))]])
  })

  test('a part is closed as long as enough is left for it', async () => {
    const page = open(IntropOrderentryPage, [gold(-5)])
    page.netPositionData[0]!.modifiedNetQuantity = 2
    await page.confirm()
    gatewayHas({ ordinary: [gold(-2)] })
    await page.squareOffAllOrders()
    expect(bulk.mock.calls).toMatchObject([[[{ quantity: 2 }]]])
  })

  test.each([
    [[120, -20], [120, -20], 1],
    [[120, -20], [120, -120], 0],
    [[50, 30], [50, 0], 1],
    [[50, 30], [50, -20], 0],
    [[50, 30], [0, 80], 0],
  ] as const)(
    'the NSE leg of %j on two exchanges, now %j',
    async ([nse, bse], [nseNow, bseNow], sendings) => {
      const { ordinary, interop } = onTwoExchanges(nse, bse)
      g.User.interopSettingDetails = [{ nInteropPreferredCCL: 1 }]
      const book = bookOf(ordinary, interop)
      const legs = legsOf(book.interop!.daily[0]!, book)
      const page = open(IntropOrderentryPage, ordinary, legs)
      for (const order of page.netPositionData.slice(1)) page.checkUncheckOrder(order)
      gatewayHas(onTwoExchanges(nseNow, bseNow))
      await send(page)
      expect(bulk).toHaveBeenCalledTimes(sendings)
    },
  )

  test('the orders follow positions that change meanwhile, and the screen goes when none is open', async () => {
    const page = open(IntropOrderentryPage, [dollar(4), gold(-5)])
    page.netPositionData[0]!.modifiedNetQuantity = 3
    const trade = async (...ordinary: NetPositionRow[]) => {
      gatewayHas({ ordinary })
      g.pubsub.publish('ONLINE_TRANS_MESSAGE', { MessageType: c.VEDI_MESSAGETYPE_TRADE } as never)
      await pass(1000)
      return page.netPositionData.map(({ modifiedNetQuantity }) => modifiedNetQuantity)
    }
    expect(await trade(dollar(4), gold(-7))).toEqual([3, 7])
    expect(await trade(dollar(2), gold(0))).toEqual([2])
    expect(back).not.toHaveBeenCalled()
    expect(await trade(dollar(-1), gold(0))).toEqual([])
    expect(back).toHaveBeenCalledOnce()
    expect(tell).toHaveBeenCalledWith('Your positions have changed. Please choose again.', 'Square Off')
  })

  test('a failed read sends nothing, and the user can try again', async () => {
    const page = open(SquareoffOrdersPage, [gold(2)])
    for (const reply of ['cached', 'fresh']) reads.mockRejectedValueOnce(new Error(`No ${reply} positions`))
    expect(await send(page)).toEqual([])
    expect(tell).toHaveBeenCalledWith(expect.stringContaining('nothing was sent'), 'Square Off')
    expect(await send(page)).toMatchObject([{ quantity: 2 }])
  })

  test('a screen that has gone during the read sends nothing', async () => {
    const page = open(SquareoffOrdersPage, [gold(2)])
    await page.confirm()
    const sending = page.squareOffAllOrders()
    page.lifespan.finish()
    await sending
    expect(bulk).not.toHaveBeenCalled()
    expect(toastWithButton).toHaveBeenCalledWith('Your request was not sent.')
  })
})
