import type { Numeric } from '@/market/numbers'

/** A price alert that the broker watches for the client. */
export type ScripAlert = {
  /** The app makes alerts with exactly one. */
  condition: AlertCondition[]
  data: {
    /** Shown when the alert fires. */
    remarks: string
    userid: string
    tenantid: string
    symbol: string
    /** "PRICE", "52WL", "52WH" or the compared field. */
    alertType: string
    category: 'EQ' | 'FAO'
  }
  /** "GTC" until cancelled, or -1. */
  expiration: Numeric
  createDate: string | Date
  /** What the engine calls a stored alert. */
  serverAlertId?: Numeric
  UniqueId?: Numeric
  /** 1 once it has fired. */
  triggered?: Numeric
}

export type AlertCondition = {
  /** `marketsegment` is the mapped id. */
  operand1: { marketsegment: number; token: Numeric; field: string }
  operator: '>' | '<' | '>=' | '<=' | '='
  /** `field` "USE_VALUE" compares with `value`: paise for prices, the quantity as it is. */
  operand2: { marketsegment: number; token: Numeric; field: string; value?: Numeric }
  triggeredTime?: string
}
