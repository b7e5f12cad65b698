import writeXlsxFile, { type Cell } from 'write-excel-file/universal'

type Value = string | number | undefined

/** Numeric text becomes a number cell that shows the same decimals: none, two or four. */
function cellOf(value: Value): Cell {
  const text = String(value ?? '')
  const number = /^-?(?:0|[1-9]\d{0,14})(\.\d\d|\.\d{4})?$/.exec(text)
  if (!number) return text || null
  return { type: Number, value: Number(text), format: number[1] && `0${number[1].replace(/\d/g, '0')}` }
}

/** Replaces the characters that a sheet's name may not contain, and cuts it to the longest allowed. */
export const sheetName = (name: string) =>
  name
    .replace(/[:\\/?*[\]]/g, '_')
    .slice(0, 31)
    .replace(/^'|'$/g, '_') || 'Watchlist'

/** An .xlsx file with one sheet. Each column is as wide as its longest text. */
export async function workbook(name: string, rows: readonly (readonly Value[])[]) {
  const columns = (rows[0] ?? []).map((_, at) => ({
    width: Math.max(...rows.map((row) => String(row[at] ?? '').length)) + 4,
  }))
  const cells = rows.map((row) => row.map(cellOf))
  const file = await writeXlsxFile(cells, { sheet: sheetName(name), columns }).toBlob()
  return new Uint8Array(await file.arrayBuffer())
}
