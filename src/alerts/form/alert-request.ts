/*
 * Turns the choices of an alert form into the request that the alert engine takes. A new alert
 * draws its scrip from the scrip record, a changed one from the first condition and the data of
 * the stored alert, and both go through `requestFor`, so both get the same shape. User and tenant
 * are read from the global state at the moment of the call. Nothing is sent here.
 */
import type { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/figures/numbers'
import { watchesQuantity } from '@/market/orders/price-alerts'
import type { AlertCondition, AlertRequest, ScripAlert } from '@/services/records'

export interface AlertChoices {
  /** The watched figure. */
  field: string
  operator: NonNullable<AlertCondition['operator']>
  /** What it is compared with; "USE_VALUE" for the amount. */
  reference: string
  /** Rupees, or a quantity. */
  amount: string
  expiration: Numeric
  remarks?: string
  alertType?: string
}

type Subject = Pick<ScripAlert['data'], 'symbol' | 'category'> & { marketsegment: number; token: Numeric }

function requestFor(
  { marketsegment, token, symbol, category }: Subject,
  choices: AlertChoices,
): AlertRequest {
  // Without a type of its own an alert is typed by its reference, for example "USE_VALUE".
  const { field, operator, reference, amount, expiration, remarks = '', alertType = reference } = choices
  const segment = clsTradingMethod.GetMarketSegmentID(marketsegment)
  // A quantity stays the text that was typed, while a price is converted to the unit of its
  // segment: 123.45 on BSE cash becomes 12345. An empty amount becomes 0.
  const value = watchesQuantity(field)
    ? amount || 0
    : clsTradingMethod.convertRupeesToPaisa(Number(amount) || 0, segment, 0)
  return {
    condition: [
      {
        operand1: { marketsegment, token, field },
        operand2: { marketsegment, token, field: reference, value },
        operator,
      },
    ],
    data: { remarks, userid: g.User.userId, tenantid: g.ComId, symbol, alertType, category },
    expiration,
    createDate: new Date().toISOString(),
  }
}

/** A new alert as the engine takes it. */
export const newAlert = ({ scripDet, symbol, InstrumentName }: clsScripDetail, choices: AlertChoices) =>
  requestFor(
    {
      marketsegment: scripDet.MapMktSegId,
      token: scripDet.token,
      symbol,
      category: InstrumentName === 'EQUITIES' ? 'EQ' : 'FAO',
    },
    choices,
  )

/** A stored alert with other choices. It keeps its scrip and its ids. */
export function changedAlert(
  { condition, data, serverAlertId, UniqueId }: ScripAlert,
  choices: AlertChoices,
): AlertRequest {
  const { marketsegment, token } = condition[0]!.operand1
  const { symbol, category } = data
  return { ...requestFor({ marketsegment, token, symbol, category }, choices), serverAlertId, UniqueId }
}
