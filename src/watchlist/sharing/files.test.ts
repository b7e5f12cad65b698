import { strFromU8, unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { clsScripDetail } from '@/core/records'
import { tickSource } from '@/feed/quotes/tick'
import { WatchlistRow } from '../screen/watchlist-row'
import { listAsPdf } from './list-as-pdf'
import { listAsWorkbook } from './list-as-workbook'
import { sheetName } from './workbook'

const rows = (count: number, symbol = 'M&M') =>
  Array.from(
    { length: count },
    () =>
      new WatchlistRow(
        Object.assign(new clsScripDetail(), { symbol, StrikePrice: '48000' }),
        tickSource().tick,
      ),
  )
const dot = { width: 1, height: 1, wide: 1, high: 1, below: 0, coverage: new Uint8Array(1) }

test.each([
  [31, 1],
  [32, 2],
])('%i scrips take %i pages, and every object stands where the table says', (count, pages) => {
  const drawn = new Set<string>()
  const bytes = listAsPdf('राहुल ₹', 'MINE (1)', rows(count), (text) => {
    drawn.add(text)
    return dot
  })
  const file = Buffer.from(bytes).toString('latin1')
  expect(file).toContain(`/Count ${pages} `)
  expect([...drawn]).toEqual(['राहुल ₹ WATCHLIST'])
  const table = Number(/startxref\n(\d+)/.exec(file)![1])
  const places = [...file.slice(table).matchAll(/^(\d{10}) 00000 n $/gm)].map(([, place]) => Number(place))
  for (const [at, place] of places.entries())
    expect(file.slice(place, place + 12)).toMatch(new RegExp(`^${at + 1} 0 obj\\n`))
})

test('a spreadsheet takes signs that mean something in it, and keeps numbers as numbers, each at its address', () => {
  const files = unzipSync(listAsWorkbook('M/S SHAH: <all> & sons', rows(1, 'M&M <x>\u0001')))
  expect(strFromU8(files['xl/workbook.xml']!)).toContain('name="M_S SHAH_ &lt;all&gt; &amp; sons"')
  const sheet = strFromU8(files['xl/worksheets/sheet1.xml']!)
  expect(sheet).toContain('M&amp;M &lt;x&gt;</t>')
  expect(sheet).toContain('<c r="E2" s="0"><v>48000</v></c>')
  expect(sheet).toContain('<c r="G2" s="1"><v>0.00</v></c>')
})

test.each([
  ['M/S SHAH', 'M_S SHAH'],
  ["'A' [x]?*:\\", "_A' _x_____"],
  ['x'.repeat(40), 'x'.repeat(31)],
  ['', 'Watchlist'],
])('the sheet of %s is called %s', (name, expected) => expect(sheetName(name)).toBe(expected))
