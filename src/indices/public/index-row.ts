import type { QuoteHolder } from '@/feed'
import type { clsTouchlineResponse } from '@/feed/records'
import { clsTradingMethod } from '@/market'
import type { WorldIndex } from '@/services'
import { heatBand, type HeatBand } from './heat-band'
import { indexKeyOf, type IndexRef } from './open-index'

/** What an index card shows. */
type IndexFigures = {
  sIndexDesc: string
  LTP: string
  /** "+12.50" */
  NetChangeInRs: string
  /** "(+1.25%)" */
  PercNetChange: string
  /** For sorting. */
  percentage: number | string
  colorTrend: string
  LTPTrend: HeatBand
  /** When it last changed: "05 MAR '25 02:07:09 PM" */
  Date: string
  /** It can be a favourite; the name says the opposite. */
  hidefavourite: boolean
}

/** An index of an Indian exchange, with live prices. */
export type LocalIndex = IndexFigures &
  IndexRef & {
    Global: false
    Exchange: string
    isIndex: 'Y'
  }

/** An index of another country, as the corporate-data server last reported it. */
export type ForeignIndex = IndexFigures & {
  Global: true
  IndexID: string
  IndexCountry: string
}

/** Plain data: favourites are stored as they are. */
export type IndexRow = LocalIndex | ForeignIndex

const unknownChange = {
  NetChangeInRs: '–',
  PercNetChange: '',
  percentage: '',
  colorTrend: '',
  LTPTrend: '',
} as const

/** An index before its first price. */
export const localIndex = ({ nToken, nMarketSegmentId, sIndexDesc }: IndexRef, Date = ''): LocalIndex => ({
  nToken,
  nMarketSegmentId,
  sIndexDesc,
  LTP: '–',
  ...unknownChange,
  Date,
  Exchange: clsTradingMethod.getExchangeName(nMarketSegmentId),
  isIndex: 'Y',
  hidefavourite: true,
  Global: false,
})

/** Ids of the indices that the markets page does not take. */
const neverFavourite = ['6', '7']

export function foreignIndex(index: WorldIndex): ForeignIndex {
  const { IndexID, IndexName, IndexCountry, ClosePrice, Change, PercentageChange } = index
  const named = {
    IndexID,
    IndexCountry,
    sIndexDesc: IndexName,
    LTP: String(ClosePrice ?? '–'),
    Date: clsTradingMethod.getDateandTime(index.Date),
    hidefavourite: !neverFavourite.includes(IndexID),
    Global: true,
  } as const
  if (Change === undefined || PercentageChange === undefined) return { ...named, ...unknownChange }
  const [change, percentage] = [Number(Change), Number(PercentageChange)]
  const size = Math.abs(change).toFixed(2)
  const percent = Math.abs(percentage).toFixed(2)
  const sign = change > 0 ? '+' : '-'
  return {
    ...named,
    NetChangeInRs: change ? sign + size : size,
    PercNetChange: change ? `(${sign}${percent}%)` : percent,
    percentage: change ? percentage : '0.00',
    colorTrend: change > 0 ? 'color-positive' : change < 0 ? 'color-negative' : '',
    LTPTrend: heatBand(percentage),
  }
}

export const isSameIndex = (one: IndexRow, other: IndexRow) =>
  one.Global || other.Global
    ? one.Global && other.Global && one.IndexID === other.IndexID
    : idOf(one) === idOf(other)

const idOf = ({ nMarketSegmentId, nToken }: IndexRef) => `${nMarketSegmentId}_${nToken}`

/** "2025-03-05 140709" → "05 MAR '25 02:07:09 PM"; "" for any other form. */
export function quoteTime(text: string | undefined) {
  const [, day, ...clock] = /^(\d{4}-\d\d-\d\d) (\d\d)(\d\d)(\d\d)$/.exec(text ?? '') ?? []
  return day ? clsTradingMethod.getDateandTime(`${day} ${clock.join(':')}`) : ''
}

/** Writes a quote into the row. An index's change always has two decimals, whatever its segment. */
export function showIndexQuote(row: IndexRow, { LTP, ClosePrice, LUT }: clsTouchlineResponse) {
  row.Date = quoteTime(LUT)
  if (!Number(LTP)) {
    Object.assign(row, { LTP: '–', ...unknownChange })
    return
  }
  const [change, percent, trend, percentage] = clsTradingMethod.getChangeInRs(LTP, ClosePrice, 2)
  row.LTP = LTP
  row.NetChangeInRs = change
  row.PercNetChange = percent
  row.colorTrend = trend
  row.percentage = percentage
  row.LTPTrend = heatBand(percentage)
}

/**
 * Keeps the prices of these rows live, in place of those followed before. They must be the reactive rows of a screen
 * (`this.rows`), not the array that was assigned to it.
 */
export function followIndices(quotes: QuoteHolder, rows: readonly IndexRow[]) {
  const local = rows.filter((row) => !row.Global)
  const byId = new Map(local.map((row) => [idOf(row), row]))
  quotes.want('index', local.map(indexKeyOf), (quote) => {
    const row = quote.Scrip && byId.get(`${quote.Scrip.MktSegId}_${quote.Scrip.token}`)
    if (row) showIndexQuote(row, quote)
  })
}
