import { strFromU8, strToU8, unzipSync, unzlibSync } from 'fflate'
import { expect, test } from 'vitest'
import { clsScripDetail } from '@/core/records'
import { tickSource } from '@/feed/quotes/tick'
import { WatchlistRow } from '../rows/watchlist-row'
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
/** One half-transparent pixel. */
const png =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR4nGNgYGBoAAAAhQCBmpSThwAAAABJRU5ErkJggg=='
const dot = { png, width: 1, height: 1, descent: 0 }

/** The drawing operators of each page. */
const pagesOf = (bytes: Uint8Array) =>
  [...strFromU8(bytes, true).matchAll(/\/Contents \d+ 0 R.*?stream\n(.*?)\nendstream/gs)].map(([, packed]) =>
    strFromU8(unzlibSync(strToU8(packed!, true)), true),
  )

test.each([
  [31, [31]],
  [32, [31, 1]],
])('%i scrips fill the pages with %o rows', (count, rowsPerPage) => {
  const pages = pagesOf(listAsPdf('ASHA', 'MINE (1)', rows(count), () => dot))
  expect(pages.map((page) => page.split('(M&M) Tj').length - 1)).toEqual(rowsPerPage)
  for (const page of pages) expect(page).toMatch(/^40\.0* 620\.0* Td\n\(M&M\) Tj/m)
  expect(pages[0]).toContain('(WatchList Name : MINE \\(1\\)) Tj')
})

test('only text that the built-in font lacks becomes an image, tagged with its text', () => {
  const rendered = new Set<string>()
  const pdf = listAsPdf('राहुल ₹', 'CAFÉ', rows(1), (text) => {
    rendered.add(text)
    return dot
  })
  const [page] = pagesOf(pdf)
  // Without its transparency mask the image is a solid block.
  expect(strFromU8(pdf, true)).toContain('/SMask')
  expect([...rendered]).toEqual(['राहुल ₹ WATCHLIST'])
  expect(page).toMatch(/ActualText <feff0930093e093909410932002020b9\w+> >> BDC\n.* Do\nQ\nEMC/s)
  expect(page).toContain('CAFÉ) Tj')
})

test('a spreadsheet escapes markup, keeps any script, and stores numbers as numbers with their decimals', async () => {
  const files = unzipSync(await listAsWorkbook('M/S SHAH: <all> & राहुल', rows(1, 'M&M <x> ₹\u0001')))
  const [book, texts, sheet, styles] = ['workbook', 'sharedStrings', 'worksheets/sheet1', 'styles'].map(
    (name) => strFromU8(files[`xl/${name}.xml`]!),
  )
  expect(book).toContain('name="M_S SHAH_ &lt;all&gt; &amp; राहुल"')
  expect(texts).toContain('M&amp;M &lt;x&gt; ₹</t>')
  expect(texts).toContain('<t xml:space="preserve">Volume </t>')
  expect(sheet).toContain('<c r="E2"><v>48000</v></c>')
  expect(sheet).toMatch(/<c r="G2" s="\d"><v>0<\/v><\/c>/)
  expect(styles).toContain('formatCode="0.00"')
})

test.each([
  ['M/S SHAH', 'M_S SHAH'],
  ["'A' [x]?*:\\", "_A' _x_____"],
  ['x'.repeat(40), 'x'.repeat(31)],
  ['', 'Watchlist'],
])('the sheet of %s is called %s', (name, expected) => expect(sheetName(name)).toBe(expected))
