import type { WatchlistRow } from '../rows/watchlist-row'
import { PdfDocument, type Colour, type RenderText } from './pdf'

const blue: Colour = [0, 135, 181]
const [firstRow, rowHeight] = [620, 20]

const columns: [heading: string, x: number, cell: (row: WatchlistRow) => string | number | undefined][] = [
  ['Symbol', 40, ({ scripDetail }) => scripDetail.symbol],
  ['Exchange', 150, ({ scripDetail }) => scripDetail.ExchangeName],
  ['Expiry', 200, ({ scripDetail }) => scripDetail.displayExpiryDate],
  ['Instrument', 260, ({ scripDetail }) => scripDetail.InstrumentName],
  ['Strike Price', 320, ({ scripDetail }) => scripDetail.StrikePrice],
  ['Option Type', 390, ({ scripDetail }) => scripDetail.OptionType],
  ['LTP', 450, ({ LTP }) => LTP],
  ['Volume', 490, ({ quote }) => quote?.Volume || '0'],
  ['LUT', 540, ({ quote }) => quote?.LUT || 'NA'],
]

/** A list as a table to print, 31 rows to the page. */
export function listAsPdf(owner: string, name: string, rows: readonly WatchlistRow[], render: RenderText) {
  const pdf = new PdfDocument(650, 750, render)
  const [title, subtitle] = [`${owner} WATCHLIST`, `WatchList Name : ${name}`]
  pdf.text(title, 130, 700, pdf.fittingSize(title, 25, 500), blue)
  pdf.text(subtitle, 20, 670, pdf.fittingSize(subtitle, 17, 610))
  for (const [heading, x] of columns) pdf.text(heading, x, 640, 9)
  let y = firstRow
  for (const row of rows) {
    if (y === 0) {
      pdf.addPage()
      y = firstRow
    }
    for (const [, x, cell] of columns) pdf.text(String(cell(row) ?? ''), x, y, 7)
    y -= rowHeight
  }
  pdf.horizontalLine(0, 750, y, 2, blue, 0.75)
  return pdf.bytes()
}
