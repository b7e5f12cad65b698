// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { future } from '@/core/database/testing/sample-rows'
import { LoaderServicesProvider, toastservice } from '@/core/dialogs'
import { make, type Hooks } from '@/core/screen'
import { Lifespan } from '@/core/screen/lifespan'
import { legOfRow } from '@/exchange/orders/spread-leg'
import { FundsbidPage } from '@/funds/bid/fundsbid.page'
import { fakeFunds } from '@/funds/testing/fake-funds'
import { FundstransferPage } from '@/funds/transfer/fundstransfer.page'
import { FundswithdrawPage } from '@/funds/withdraw/fundswithdraw.page'
import { IpoDetails } from '@/ipo/details/ipo-details.component'
import { MultilegConfirmationPage } from '@/multileg/confirmation/multileg-confirmation.page'
import type { ConfirmInput } from '@/multileg/public/open-confirmation'
import { MfMandateComponent } from '@/mutualfunds/mandates/mf-mandate.component'
import type { MfOrderentryComponent } from '@/mutualfunds/order/mf-orderentry.component'
import { FundOrderSending } from '@/mutualfunds/order/sending'
import { ConfirmedActions } from '@/orderactions/public/confirmed-actions'
import { orderRow } from '@/orderactions/testing/rows'
import { CancelOrdersPage } from '@/orderbook/cancel/cancel-orders.page'
import { closeTickets, logIn, openTicket, scrips } from '@/orderentry/ticket/testing/open-ticket'
import { PositionConversion } from '@/positions/conversion/position-conversion'
import type { NetPositions } from '@/positions/public/net-positions'
import { SquareoffOrdersPage } from '@/positions/square-off/squareoff-orders.page'
import { TransactionService } from '@/services'

// A tap on a notice covers the form that is sending, and the end of the session destroys it. In both cases the user
// must learn the outcome, and what may have been carried out is not sent again.

vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), back: vi.fn() }))

interface Form {
  screen: Hooks & { lifespan: Lifespan }
  /** The tap that sends. */
  send(): unknown
  /** Whether a sheet that stands above all screens shows the outcome. */
  isTelling?(): boolean
}
type Call = keyof typeof TransactionService

const bare = () => ({ lifespan: new Lifespan() })

const forms: Record<string, [call: Call, open: () => Form | Promise<Form>]> = {
  ticket: [
    'placeOrder',
    () => {
      const screen = openTicket(scrips.nse)
      const { sending, draft } = screen
      Object.assign(sending, { order: { ...draft }, stage: 'confirming' })
      return { screen, send: sending.placeOrder, isTelling: () => sending.showOrderResult }
    },
  ],
  SIP: [
    'placeEQSIPOrder',
    () => {
      const screen = openTicket(scrips.nse)
      const { entry } = screen.sip
      const order = { scrip: scrips.nse, request: { sip_id: '7' }, lines: [] }
      Object.assign(entry, { order, stage: 'confirming', sipTermsSelected: true })
      const isTelling = () => entry.stage === 'result' || (entry.showConfirmBuySellEQ && !!entry.errorMessage)
      return { screen, send: entry.placeOrderEQ, isTelling }
    },
  ],
  'multileg order': [
    'placeMultiLegOrder',
    () => {
      const scrip = { isSpread: false, legdetails: [legOfRow(future(5)), legOfRow(future(35))] }
      const screen = make(MultilegConfirmationPage, { props: { scrip: scrip as unknown as ConfirmInput } })
      return { screen, send: screen.confirmOrder, isTelling: () => !!(screen.outcome || screen.errorMessage) }
    },
  ],
  'action on an order': [
    'cancelMFOrder',
    () => {
      const host = { ...bare(), closeDetails() {}, reload() {} }
      const dialogs = new ConfirmedActions(host)
      const send = () => TransactionService.cancelMFOrder({ GatewayOrderNumber: '7' } as never, 'SIP')
      const action = {
        title: 'Cancel',
        text: '',
        button: '',
        message: 'Done',
        failure: 'Not done',
        send,
        restsOn: { nothing: '' },
      }
      dialogs.ask(action)
      const screen = { lifespan: host.lifespan, onWillLeave: dialogs.end }
      return { screen, send: dialogs.confirm, isTelling: () => dialogs.showConfirmDialog }
    },
  ],
  'cancellation of several orders': [
    'cancelOrders',
    () => {
      const screen = make(CancelOrdersPage)
      screen.showCancelOrdersPopup = true
      const isTelling = () => screen.showCancelOrdersPopup && !!screen.unknownOutcome
      return { screen, send: screen.cancelAllOrders, isTelling }
    },
  ],
  'square-off': [
    'bulkOrderEntry',
    () => {
      const screen = make(SquareoffOrdersPage)
      screen.stage = 'confirming'
      return { screen, send: screen.squareOffAllOrders }
    },
  ],
  conversion: [
    'positionConversion',
    () => {
      const screen = bare()
      const conversion = new PositionConversion({
        screen,
        get isScreenLeft() {
          return screen.lifespan.isAway
        },
        actions: {},
        closeSheets() {},
        after() {},
        reloadAfterConversion() {},
      } as unknown as NetPositions)
      const order = {
        order_id: '1',
        exchange: 'NSE_EQ',
        scrip_token: 1,
        netposition_display_prod: 'DELIVERY',
      }
      const selectedOrder = { ...order, remaining_quantity: 5, main_leg_transaction_type: 'BUY' }
      vi.spyOn(TransactionService, 'getOrderBookfromOrderId').mockResolvedValue({
        status: 'success',
        data: [orderRow('1', { remaining_quantity: 5 })],
      })
      Object.assign(conversion, { selectedOrder, bracketOrderPositionConversion: true })
      return { screen, send: conversion.confirmBracketOrder, isTelling: () => conversion.showConfirmDialog }
    },
  ],
  mandate: [
    'registerMandate',
    () => {
      const screen = make(MfMandateComponent, { props: { screenFilter: { filter: 'RM' } } })
      Object.assign(screen.form, { confirmed: { lines: [], request: {} }, confirmMandateReg: true })
      return { screen, send: screen.form.submitMandate }
    },
  ],
  'fund order': [
    'placeMFOrderEntry',
    () => {
      const screen = bare()
      const entry = { ...screen, refuse: toastservice.showWithButton, held: { load() {} }, schemeData: {} }
      const sending = new FundOrderSending(entry as unknown as MfOrderentryComponent)
      Object.assign(sending, { order: { draft: { orderType: 'redeem' } }, stage: 'confirming' })
      return { screen, send: sending.onConfirmOrder }
    },
  ],
  'cancelled IPO bid': [
    'cancelBid',
    () => {
      const screen = make(IpoDetails, { props: { order: {} } })
      Object.assign(screen.cancellation, { application: { appCategoryCode: '' } })
      return { screen, send: screen.cancellation.cancelBid }
    },
  ],
  'IPO bid': [
    'placeIPOOrder',
    () => {
      vi.spyOn(TransactionService, 'getIPOOrderBook').mockResolvedValue({ status: 'Success' })
      const params = { ipoOEObj: { Bids: [] }, totalPayableAmount: 1, applications: [] }
      const screen = make(FundsbidPage, { params })
      Object.assign(screen, { ipoOEObj: {} })
      return { screen, send: screen.onIPOConfirmOrder }
    },
  ],
  withdrawal: [
    'withdrawFunds',
    async () => {
      const screen = make(FundswithdrawPage)
      await screen.onCreate()
      return { screen: Object.assign(screen, { addAmount: '200' }), send: screen.requestForWithdrawal }
    },
  ],
  transfer: [
    'transferFunds',
    async () => {
      const screen = make(FundstransferPage)
      await screen.onCreate()
      return { screen: Object.assign(screen, { transferAmount: '200' }), send: screen.requestForTransfer }
    },
  ],
}

const replies = {
  accepted: { status: 'success', data: [{ status: 'success' }] },
  refused: { status: 'error', message: 'No funds' },
  unknown: {},
  'session expired': { status: 'error', message: 'Error in fetching SessionId' },
}

let toasts: string[]
beforeEach(() => {
  const funds = fakeFunds()
  toasts = funds.toasts
  funds.fake('mappedProduct', [{ nToProductId: '2' }])
  logIn()
  vi.useFakeTimers()
  vi.spyOn(toastservice, 'showWithUndoButton').mockImplementation((text) => void toasts.push(text))
  vi.spyOn(LoaderServicesProvider, 'showLoader').mockResolvedValue()
  vi.spyOn(LoaderServicesProvider, 'hideLoader').mockResolvedValue()
})
afterEach(() => {
  closeTickets()
  vi.useRealTimers()
})

const states = ['accepted', 'refused', 'unknown', 'session expired'] as const
const ends = ['covered', 'destroyed'] as const
test.each(
  Object.keys(forms).flatMap((name) =>
    states.flatMap((state) => ends.map((end) => [name, state, end] as const)),
  ),
)('%s: the outcome "%s" is told after the form was %s', async (name, state, end) => {
  const [call, open] = forms[name]!
  const { screen, send, isTelling } = await open()
  screen.lifespan.enter()
  const request = vi.spyOn(TransactionService as Record<Call, () => Promise<unknown>>, call)
  request.mockImplementation(async () => {
    void screen.onWillLeave?.()
    if (end === 'covered') screen.lifespan.leave()
    else screen.lifespan.finish()
    return replies[state]
  })
  const tap = () => Promise.all([send(), vi.advanceTimersByTimeAsync(2500)])
  await tap()
  expect(request).toHaveBeenCalledOnce()
  expect(toasts.length > 0 || (end === 'covered' && isTelling?.())).toBe(true)
  if (state === 'refused' || state === 'session expired') return
  screen.lifespan.enter()
  void screen.onWillEnter?.()
  await tap()
  expect(request).toHaveBeenCalledOnce()
})
