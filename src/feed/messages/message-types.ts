/** What all order events have. `Reason` is the text of a refusal, "" for success. */
interface OrderEvent {
  MessageType: string
  /** The app's own segment id, as text. */
  Exchange: string
  Token: string
  Symbol: string
  Reason: string
}

/** An order, a trade, a good-till-date order or a position conversion; the last one has only the fields above. */
export interface OrderMessage extends OrderEvent {
  Series?: string
  /** "1" for buy, "2" for sell. */
  Buy_Sell?: string
  OrderNumber?: string
  ExchangeOrderNo?: string
  OrderStatus?: string
  /** In hundredths; of a trade the price it was made at. */
  OrderPrice?: number
  OrderQty?: number
  PendingQty?: number
  ProductType?: string
  OrderType?: string
  OrderTime?: string
  TradeNo?: string
  TradeQty?: number
  TradePrice?: number
  TradeTime?: string
}

export interface AlertMessage {
  MessageType: string
  alertId?: string
  /** 1 once the alert has fired. */
  triggered: number
  /** ISO 8601 */
  createDate: string
  data: { symbol: string; remarks: string }
  condition: {
    operand1: { field: string; marketsegment: number }
    operator: string
    operand2: { field: string; value: number | string }
  }[]
}

/** A control message of the server. */
export interface ServerMessage {
  MessageType?: string
  MsgCode?: string
  /** 1 while the server's message store is up. */
  Status?: number
}

/** What the session set-up knows of the login; the server gets it as it is. */
export interface MessageLogin {
  jToken: string
  jRequestID: string
  /** "" for the address of the configuration. */
  messageSocket: string
}
