import { fieldName } from '@/market/orders/price-alerts'
import { priceText } from '@/ui/components'
import { valueOf, type AlertRow } from '../public/alert-rows'

export type AlertKind = 'PRICE' | '52WH' | '52WL'
export type Direction = 'above' | 'below'

const kinds: Record<string, AlertKind> = { USE_VALUE: 'PRICE', LIFETIMEHIGH: '52WH', LIFETIMELOW: '52WL' }

/** The kind follows from what is compared: `alertType` differs with the form that has set the alert. */
export function kindOf({ alert }: AlertRow): AlertKind | undefined {
  const { operand1, operator, operand2 } = alert.condition[0]!
  if (!operator || operator === '=' || fieldName(operand1.field) !== 'LASTTRADEDPRICE') return undefined
  return kinds[fieldName(operand2.field)]
}

export const directionOf = ({ alert }: AlertRow): Direction =>
  alert.condition[0]!.operator?.startsWith('>') ? 'above' : 'below'

/** An alert in words, after its heading. */
export function wordsOf(row: AlertRow): [heading: string, words: string] {
  switch (kindOf(row)) {
    case 'PRICE':
      return ['Price : ', `Alert me when the price goes ${directionOf(row)} ${priceText(valueOf(row.alert))}`]
    case '52WH':
      return ['52 WH : ', '52 week high']
    case '52WL':
      return ['52 WL : ', '52 week low']
    default:
      return ['', row.condition]
  }
}
