import '../orders/cart-screens'
import { expect, vi } from 'vitest'
import { bids } from '@/account/bids'
import { LoaderServicesProvider, toastservice } from '@/core/dialogs'
import { make } from '@/core/screen'
import { FundsaddPage } from '@/funds/add/fundsadd.page'
import { FundsbidPage } from '@/funds/bid/fundsbid.page'
import { addFundsScreen, type BidHandover } from '@/funds/funds.routes'
import { FundstransactionPage } from '@/funds/transactions/fundstransaction.page'
import { canCancel } from '@/funds/transactions/transaction'
import { FundstransferPage } from '@/funds/transfer/fundstransfer.page'
import { FundswithdrawPage } from '@/funds/withdraw/fundswithdraw.page'
import { PopupIpoOrderentry } from '@/ipo/bid/bid-entry.component'
import { IpoDetails } from '@/ipo/details/ipo-details.component'
import { IssueFacts } from '@/ipo/details/issue-facts'
import { fetchIPOList } from '@/ipo/public/issues'
import { MfMandateComponent } from '@/mutualfunds/mandates/mf-mandate.component'
import { MfOrderentryComponent } from '@/mutualfunds/order/mf-orderentry.component'
import { MfOrdersComponent } from '@/mutualfunds/orders/mf-orders.component'
import { schemeOrder, type SchemeOrder } from '@/mutualfunds/public/scheme-order'
import { browser, type InAppPage } from '@/platform/browser'
import { TransactionService as t } from '@/services'
import { go } from '@/ui/stack'
import { fundStates } from '../../../sandbox/exchange/fund-account'
import { bid, trading } from '../calls/trading-calls'
import { userId as owner } from '../orders/cart-screens'
import { act, ledger, noMoney, since, type MoneyForm, type Operation } from './operation'

// Every form that moves money or asks for fund units or new shares, on the practice broker.

/** The payment gateway's page, on which the user pays at once. They close it when it doesn't answer. */
async function payAtOnce(address: string): Promise<InAppPage> {
  const ref = new URL(address).searchParams.get('ref')!
  const body = new URLSearchParams({ ref, outcome: 'paid' })
  const page = await fetch(address, { method: 'POST', body })
    .then((reply) => reply.text())
    .catch(() => '')
  return {
    onLoad() {},
    onExit: (listener) => void (page || setTimeout(listener)),
    close() {},
    run: async () => /divTransactionStatus">([^<]*)/.exec(page)?.[1],
  }
}

/** The confirmation of a purchase of fund units, or of a change of one. */
function purchase(scripdata: SchemeOrder, amount: number): Omit<MoneyForm, 'done'> {
  const screen = make(MfOrderentryComponent, { props: { scripdata } })
  screen.amountChange(String(amount))
  screen.submitOrder()
  const { sending } = screen
  return {
    screen,
    send: sending.onConfirmOrder,
    shown: () => (sending.stage === 'result' ? sending.outcome?.state : undefined),
    isLocked: () => !screen.canClose(),
  }
}

/** Places a fund order and opens its sheet. */
async function openFundOrder() {
  await trading.placeMFOrderEntry()
  const booked = ledger().funds.orders.at(-1)!
  const screen = make(MfOrdersComponent, { props: { scrip: 'orders', mode: 'all' } })
  screen.onCreate()
  await screen.onWillEnter()
  const { details, orders } = screen
  await details.viewMFOrderDetails(
    orders.rows.find(({ transaction_number }) => String(transaction_number) === booked.no)!,
  )
  return { booked, screen, details }
}

export const moneyForms: Record<string, Operation> = {
  'fund order': {
    request: ['POST', 'v1/mutualfund/order'],
    changes: {},
    async open() {
      const { scheme_code } = (await t.getSchemeMaster({ pageNo: 1, pageSize: 1 })).data![0]!
      const scripdata = (await schemeOrder({ schemeCode: scheme_code }, 'lumpsum')) as SchemeOrder
      const done = since(() => ledger().funds.orders.length)
      return { ...purchase(scripdata, Number(scripdata.minimum_purchase_amount)), done }
    },
  },
  'change of a fund order': {
    request: ['POST', 'v1/mutualfund/order'],
    changes: {
      'it is cancelled': {
        happens: () => (ledger().funds.orders.at(-1)!.state = fundStates.cancelled),
        then: 'held back',
      },
      'it is carried out': { happens: act('fund-order', { state: 'EXECUTED' }), then: 'held back' },
      'it is changed': { happens: () => (ledger().funds.orders.at(-1)!.amount += 50), then: 'held back' },
    },
    async open() {
      const { booked, screen, details } = await openFundOrder()
      await details.modifyMFOrder()
      screen.lifespan.finish()
      const amount = booked.amount + 100
      return { ...purchase(details.scripdata!, amount), done: () => Number(booked.amount === amount) }
    },
  },
  'cancellation of a fund order': {
    request: ['POST', 'v1/mutualfund/order/cancel'],
    changes: { 'it is carried out': { happens: act('fund-order', { state: 'EXECUTED' }), then: 'refused' } },
    async open() {
      const { booked, screen, details } = await openFundOrder()
      details.showConfirmCancelMFOrder()
      const { dialogs } = details
      return {
        screen,
        send: dialogs.confirm,
        shown: () => (dialogs.showConfirmDialog ? dialogs.result?.outcome.state : undefined),
        isLocked: () => !dialogs.canDismiss(),
        done: () => Number(booked.state === fundStates.cancelled),
      }
    },
  },
  mandate: {
    request: ['POST', 'v1/mutualfund/mandate/register'],
    changes: {},
    async open() {
      const screen = make(MfMandateComponent, { props: { screenFilter: { filter: 'RM' } } })
      await screen.onCreate()
      screen.form.Amount = '5000'
      screen.form.onConfirmMandate()
      return {
        screen,
        send: screen.form.submitMandate,
        shown: () => screen.outcome?.state,
        done: since(() => ledger().funds.mandates.length),
      }
    },
  },
  bid: {
    request: ['POST', 'v1/ipo/orders'],
    changes: {
      'another application is made': { happens: async () => t.placeIPOOrder(await bid()), then: 'held back' },
    },
    async open() {
      const ipoOEObj = { ...(await bid()), UserID: owner, UpiId: '', PaymentMode: '' }
      const applications = await bids.read()
      const params = { ipoOEObj, totalPayableAmount: 1, LotSize: 1, applications }
      const screen = make(FundsbidPage, { params })
      screen.upi.showUPIIdPopUp = true
      screen.upi.getUPIIDvalue('asha@practice')
      await screen.onProceed()
      const done = since(() => ledger().bids.length)
      return { screen, send: screen.onIPOConfirmOrder, shown: () => screen.outcome?.state, done }
    },
  },
  'change of a bid': {
    request: ['POST', 'v1/ipo/orders'],
    changes: {
      'it is cancelled': { happens: () => (ledger().bids.at(-1)!.cancelled = true), then: 'held back' },
    },
    async open() {
      await t.placeIPOOrder(await bid())
      const booked = ledger().bids.at(-1)!
      const order = (await fetchIPOList()).currFutipoList.find(({ OrderBookData }) => OrderBookData)!
      const application = order.OrderBookData![0]!
      const form = make(PopupIpoOrderentry, { props: { order, facts: new IssueFacts(order), application } })
      form.onCreate()
      await form.load()
      await vi.waitFor(() => expect(form.canPlace).toBe(true), { interval: 5 })
      form.maximizeLotQtyBid(form.bids[0]!)
      const before = booked.lines[0]!.quantity
      form.placeOrder()
      form.lifespan.finish()
      const [, params] = vi.mocked(go).mock.lastCall as unknown as [name: 'fundsbid', params: BidHandover]
      const screen = make(FundsbidPage, { params })
      await screen.onProceed()
      const done = () => Number(booked.lines[0]!.quantity > before)
      return { screen, send: screen.onIPOConfirmOrder, shown: () => screen.outcome?.state, done }
    },
  },
  'cancellation of a bid': {
    request: ['DELETE', 'v1/ipo/orders'],
    changes: {
      'it is cancelled': { happens: () => (ledger().bids.at(-1)!.cancelled = true), then: 'refused' },
    },
    async open() {
      await t.placeIPOOrder(await bid())
      const order = (await fetchIPOList()).currFutipoList.find(({ OrderBookData }) => OrderBookData)!
      const screen = make(IpoDetails, { props: { order } })
      const { cancellation } = screen
      cancellation.showCancelPopUp(order.OrderBookData![0]!)
      return {
        screen,
        send: cancellation.cancelBid,
        shown: () => cancellation.outcome?.state,
        isLocked: () => cancellation.isSending,
        done: since(() => ledger().bids.filter(({ cancelled }) => cancelled).length),
      }
    },
  },
  payment: {
    // It only opens the page on which the user pays.
    request: ['POST', 'v1/fundsAdd'],
    changes: {},
    differs: {
      'a failure with status 500': { told: 'refused' },
      'a lost reply': { fault: { call: 'pages/pay', loseReply: true } },
      'the back key while sending': { done: 0, told: undefined },
    },
    mayRepeat: true,
    async open() {
      vi.spyOn(browser, 'openInApp').mockImplementation(payAtOnce)
      addFundsScreen.put('200')
      const screen = make(FundsaddPage)
      await screen.onCreate()
      await screen.selectMode('NB')
      const shown = () => (screen.trnResult ? (screen.hasFailed ? 'refused' : 'accepted') : undefined)
      return { screen, send: screen.addFunds, shown, done: since(() => ledger().movements.length) }
    },
  },
  withdrawal: {
    request: ['POST', 'v1/fundsWithdrawal'],
    changes: noMoney,
    async open() {
      const screen = make(FundswithdrawPage)
      await screen.onCreate()
      screen.addAmount = '200'
      const done = since(() => ledger().movements.length)
      return { screen, send: screen.requestForWithdrawal, shown: () => screen.outcome?.state, done }
    },
  },
  'cancellation of a withdrawal': {
    request: ['POST', 'v1/fundsWithdrawalCancellation'],
    changes: {},
    mayRepeat: true,
    async open() {
      const withdrawal = make(FundswithdrawPage)
      await withdrawal.onCreate()
      withdrawal.addAmount = '200'
      await withdrawal.requestForWithdrawal()
      const screen = make(FundstransactionPage)
      await screen.onCreate()
      const { list } = screen
      const pending = list.fundsTransactions.data!.find(canCancel)!
      const row = () => list.fundsTransactions.data?.find((one) => one.nTxnRefNo === pending.nTxnRefNo)
      return {
        screen,
        async send() {
          await list.cancelRequest(pending)
          await vi.waitFor(() => expect(list.fundsTransactions.state).not.toBe('loading'))
        },
        // The list loads again and shows what became of the withdrawal. A toast speaks of the request itself.
        shown: () =>
          vi.mocked(toastservice.showAtBottom).mock.calls.length || row()?.Status !== 'CANCELLED'
            ? undefined
            : 'accepted',
        // The busy overlay holds the back key.
        isLocked: () => vi.mocked(LoaderServicesProvider.showLoader).mock.calls.length > 0,
        done: since(() => ledger().movements.filter(({ status }) => status === 'CANCELLED').length),
      }
    },
  },
  transfer: {
    request: ['POST', 'v1/fundsTransfer'],
    changes: noMoney,
    async open() {
      const screen = make(FundstransferPage)
      await screen.onCreate()
      screen.transferAmount = '200'
      const done = since(() => ledger().movements.length)
      return { screen, send: screen.requestForTransfer, shown: () => screen.outcome?.state, done }
    },
  },
}
