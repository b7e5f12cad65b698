import { CommonMethods } from '@/core/common'
import { knows } from '@/core/kinds'
import { clsScripKey, type clsScripDetail } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { fieldName, USE_VALUE, watchesQuantity } from '@/market/orders/price-alerts'
import { shareSegments } from '@/market/segments/segments'
import type { ScripAlert } from '@/services/records'
import { priceText } from '@/ui/components'

/** A price alert as the lists show it. */
export interface AlertRow {
  /** The alert engine's id. */
  id: string
  /** The record as it was received; read only, because other screens read the same one. */
  alert: ScripAlert
  isTriggered: boolean
  /** For its live price: `quotes.tick(row.key)`. */
  key: clsScripKey
  /** Missing when the scrip master doesn't have it, as after a contract's expiry. */
  scrip?: clsScripDetail | null
  symbol: string
  exchange: string
  /** "" for none. */
  series: string
  /** "25JAN '24 48000 CE", or "expired"; "" for a share. */
  contract: string
  /** The watched figure: "Last Traded Price". */
  watched: string
  /** "Last Traded Price >= 2,950.00" */
  condition: string
  category?: 'EQ' | 'FAO'
  /** "09:05 AM, 07 Jun `24" */
  created: string
  /** For sorting. */
  createdAt: number
  /** "" while it is pending. */
  triggered: string
  /** Everything that a change sends back is known. */
  mayChange: boolean
}

/** The fixed value of an alert: rupees for a price, a quantity as it is. Undefined when it is unknown. */
export function valueOf({ condition: [condition] }: ScripAlert) {
  const { operand1, operand2 } = condition!
  const { value } = operand2
  if (value === undefined) return undefined
  if (watchesQuantity(operand1.field)) return String(value)
  return clsTradingMethod.convertToRupees(
    value,
    clsTradingMethod.GetMarketSegmentID(operand1.marketsegment),
    0,
  )
}

function conditionText(alert: ScripAlert) {
  const { operand1, operator = '–', operand2 } = alert.condition[0]!
  const value = fieldName(operand2.field) === USE_VALUE ? priceText(valueOf(alert)) : ''
  const { getAlertType } = clsTradingMethod
  return `${getAlertType(operand1.field, value)} ${operator} ${getAlertType(operand2.field, value)}`
}

function contractOf({
  ExpiryDate,
  displayExpiryDate,
  displayStrikePrice,
  displayOptionType,
}: clsScripDetail) {
  if (!displayExpiryDate || !/^\d\d[A-Z]{3}\d{4}/i.test(ExpiryDate)) return ''
  const expiry = `${ExpiryDate.slice(0, 5)} '${ExpiryDate.slice(7, 9)}`
  return [expiry, displayStrikePrice, displayOptionType].filter(Boolean).join(' ')
}

/** `scrip` is null when the scrip master doesn't have it, and undefined before that is known. */
export function alertRow(alert: ScripAlert, scrip?: clsScripDetail | null): AlertRow {
  const { operand1, operator, triggeredTime } = alert.condition[0]!
  const segment = clsTradingMethod.GetMarketSegmentID(operand1.marketsegment)
  const isTriggered = Boolean(alert.triggered)
  return {
    id: String(alert.serverAlertId),
    alert,
    isTriggered,
    key: new clsScripKey(segment, operand1.token),
    scrip,
    symbol: alert.data.symbol || (scrip?.symbol ?? ''),
    exchange: clsTradingMethod.getExchangeName(segment),
    series: !scrip || scrip.Series === 'NA' ? '' : scrip.Series,
    // Without a word the alert would pass for one on the underlying.
    contract: scrip ? contractOf(scrip) : scrip === null && !shareSegments.includes(segment) ? 'expired' : '',
    watched: clsTradingMethod.getAlertType(operand1.field),
    condition: conditionText(alert),
    category: alert.data.category,
    created: CommonMethods.getAlertsDateTime(alert.createDate),
    createdAt: new Date(alert.createDate).getTime() || 0,
    triggered: isTriggered ? CommonMethods.getAlertsDateTime(triggeredTime) : '',
    mayChange: Boolean(operator) && knows(alert, 'serverAlertId', 'expiration'),
  }
}
