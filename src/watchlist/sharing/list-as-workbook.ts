import type { WatchlistRow } from '../rows/watchlist-row'
import { workbook } from './workbook'

const columns: [heading: string, cell: (row: WatchlistRow) => string | number | undefined][] = [
  ['Symbol', ({ scripDetail }) => scripDetail.symbol],
  ['Exchange', ({ scripDetail }) => scripDetail._ExchangeName],
  ['Instrument', ({ scripDetail }) => scripDetail.InstrumentName],
  ['Expiry', ({ scripDetail }) => scripDetail.displayExpiryDate],
  ['Strike Price', ({ scripDetail }) => scripDetail.StrikePrice],
  ['Option Type', ({ scripDetail }) => scripDetail.OptionType],
  ['LTP', ({ LTP }) => LTP],
  // The trailing blank is part of the heading.
  ['Volume ', ({ quote }) => quote?.Volume],
  ['Open', ({ quote }) => quote?.OpenPrice],
  ['High', ({ quote }) => quote?.HighPrice],
  ['Low', ({ quote }) => quote?.LowPrice],
  ['Prev-Close', ({ quote }) => quote?.ClosePrice],
  ['ATP', ({ quote }) => quote?.ATP],
  ['LTT', ({ quote }) => quote?.LTT],
  ['LUT', ({ quote }) => quote?.LUT],
]

/** A list as a spreadsheet, a row for each scrip. */
export const listAsWorkbook = (name: string, rows: readonly WatchlistRow[]) =>
  workbook(name, [
    columns.map(([heading]) => heading),
    ...rows.map((row) => columns.map(([, cell]) => cell(row))),
  ])
