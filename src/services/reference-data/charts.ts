import type { clsScripKey } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/numbers'
import type { PricePoint } from '@/ui/components'
import type { ApiResponse } from '../gateway'
import { post } from './calls'

type Rows<Row> = ApiResponse & { result?: [rows?: Row[]] }
type DayRow = { Time: Numeric; nClose: Numeric; nOpen?: Numeric; nHigh?: Numeric; nLow?: Numeric }
type HistoricRow = { nLastUpdatedDate: Numeric; sData: string }

/** What a `PriceChart` draws: all four prices, in rupees. */
export type ChartPoint = Required<PricePoint>

const ask = <Row>(method: string, { MapMktSegId, token }: clsScripKey, fields: object) =>
  post(method, `${g.LocalComId}${g.versionId}/${method}`, {
    MktSegId: MapMktSegId,
    Token: token,
    ...fields,
  }) as Promise<Rows<Row>>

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
  const { result } = await ask<DayRow>('getChartData', scrip, { TimeInterval: minutes })
  const rupees = (price: Numeric) => Number(clsTradingMethod.ConvertToRe(price, scrip.MktSegId, locator))
  return (result?.[0] ?? [])
    .filter(({ nClose, nOpen = nClose }) => Number(nOpen) > 0)
    .map(({ Time, nClose, nOpen = nClose, nHigh = nClose, nLow = nClose }) => ({
      time: Number(Time),
      open: rupees(nOpen),
      high: rupees(nHigh),
      low: rupees(nLow),
      close: rupees(nClose),
    }))
}

/** A scrip's prices of its last days of trading, one point a day; 0 for all that are known. */
export async function getHistoricChartData(scrip: clsScripKey, days: number): Promise<ChartPoint[]> {
  const { result } = await ask<HistoricRow>('getHistoricChartData', scrip, { Records: days })
  // Hundredths, whatever the scrip's locator is.
  const rupees = (price: number) => Number(clsTradingMethod.ConvertToRe(price, scrip.MktSegId, 100))
  return (result?.[0] ?? []).map(({ nLastUpdatedDate, sData }) => {
    const [open = NaN, rise = NaN, fall = NaN, gain = NaN] = clsTradingMethod
      .decryptChartData(sData)
      .split(',')
      .map(Number)
    const low = open - fall
    return {
      time: Number(nLastUpdatedDate),
      open: rupees(open),
      high: rupees(open + rise),
      low: rupees(low),
      close: rupees(low + gain),
    }
  })
}
