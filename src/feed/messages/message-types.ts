import { amount, count, id, record, rows, text, type Read } from '@/core/kinds'

/**
 * An order, a trade, a good-till-date order or a position conversion; the last one has only the first fields. Missing
 * ones are empty.
 */
export const orderMessage = record({
  MessageType: text,
  /** The app's own segment id, as text. */
  Exchange: text,
  Token: text,
  Symbol: text,
  /** The text of a refusal, "" for success. */
  Reason: text,
  Series: text,
  /** "1" for buy, "2" for sell. */
  Buy_Sell: text,
  OrderNumber: text,
  ExchangeOrderNo: text,
  OrderStatus: text,
  /** In hundredths; of a trade the price it was made at. */
  OrderPrice: count,
  OrderQty: count,
  PendingQty: count,
  ProductType: text,
  OrderType: text,
  OrderTime: text,
  TradeNo: text,
  TradeQty: count,
  TradePrice: count,
  TradeTime: text,
})
export type OrderMessage = Read<typeof orderMessage>

export const alertMessage = record({
  MessageType: text,
  alertId: text,
  /** 1 once the alert has fired. */
  triggered: count,
  /** ISO 8601 */
  createDate: text,
  data: record({ symbol: text, remarks: text }),
  condition: rows(
    record({
      operand1: record({ field: text, marketsegment: id }),
      operator: text,
      operand2: record({ field: text, value: amount }),
    }),
  ),
})
export type AlertMessage = Read<typeof alertMessage>

/** A control message of the server. */
export const serverMessage = record({
  MessageType: text,
  MsgCode: text,
  /** 1 while the server's message store is up. */
  Status: count,
})
export type ServerMessage = Read<typeof serverMessage>

/** What the session set-up knows of the login; the server gets it as it is. */
export interface MessageLogin {
  jToken: string
  jRequestID: string
  /** "" for the address of the configuration. */
  messageSocket: string
}
