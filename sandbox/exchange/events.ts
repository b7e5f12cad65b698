/*
 * Turns changes to orders, trades, conversions and alerts into feed messages and hands them to the
 * registered listeners. Each report function builds a flat message and passes it, with a kind, to
 * one shared fan-out that calls the listeners synchronously with the client's user id. Nothing is
 * queued or kept, so a listener hears only what is reported after it was added.
 */
import {
  VEDI_MESSAGETYPE_ALERT,
  VEDI_MESSAGETYPE_GTD_ORDER,
  VEDI_MESSAGETYPE_ORDER,
  VEDI_MESSAGETYPE_POS_CONV,
  VEDI_MESSAGETYPE_TRADE,
} from '@/core/constants/feed/message-socket'
import type { Client } from '../accounts/client'
import { stamp } from '../clock'
import type { EventKind } from '../feed/message-socket'
import type { Instrument } from '../market/instrument'
import { segments } from '../market/segments'
import { openQuantity, type Order, type Trade } from './order'

type Listener = (userId: string, kind: EventKind, message: object) => void

/**
 * A set, so adding the same function twice still delivers each message once.
 */
const listeners = new Set<Listener>()

/** Told of everything that a client's app has to hear. */
export const onEvent = (listener: Listener): void => void listeners.add(listener)

const tell = (client: Client, kind: EventKind, message: object): void =>
  listeners.forEach((listener) => listener(client.userId, kind, message))

const scripOf = (instrument: Instrument) => ({
  Exchange: String(instrument.nSegmentId),
  Token: String(instrument.nToken),
  Symbol: instrument.sSymbol,
  Series: instrument.sSeries,
})

/** In hundredths, BSE currencies included; only NSE currencies keep their own unit. */
const scaled = ({ instrument }: Order, price: number) =>
  Math.round(price * (instrument.nSegmentId === segments.nseCurrency.id ? segments.nseCurrency.locator : 100))

/**
 * A stuckAs value, when present, hides the real status from the app. The price is a scaled
 * integer: 101.5 on an NSE share goes out as 10150.
 */
const detailsOf = (order: Order) => ({
  ...scripOf(order.instrument),
  Buy_Sell: order.side === 'BUY' ? '1' : '2',
  OrderNumber: order.id,
  ExchangeOrderNo: order.exchangeNo,
  OrderStatus: order.stuckAs ?? order.status,
  OrderPrice: scaled(order, order.price),
  OrderQty: order.quantity,
  PendingQty: openQuantity(order),
  ProductType: order.product,
  OrderType: order.type,
  Reason: order.reason,
  OrderTime: stamp(order.placedAt),
})

export const reportOrder = (client: Client, order: Order): void =>
  tell(client, order.standing ? VEDI_MESSAGETYPE_GTD_ORDER : VEDI_MESSAGETYPE_ORDER, detailsOf(order))

/**
 * The trade's own OrderPrice must come after the spread, or the order's limit would overwrite it.
 */
export const reportTrade = (client: Client, { no, order, quantity, price, at }: Trade): void =>
  tell(client, VEDI_MESSAGETYPE_TRADE, {
    ...detailsOf(order),
    // The price it was made at, whatever the order asked for.
    OrderPrice: scaled(order, price),
    TradeNo: no,
    TradeQty: quantity,
    TradePrice: scaled(order, price),
    TradeTime: stamp(at),
  })

/**
 * The empty default reason stands for a conversion that went through; a refused one carries its
 * text.
 */
export const reportConversion = (client: Client, instrument: Instrument, reason = ''): void =>
  tell(client, VEDI_MESSAGETYPE_POS_CONV, { ...scripOf(instrument), Reason: reason })

export const reportAlert = (client: Client, alertId: string, alert: object): void =>
  tell(client, VEDI_MESSAGETYPE_ALERT, { alertId, ...alert })
