import type { Client } from '../accounts/client'
import { clock } from '../clock'
import { locatorOf, type Instrument } from '../market/instrument'
import { prices, type Quote } from '../market/prices'
import { yesterday } from '../market/yesterday'
import { reportAlert } from './events'

type Fields = Record<string, unknown>

/** A price that a client wants to hear of. `record` is what the app sent, and gets back. */
export interface Alert {
  id: string
  instrument: Instrument
  watched: string
  operator: string
  /** What it is compared with: another figure of the same scrip, or a value. */
  compared: string
  value: number
  record: Fields
  /** The only day on which it counts; every day until it goes off when missing. */
  day?: string
  /** 0 until it has happened. */
  triggeredAt: number
}

/** The figures that alerts know by name. */
const figures: Record<string, (quote: Quote, instrument: Instrument) => number> = {
  LASTTRADEDPRICE: ({ last }) => last,
  BIDPRICE: ({ buy }) => buy[0]?.price ?? NaN,
  OFFERPRICE: ({ sell }) => sell[0]?.price ?? NaN,
  LASTTRADEDQUANTITY: ({ lastQuantity }) => lastQuantity,
  BIDQUANTITY: ({ buy }) => buy[0]?.quantity ?? NaN,
  OFFERQUANTITY: ({ sell }) => sell[0]?.quantity ?? NaN,
  PREVIOUSCLOSE: ({ close }) => close,
  OPENPRICE: ({ open }) => open,
  HIGH: ({ high }) => high,
  LOW: ({ low }) => low,
  LIFETIMEHIGH: ({ yearHigh }) => yearHigh,
  LIFETIMELOW: ({ yearLow }) => yearLow,
  PREVIOUSVOLUME: (_quote, instrument) => yesterday(instrument)?.volume ?? NaN,
}
export const VALUE = 'USE_VALUE'
export const isFigure = (name: string): boolean => Object.hasOwn(figures, name)

const operators: Record<string, (a: number, b: number) => boolean> = {
  '>=': (a, b) => a >= b,
  '<=': (a, b) => a <= b,
  '>': (a, b) => a > b,
  '<': (a, b) => a < b,
  '=': (a, b) => a === b,
}
export const isOperator = (sign: string): boolean => Object.hasOwn(operators, sign)

/** A new high or low moves the mark itself, so nothing is ever beyond it. */
const reaches: Record<string, string> = { '>': '>=', '<': '<=' }
const marks = ['HIGH', 'LOW', 'LIFETIMEHIGH', 'LIFETIMELOW']

function isDue({ instrument, watched, operator, compared, value }: Alert): boolean {
  const quote = prices.quote(instrument)
  const figure = figures[watched]?.(quote, instrument) ?? NaN
  // Prices travel in the smallest unit, quantities as they are.
  const limit = watched.endsWith('QUANTITY') ? value : value / locatorOf(instrument)
  const goal = compared === VALUE ? limit : (figures[compared]?.(quote, instrument) ?? NaN)
  const sign = marks.includes(compared) ? (reaches[operator] ?? operator) : operator
  return operators[sign]?.(figure, goal) ?? false
}

/** Takes away what was set for an earlier day only. */
export function dropOldAlerts(client: Client): void {
  const today = clock.today()
  const isOver = ({ day, triggeredAt }: Alert) => day !== undefined && day !== today && !triggeredAt
  if (client.alerts.some(isOver)) client.alerts = client.alerts.filter((alert) => !isOver(alert))
}

/** Looks at all that are still waiting, and tells those whose time has come. */
export function checkAlerts(client: Client): void {
  dropOldAlerts(client)
  for (const alert of client.alerts) {
    if (alert.triggeredAt || !isDue(alert)) continue
    alert.triggeredAt = clock.now()
    reportAlert(client, alert.id, alertRecord(alert))
  }
}

const withTime = (condition: unknown, triggeredTime: string) =>
  Array.isArray(condition) ? condition.map((one: object) => ({ ...one, triggeredTime })) : condition

export const alertRecord = ({ id, record, triggeredAt }: Alert): Fields => ({
  ...record,
  ...(triggeredAt && { condition: withTime(record.condition, new Date(triggeredAt).toISOString()) }),
  serverAlertId: id,
  UniqueId: id,
  triggered: triggeredAt ? 1 : 0,
})
