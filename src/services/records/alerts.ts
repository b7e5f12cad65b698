import { amount, count, id, oneOf, record, rows, text, token, type Read } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'

/** What an alert watches, and what it compares that with. `marketsegment` is the mapped id. */
const operand = { marketsegment: id, token, field: text }

const alertCondition = record({
  operand1: record(operand),
  operator: oneOf('>', '<', '>=', '<=', '='),
  /** `field` "USE_VALUE" compares with `value`: paise for prices, the quantity as it is. */
  operand2: record({ ...operand, value: amount }),
  triggeredTime: text,
})
export type AlertCondition = Read<typeof alertCondition>

/** A price alert that the broker watches for the client. */
export const scripAlert = record({
  /** The app makes alerts with exactly one. */
  condition: rows(alertCondition),
  data: record({
    /** Shown when the alert fires. */
    remarks: text,
    userid: text,
    tenantid: text,
    symbol: text,
    /** "PRICE", "52WL", "52WH" or the compared field. */
    alertType: text,
    category: oneOf('EQ', 'FAO'),
  }),
  /** "GTC" until cancelled, or -1. */
  expiration: token,
  createDate: text,
  /** What the engine calls a stored alert. */
  serverAlertId: token,
  UniqueId: token,
  /** 1 once it has fired. */
  triggered: count,
})
export type ScripAlert = Read<typeof scripAlert>

type Operand = { marketsegment: number; token: Numeric; field: string }

/** An alert as the engine takes it; a stored one has its ids too. */
export type AlertRequest = {
  condition: {
    operand1: Operand
    operator: AlertCondition['operator']
    operand2: Operand & { value?: Numeric }
  }[]
  data: ScripAlert['data']
  expiration: Numeric
  createDate: string | Date
  serverAlertId?: Numeric
  UniqueId?: Numeric
}
