import { amount, count, record, text, type Kind } from '@/core/kinds'
import type { clsScripKey } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/figures/numbers'
import type { PricePoint } from '@/ui/components'
import { readResult, unread } from '../gateway'
import { fieldsOf, lists } from '../records/shapes'
import { post } from './calls'

const dayRow = record({ Time: count, ...fieldsOf(amount, 'nClose', 'nOpen', 'nHigh', 'nLow') })
const historicRow = record({ nLastUpdatedDate: count, sData: text })

/** What a `PriceChart` draws: all four prices, in rupees. */
export type ChartPoint = Required<PricePoint>

/** The rows come as the first of several lists. */
async function ask<Row>(
  method: string,
  { MapMktSegId, token }: clsScripKey,
  fields: object,
  row: Kind<Row>,
): Promise<Row[]> {
  const request = { MktSegId: MapMktSegId, Token: token, ...fields }
  const call = post(method, `${g.LocalComId}${g.versionId}/${method}`, request, unread)
  const { result } = await readResult(call, lists(row))
  return result?.[0] ?? []
}

interface DayOptions {
  /** The time between two points. */
  minutes?: number
  /** The scrip's `DecimalLocator`. */
  locator?: Numeric
}

/** A scrip's prices of today; an empty list when there are none. */
export async function getChartData(
  scrip: clsScripKey,
  { minutes = settings.chartMinutes, locator = 100 }: DayOptions = {},
): Promise<ChartPoint[]> {
  const rows = await ask('getChartData', scrip, { TimeInterval: minutes }, dayRow)
  const rupees = (price: Numeric) => Number(clsTradingMethod.ConvertToRe(price, scrip.MktSegId, locator))
  return rows.flatMap(({ Time, nClose, nOpen = nClose, nHigh = nClose, nLow = nClose }) =>
    Time === undefined || nClose === undefined || !(Number(nOpen) > 0)
      ? []
      : {
          time: Time,
          open: rupees(nOpen!),
          high: rupees(nHigh!),
          low: rupees(nLow!),
          close: rupees(nClose),
        },
  )
}

/** A scrip's prices of its last days of trading, one point a day; 0 for all that are known. */
export async function getHistoricChartData(scrip: clsScripKey, days: number): Promise<ChartPoint[]> {
  const rows = await ask('getHistoricChartData', scrip, { Records: days }, historicRow)
  // Hundredths, whatever the scrip's locator is.
  const rupees = (price: number) => Number(clsTradingMethod.ConvertToRe(price, scrip.MktSegId, 100))
  return rows.flatMap(({ nLastUpdatedDate, sData }) => {
    const [open = NaN, rise = NaN, fall = NaN, gain = NaN] = clsTradingMethod
      .decryptChartData(sData)
      .split(',')
      .map(Number)
    const low = open - fall
    const point = [open, open + rise, low, low + gain]
    if (nLastUpdatedDate === undefined || point.some(Number.isNaN)) return []
    const [first, high, lowest, close] = point.map(rupees) as [number, number, number, number]
    return { time: nLastUpdatedDate, open: first, high, low: lowest, close }
  })
}
