// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { Kind, type Order } from '@/account/order-rows'
import { AlertService, toastservice } from '@/core/dialogs'
import * as question from '@/core/dialogs/question'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { clsExchManager } from '@/exchange'
import { noLotText } from '@/exchange/orders/quantity'
import type { QuoteHolder } from '@/feed'
import { spreadTicket } from '@/multileg/multileg.routes'
import { orderTicket, sipModifyScreen } from '@/orderentry/orderentry.routes'
import { nonTransactionService, scripStore, TransactionService, type OFSScrip } from '@/services'
import { SelectedOrder } from '../public/selected-order'
import { gtdOrder, multilegOrder, normalOrder, sipOrder, sipRow } from '../testing/rows'
import { exitPriceOf } from './confirmations'
import { OrderActions } from './order-actions'

vi.spyOn(console, 'error').mockImplementation(() => {})
const toast = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
const standingToast = vi.spyOn(toastservice, 'showWithButton').mockImplementation(() => undefined)
const alert = vi.spyOn(AlertService, 'showAlert').mockResolvedValue()
const warning = vi.spyOn(question, 'askToGoOn')
const getScrips = vi.spyOn(scripStore, 'getScrips')
const [ticket, spreadForm, sipForm] = [orderTicket, spreadTicket, sipModifyScreen].map((screen) =>
  vi.spyOn(screen, 'go').mockImplementation(() => {}),
)
const reload = vi.fn()

/** The requests that change an order: the call's name and its arguments. */
let sent: unknown[][]
let reply: () => Promise<object>
const calls = [
  'cancelOrder',
  'cancelGTDOrder',
  'exitBracketOrder',
  'exitCoverOrder',
  'updateEQSIPOrder',
  'modifyOrCancelSpreadOrder',
] as const
for (const call of calls)
  vi.spyOn(TransactionService, call).mockImplementation((...args: unknown[]) => {
    sent.push([call, ...args])
    return reply() as never
  })
const sipDetails = vi.spyOn(TransactionService, 'getEQSIPOrderDetails')
vi.spyOn(TransactionService, 'getGTDOrderSummary').mockImplementation(async (_, __, gtd_order_id) => ({
  data: [{ gtd_order_id, order_date: '', traded_quantity: 0, order_price: 0 }],
}))

const list = shallowReactive({ orders: [] as Order[] })
const quote = { LTP: '101.50', BuyPrice: '101.00', SellPrice: '102.00', ClosePrice: '99.25' }
const quotes = {
  tick: () => ({ hasQuote: true, LTP: quote.LTP }),
  last: () => quote,
} as unknown as QuoteHolder
const reliance = { nMarketSegmentId: 1, nToken: 2885, sSymbol: 'RELIANCE', sInstrumentName: 'EQUITIES' }
let actions: OrderActions
const wait = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds)

async function open(order: Order, hasSIPTransactionAllowed = true) {
  actions?.lifespan.finish()
  list.orders = [order]
  if (order.kind === Kind.sip) sipDetails.mockResolvedValue({ data: order })
  const host = { selection: new SelectedOrder(list, quotes), reload, hasSIPTransactionAllowed }
  actions = make(OrderActions, { props: { host } })
  actions.onCreate()
  actions.lifespan.enter()
  host.selection.viewOrderDetails(order)
  await wait()
}
function leave() {
  actions.onWillLeave()
  actions.lifespan.leave()
}
async function confirm(order: Order, action: Parameters<OrderActions['run']>[0]) {
  await open(order)
  await actions.run(action)
  await actions.dialogs.confirm()
}

const bracket = normalOrder('1', { product_type: 'BRACKET', bracket_details: { bo_order_status: 'PENDING' } })
const sipTerms = ['RELIANCE', 'BUY', 'QUANTITY', 5]

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.clearAllMocks()
  g.User = Object.assign(new clsUser(), { loginAllowed: -1, viewAllowed: -1 })
  g.ExchManager = new clsExchManager()
  g.User.ClientFacilityTemplate.Add('SIPORSWP', '1')
  sent = []
  reply = async () => ({ status: 'success' })
  getScrips.mockResolvedValue([reliance] as never)
  sipDetails.mockImplementation(async (id) => ({ data: sipRow(id) }))
})
afterEach(() => {
  actions?.lifespan.finish()
  vi.useRealTimers()
})

describe.each([
  ['cancel', normalOrder('1', { gateway_order_id: 'G' }), ['cancelOrder', 'NSE_EQ', '1']],
  [
    'cancel',
    multilegOrder('1'),
    ['modifyOrCancelSpreadOrder', { status: 'CANCEL' }, '2025-06-27%2009%3A15%3A03', '1'],
  ],
  ['exit', bracket, ['exitBracketOrder', 'NSE_EQ', '1', 101]],
  [
    'exit',
    normalOrder('1', { product_type: 'COVER', cover_exit: true, transaction_type: 'SELL' }),
    ['exitCoverOrder', 'NSE_EQ', '1', 102],
  ],
  [
    'exit',
    // The stop-loss of a purchase.
    normalOrder('1', {
      product_type: 'COVER',
      cover_exit: true,
      transaction_type: 'SELL',
      leg_indicator_num: 2,
    }),
    ['exitCoverOrder', 'NSE_EQ', '1', 101],
  ],
  ['cancel', sipOrder('1', { status: 'PENDING' }), ['updateEQSIPOrder', '1', 'PENDING', ...sipTerms, '']],
  ['pause', sipOrder('1'), ['updateEQSIPOrder', '1', 'RUNNING', ...sipTerms, 'STOPPED']],
  [
    'pause',
    sipOrder('1', { status: 'STOPPED' }),
    ['updateEQSIPOrder', '1', 'STOPPED', ...sipTerms, 'RUNNING'],
  ],
  ['stop', sipOrder('1'), ['updateEQSIPOrder', '1', 'RUNNING', ...sipTerms, 'DEACTIVATED']],
] as const)('confirmed action %#: %s', (action, order, request) => {
  test('a double tap on the sheet only asks, and one on the confirmation sends once', async () => {
    await open(order)
    await Promise.all([actions.run(action), actions.run(action)])
    expect(sent).toEqual([])
    await Promise.all([actions.dialogs.confirm(), actions.dialogs.confirm()])
    expect(sent).toEqual([request])
    expect(actions.dialogs).toMatchObject({ isAsking: false, showConfirmDialog: true })
    expect(actions.selection.order).toBeUndefined()
  })

  test('a refusal with status 200 is shown with its reason', async () => {
    reply = async () => ({ status: 'error', message: 'Too late' })
    await confirm(order, action)
    expect(standingToast).toHaveBeenCalledExactlyOnceWith(
      expect.stringMatching(/^Unable to \w+ order. Too late$/),
    )
    expect(actions.dialogs).toMatchObject({ isAsking: false, isSending: false, showConfirmDialog: false })
  })
})

test('a refusal does not stand over the success of the next try', async () => {
  const withdraw = vi.spyOn(toastservice, 'withdraw')
  reply = async () => ({ status: 'error', message: 'Too late' })
  const order = sipOrder('1')
  await confirm(order, 'pause')
  reply = async () => ({ status: 'success' })
  actions.selection.viewOrderDetails(order)
  await actions.run('pause')
  await actions.dialogs.confirm()
  expect(withdraw).toHaveBeenLastCalledWith(standingToast.mock.lastCall?.[0])
})

test('the question cannot be dismissed while its request runs', async () => {
  reply = () => new Promise(() => {})
  await open(normalOrder('1'))
  await actions.run('cancel')
  expect(actions.dialogs.canDismiss()).toBe(true)
  void actions.dialogs.confirm()
  actions.dialogs.dismiss()
  expect([actions.dialogs.canDismiss(), actions.dialogs.isAsking]).toEqual([false, true])
})

test('a dismissed question sends nothing', async () => {
  await open(sipOrder('1'))
  await actions.run('stop')
  actions.dialogs.dismiss()
  await actions.dialogs.confirm()
  expect(sent).toEqual([])
})

test('a good-till-date order is withdrawn from its own list, and only cancelled for the day from the other', async () => {
  const order = gtdOrder('1', { status: 'ACTIVE', validity_days: 5, gateway_order_id: 'G' })
  // Closed without an answer, the warning leaves the question as it was.
  warning.mockResolvedValueOnce(undefined)
  await confirm(order, 'cancel')
  expect([sent, actions.dialogs.isAsking]).toEqual([[], true])
  warning.mockResolvedValueOnce(false)
  await actions.dialogs.confirm()
  expect([sent, actions.dialogs.isAsking, actions.selection.order]).toEqual([[], false, undefined])

  warning.mockResolvedValue(true)
  await confirm(order, 'cancel')
  // A gateway may not tell the days that are left.
  await confirm(normalOrder('2', { validity: 'GTD', validity_days: '' }), 'cancel')
  expect(warning).toHaveBeenCalledTimes(4)
  expect(sent).toEqual([
    ['cancelGTDOrder', 'NSE_EQ', '1', 'GTD', 5],
    ['cancelOrder', 'NSE_EQ', '2'],
  ])
})

describe('the result', () => {
  test('closes after five seconds and reloads the list once', async () => {
    await confirm(normalOrder('1'), 'cancel')
    await wait(4999)
    expect(reload).not.toHaveBeenCalled()
    await wait(1)
    actions.dialogs.closeConfirmDialogPopup()
    expect([actions.dialogs.showConfirmDialog, reload.mock.calls.length]).toEqual([false, 1])
  })

  test('stays when the outcome is unknown', async () => {
    reply = () => Promise.reject(new Error('Connection lost'))
    await confirm(bracket, 'exit')
    await wait(60_000)
    expect(actions.dialogs).toMatchObject({
      showConfirmDialog: true,
      result: { outcome: { state: 'unknown' } },
    })
  })

  test('ends with the visit', async () => {
    await confirm(bracket, 'exit')
    leave()
    await wait(5000)
    expect([actions.dialogs.showConfirmDialog, reload.mock.calls.length]).toEqual([false, 0])
  })

  test('is a toast when the screen was left before the reply', async () => {
    reply = async () => {
      leave()
      throw new Error('Connection lost')
    }
    await confirm(bracket, 'exit')
    expect(actions.dialogs.showConfirmDialog).toBe(false)
    expect(standingToast).toHaveBeenCalledWith(expect.stringContaining('is unknown'))
  })
})

test.each([
  ['BUY', { LTP: '101.50', BuyPrice: '101.00', SellPrice: '0.00' }, 101],
  ['SELL', quote, 102],
  ['BUY', { LTP: '0.60', BuyPrice: '-', SellPrice: '', ClosePrice: '14.00' }, 0.6],
  ['SELL', { LTP: '0.00', BuyPrice: '-', ClosePrice: '99.25' }, 99.25],
  ['BUY', undefined, 0],
])('the exit price of a %s with %o is %d', (side, prices, price) => {
  expect(exitPriceOf(side, prices)).toBe(price)
})

describe('permissions', () => {
  test.each(['cancel', 'modify', 'reorder'] as const)('a closed segment stops "%s"', async (action) => {
    await confirm({ ...normalOrder('1'), mktSegId: -1 }, action)
    expect(alert).toHaveBeenCalledExactlyOnceWith(
      'You are not allowed to trade in this segment.',
      'Order Error!',
    )
    expect([sent, ticket!.mock.calls]).toEqual([[], []])
  })

  test.each([
    ['', '1', true],
    ['ACTIVE', null, false],
    ['INACTIVE', '1', false],
  ])('user status "%s" with SIP facility %s may modify and cancel: %s', async (userStatus, facility, may) => {
    g.User.userStatus = userStatus
    if (!facility) g.User.ClientFacilityTemplate.Remove('SIPORSWP')
    const sip = sipOrder('1', { status: 'PENDING' })
    await confirm(sip, 'cancel')
    await confirm(sip, 'modify')
    expect([sent.length, sipForm!.mock.calls, toast.mock.calls.length]).toEqual(
      may ? [1, [[sip]], 0] : [0, [], 2],
    )
  })

  test('without SIP transactions only a re-order is left', async () => {
    await open(sipOrder('1'), false)
    expect((['stop', 'pause', 'reorder'] as const).map(actions.isDisabled)).toEqual([true, true, false])
  })
})

describe('the way to the ticket', () => {
  test('a fill during the look-up is taken into account, and a double tap opens one ticket', async () => {
    await open(normalOrder('1'))
    const taps = [actions.run('modify'), actions.run('modify')]
    list.orders = [normalOrder('1', { traded_quantity: 4, pending_quantity: 6 })]
    await Promise.all(taps)
    expect(ticket!.mock.calls).toMatchObject([
      [{ orderQty: 6, tradedQty: 4, scripDetl: { symbol: 'RELIANCE' } }],
    ])
    expect(actions.selection.order).toBeUndefined()
  })

  test('an order that has been filled meanwhile is not modified', async () => {
    await open(normalOrder('1'))
    const tap = actions.run('modify')
    list.orders = [normalOrder('1', { status: 'EXECUTED' })]
    await tap
    expect(ticket).not.toHaveBeenCalled()
  })

  test.each([
    ['a failed look-up', () => Promise.reject(new Error('No master')), 'Unable to get scrip details.'],
    ['an unknown lot size', async () => [{ ...reliance, sInstrumentName: 'FUTSTK' }], noLotText],
  ])('%s is told and frees the buttons', async (_, lookUp, text) => {
    getScrips.mockImplementation(lookUp as never)
    await confirm(normalOrder('1'), 'reorder')
    expect(toast).toHaveBeenCalledExactlyOnceWith(text)
    expect([ticket!.mock.calls, actions.isDisabled('reorder')]).toEqual([[], false])
  })

  test('a bid in an offer for sale takes its scrip from the offer list, which is converted once', async () => {
    getScrips.mockResolvedValue([] as never)
    const bid = normalOrder('1', { exchange: 'NSE_OTS' })
    const offer = {
      token: 2885,
      marketSegmentId: bid.mktSegId,
      priceTick: 5,
      floorPrice: 575,
      issueStartDate: '05/03/2024',
    }
    const getOffers = vi.spyOn(nonTransactionService, 'getOFSScrips')
    getOffers
      .mockResolvedValueOnce({ status: 'FAILURE' })
      .mockResolvedValueOnce({ status: 'Success', data: [offer as OFSScrip] })
    for (let attempt = 0; attempt < 3; attempt++) await confirm(bid, 'modify')
    expect(toast).toHaveBeenCalledOnce()
    expect(ticket!.mock.calls).toMatchObject(
      Array(2).fill([{ productType: 'OFS', scripDetl: { PriceTick: 5 } }]),
    )
    expect(getOffers).toHaveBeenCalledTimes(2)
  })

  test('a spread goes to its own ticket, and a multileg order to the order ticket', async () => {
    await confirm(multilegOrder('1', { spread_symbol: 'NIFTY' }), 'modify')
    await confirm(multilegOrder('2', { leg_indicator: '2L' }), 'reorder')
    expect(spreadForm!.mock.calls).toMatchObject([[{ gwOrderNo: '1', spreadQty: 50 }]])
    expect(ticket!.mock.calls).toMatchObject([[{ multilegreorderFlag: true }]])
  })
})

test("a SIP's history is neither empty after a refusal, nor that of the SIP before", async () => {
  let answerLate = () => {}
  sipDetails.mockReturnValueOnce(
    new Promise((resolve) => (answerLate = () => resolve({ data: sipRow('1') }))),
  )
  await open(sipOrder('1'))
  expect(actions.history.instalments).toEqual({ state: 'loading' })

  sipDetails.mockResolvedValueOnce({ status: 'error' })
  list.orders = [sipOrder('2')]
  actions.selection.viewOrderDetails(list.orders[0]!)
  await wait()
  answerLate()
  await wait()
  expect(actions.history.instalments).toMatchObject({ state: 'failed', data: undefined })
  await actions.history.load()
  expect(actions.history.instalments).toEqual({ state: 'ready', data: [] })
})
