import '../orders/cart-screens'
import { expect, vi } from 'vitest'
import { holdings as ownHoldings } from '@/account/holdings'
import { Kind, type WholeSip } from '@/account/order-rows'
import { make } from '@/core/screen'
import { spreadTicket } from '@/multileg/multileg.routes'
import { SpreadOrderentryPage } from '@/multileg/spread/spread-orderentry.page'
import { CancelOrdersPage } from '@/orderbook/cancel/cancel-orders.page'
import { readPage } from '@/orderbook/list/read-page'
import { sipModifyScreen } from '@/orderentry/orderentry.routes'
import { EqsipOrderModifyPage } from '@/orderentry/sip/sip-modify.page'
import { squareOffOrders } from '@/positions/positions.routes'
import { SquareoffOrdersPage } from '@/positions/square-off/squareoff-orders.page'
import { TransactionService as t } from '@/services'
import { share } from '../../../sandbox/accounts/practice-clients'
import { withdraw } from '../../../sandbox/exchange/standing-orders'
import { trading } from '../calls/trading-calls'
import { bracket, nifty, part, reliance, resting, spread } from '../order-drafts'
import { scrip as cartScrip, confirmation, openWith, toResult } from '../orders/cart-screens'
import { ticketFor } from '../orders/ticket-on-broker'
import { asked, confirmed, futures, holding, planned, repriced, reviewed } from './opened-forms'
import {
  act,
  client,
  endedBefore,
  ledger,
  marketChanges,
  nextDay,
  noMoney,
  orderChanges,
  since,
  traded,
  type Operation,
} from './operation'

// Every form that places or changes an order or a position, on the practice broker.

const review = vi.hoisted(() => vi.fn())
vi.mock('@/multileg/public/open-confirmation', () => ({ openConfirmation: review }))

const newOrders = () => since(() => ledger().orders.filter(({ status }) => !status.endsWith('REJECT')).length)
const isCancelled = (orderId: string) => () =>
  Number(ledger().orders.find(({ id }) => id === orderId)!.status === 'CANCELLED')

export const orderForms: Record<string, Operation> = {
  ticket: {
    request: ['POST', 'v1/orders/regular'],
    changes: { ...marketChanges('NSE_EQ'), ...noMoney },
    open: async () => ({ ...(await confirmed(reliance(), { orderQty: 5 })), done: newOrders() }),
  },
  slices: {
    request: ['POST', 'v1/orders/bulkOrders'],
    changes: marketChanges('NSE_FO'),
    async open() {
      const orderQty = 2 * nifty().nMaxSingleTransactionQty
      const done = since(() => ledger().orders.length / 2)
      return { ...(await confirmed(nifty(), { orderQty })), done }
    },
  },
  modification: {
    request: ['PUT', 'v1/orders/regular'],
    changes: orderChanges(3),
    async open() {
      const { orderId } = (await t.placeOrder(resting({ quantity: 10 }))).data!
      const price = part(reliance(), 0.96)
      const booked = ledger().orders.find(({ id }) => id === orderId)!
      return { ...(await repriced(orderId, price)), done: () => Number(booked.price === price) }
    },
  },
  'modification of a bracket order': {
    request: ['PUT', 'v1/orders/bracket'],
    changes: orderChanges(3),
    async open() {
      const { orderId } = (await t.placeBracketOrder(bracket(part(reliance(), 0.96)))).data!
      const price = part(reliance(), 0.965)
      const booked = ledger().orders.find(({ id }) => id === orderId)!
      return { ...(await repriced(orderId, price)), done: () => Number(booked.price === price) }
    },
  },
  'good-till-date order': {
    request: ['POST', 'v1/orders/regular'],
    changes: nextDay,
    async open() {
      const terms = {
        validity: 'GTD',
        day: 5,
        orderQty: 5,
        orderType: 'RL',
        orderPrice: part(reliance(), 0.95),
      }
      return { ...(await confirmed(reliance(), terms)), done: since(() => ledger().standing.length) }
    },
  },
  'modification of a good-till-date order': {
    request: ['PUT', 'v1/orders/regular'],
    changes: {
      ...orderChanges(3),
      'it is cancelled': { happens: () => withdraw(client(), ledger().standing.at(-1)!), then: 'held back' },
    },
    async open() {
      await t.placeOrder(resting({ validity: 'GTD', validity_days: 5 }))
      const { id, draft: booked } = ledger().standing.at(-1)!
      const price = part(reliance(), 0.96)
      return { ...(await repriced(id, price, Kind.gtd)), done: () => Number(booked.price === price) }
    },
  },
  cancellation: {
    request: ['DELETE', 'v1/orders/regular'],
    changes: endedBefore(3),
    async open() {
      const { orderId } = (await t.placeOrder(resting())).data!
      return { ...(await asked('cancel', orderId)), done: isCancelled(orderId) }
    },
  },
  'cancellation of several orders': {
    request: ['POST', 'v1/cancelorders'],
    changes: endedBefore(3),
    async open() {
      const { orderId } = (await t.placeOrder(resting())).data!
      const screen = make(CancelOrdersPage)
      await screen.onCreate()
      await screen.onDidEnter()
      screen.checkUncheckOrder(screen.cancelOrderData.find(({ id }) => id === orderId)!)
      await screen.confirm()
      return {
        screen,
        send: screen.cancelAllOrders,
        shown: () => screen.unknownOutcome?.state,
        isLocked: () => screen.isCancelOrderClick,
        done: isCancelled(orderId),
      }
    },
  },
  'cancellation of a spread': {
    request: ['PUT', 'v1/orders/multileg'],
    changes: endedBefore(20),
    async open() {
      await t.placeMultiLegOrder(spread())
      const order = ledger().multileg.at(-1)!
      return {
        ...(await asked('cancel', order.id, Kind.spread)),
        done: () => Number(order.status === 'CANCELLED'),
      }
    },
  },
  'cancellation of a SIP': {
    request: ['PUT', 'v1/orders/eqsip'],
    changes: {},
    async open() {
      await trading.placeEQSIPOrder()
      const plan = ledger().sips.at(-1)!
      return {
        ...(await asked('cancel', plan.id, Kind.sip)),
        done: () => Number(plan.status === 'DEACTIVATED'),
      }
    },
  },
  'pause of a SIP': {
    request: ['PUT', 'v1/orders/eqsip'],
    changes: {
      ...nextDay,
      'it is cancelled': { happens: () => (ledger().sips.at(-1)!.status = 'DEACTIVATED'), then: 'held back' },
    },
    async open() {
      await trading.placeEQSIPOrder()
      const plan = ledger().sips.at(-1)!
      plan.status = 'RUNNING'
      return { ...(await asked('pause', plan.id, Kind.sip)), done: () => Number(plan.status === 'STOPPED') }
    },
  },
  exit: {
    request: ['DELETE', 'v1/orders/bracket'],
    changes: { 'it is closed': { happens: act('fill'), then: 'refused' } },
    async open() {
      const { orderId } = (await t.placeBracketOrder(bracket())).data!
      const done = since(() => ledger().orders.filter(({ leg }) => leg === 'Exit Leg').length)
      return { ...(await asked('exit', orderId)), done }
    },
  },
  spread: {
    request: ['POST', 'v1/orders/multileg'],
    changes: {},
    open: async () =>
      reviewed({ isSpread: true, legdetails: { legs: futures(), isLimit: true, spreadprice: '5000' } }),
  },
  'change of a spread': {
    request: ['PUT', 'v1/orders/multileg'],
    changes: orderChanges(nifty().nRegularLot),
    async open() {
      await t.placeMultiLegOrder(spread(5000, 3))
      const order = ledger().multileg.at(-1)!
      const handed = vi.spyOn(spreadTicket, 'go').mockImplementation(() => {})
      await asked('modify', order.id, Kind.spread)
      spreadTicket.put(handed.mock.lastCall![0])
      const ticket = make(SpreadOrderentryPage)
      ticket.onCreate()
      ticket.lifespan.enter()
      ticket.limitprice = '4900'
      review.mockClear()
      void ticket.openSpreadConfirm()
      await vi.waitFor(() => expect(review).toHaveBeenCalled(), { interval: 5 })
      ticket.lifespan.finish()
      const form = reviewed(review.mock.lastCall![0] as object)
      return { ...form, done: () => Number(order.legs[0]!.price === 4900) }
    },
  },
  'multileg order': {
    request: ['POST', 'v1/orders/multileg'],
    changes: {},
    open: async () => reviewed({ isSpread: false, legdetails: futures() }),
  },
  cart: {
    request: ['POST', 'v1/ordercart/placecartorders'],
    changes: marketChanges('NSE_EQ'),
    async open() {
      openWith(cartScrip('TCS'))
      const screen = await confirmation()
      const shown = () => toResult.mock.lastCall?.[0].state
      return { screen, send: screen.placeCartOrders, shown, done: newOrders() }
    },
  },
  'sale by a cart': {
    request: ['POST', 'v1/ordercart/placecartorders'],
    changes: {
      'a part of the shares is sold': { happens: traded('WIPRO', 'SELL', 2, 'DELIVERY'), then: 'held back' },
      'the shares are sold': { happens: traded('WIPRO', 'SELL', 5, 'DELIVERY'), then: 'held back' },
    },
    async open() {
      const { holdings, positions } = ledger()
      const instrument = share('WIPRO')
      for (const list of [holdings, positions])
        list.splice(0, list.length, ...(list.filter((one) => one.instrument !== instrument) as never[]))
      holdings.push({ instrument, quantity: 5, averagePrice: 100 })
      await ownHoldings.read()
      openWith(cartScrip('WIPRO'), { TransactionType: 'SELL', ProductType: 'DELIVERY', Quantity: 5 })
      const screen = await confirmation()
      const shown = () => toResult.mock.lastCall?.[0].state
      return { screen, send: screen.placeCartOrders, shown, done: newOrders() }
    },
  },
  'square-off': {
    request: ['POST', 'v1/orders/bulkOrders'],
    changes: {
      'a part is sold': { happens: traded('TCS', 'SELL', 2), then: 'held back' },
      'it is sold': { happens: traded('TCS', 'SELL', 5), then: 'held back' },
      'it is turned round': { happens: traded('TCS', 'SELL', 9), then: 'held back' },
    },
    async open() {
      const { screen: host, position } = await holding('TCS')
      host.lifespan.finish()
      squareOffOrders.put([{ ...position, open_quantity: position.net_quantity }])
      const screen = make(SquareoffOrdersPage)
      screen.onCreate()
      screen.lifespan.enter()
      screen.selectAllOrders(true)
      await screen.confirm()
      const shown = () => (screen.stage === 'result' ? screen.outcome?.state : undefined)
      return { screen, send: screen.squareOffAllOrders, shown, done: newOrders() }
    },
  },
  conversion: {
    request: ['PUT', 'v1/portfolio/positions'],
    changes: {
      'it is sold': { happens: traded('INFY', 'SELL', 5), then: 'held back' },
      'it is turned round': { happens: traded('INFY', 'SELL', 9), then: 'held back' },
    },
    async open() {
      const { screen, position } = await holding('INFY')
      const { actions, conversion } = screen.positions
      actions.showPositionDetailsPopup(position)
      conversion.showPositionConverstionPopup()
      conversion.selProductType = 'DELIVERY'
      conversion.showPositionConversionEditPopup()
      conversion.selectedQtyforPositionConversion = '1'
      const converted = () =>
        ledger().positions.find((one) => one.instrument === share('INFY') && one.product === 'DELIVERY')
          ?.bought ?? 0
      return {
        screen,
        send: conversion.convertPosition,
        shown: () => (conversion.showConfirmDialog ? conversion.result?.outcome.state : undefined),
        isLocked: () => conversion.isPositionConversionClick,
        done: since(converted),
      }
    },
  },
  SIP: {
    request: ['POST', 'v1/orders/eqsip'],
    changes: nextDay,
    async open() {
      const screen = ticketFor(reliance())
      const { entry } = screen.sip
      const { plan } = entry
      plan.onFrequencyChange('MONTHLY')
      Object.assign(plan, { selQuantityEQ: '1', selNoOfInstallments: '12', selSIPDate: plan.eqsipDates[0] })
      entry.openEQSSIPConfirm(screen.draft.scrip, 'BUY')
      entry.acceptTerms(true)
      return { screen, ...planned(entry), done: since(() => ledger().sips.length) }
    },
  },
  'change of a SIP': {
    request: ['POST', 'v1/orders/eqsip'],
    changes: {
      ...nextDay,
      'it is cancelled': { happens: () => (ledger().sips.at(-1)!.status = 'DEACTIVATED'), then: 'held back' },
    },
    async open() {
      await trading.placeEQSIPOrder()
      const booked = ledger().sips.at(-1)!
      const { rows } = await readPage({ kind: Kind.sip, mode: 'all' }, 1)
      sipModifyScreen.put(rows.find(({ id }) => id === booked.id) as WholeSip)
      const screen = make(EqsipOrderModifyPage)
      await screen.onCreate()
      screen.entry.plan.eqQtyChange('7')
      screen.openEQSSIPConfirm()
      return { screen, ...planned(screen.entry), done: () => Number(booked.size === 7) }
    },
  },
}
