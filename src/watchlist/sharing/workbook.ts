import { strToU8, zipSync } from 'fflate'

type Cell = string | number | undefined

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
const escaped = (text: string) =>
  text.replace(/[\0-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff]/g, '').replace(/[&<>"]/g, (sign) => escapes[sign]!)

/** Numbers keep the decimals that their text has: none, two or four. */
const formats = [0, 2, 164]

/** "A1" for the first cell; up to 26 columns. The standard does without addresses, but not every reader does. */
const address = (column: number, row: number) => `${String.fromCharCode(65 + column)}${row + 1}`

function cell(value: Cell, at: string) {
  const text = String(value ?? '')
  const decimals = /^-?(?:0|[1-9]\d{0,14})(?:\.(\d\d|\d{4}))?$/.exec(text)
  if (decimals) return `<c r="${at}" s="${(decimals[1]?.length ?? 0) / 2}"><v>${text}</v></c>`
  return text && `<c r="${at}" t="inlineStr"><is><t xml:space="preserve">${escaped(text)}</t></is></c>`
}

type Rows = readonly (readonly Cell[])[]

/** Each column is as wide as its longest text. */
function sheet(rows: Rows) {
  const widths = (rows[0] ?? []).map((_, at) => Math.max(...rows.map((row) => String(row[at] ?? '').length)))
  const columns = widths.map(
    (width, at) => `<col min="${at + 1}" max="${at + 1}" width="${width + 4}" customWidth="1"/>`,
  )
  const lines = rows.map(
    (row, y) => `<row r="${y + 1}">${row.map((value, x) => cell(value, address(x, y))).join('')}</row>`,
  )
  return `<dimension ref="A1:${address(widths.length - 1, rows.length - 1)}"/><cols>${columns.join('')}</cols><sheetData>${lines.join('')}</sheetData>`
}

const plain = 'fontId="0" fillId="0" borderId="0"'
/** Readers expect a font, the two built-in fills and the style "Normal", used or not. */
const styles = [
  '<numFmts count="1"><numFmt numFmtId="164" formatCode="0.0000"/></numFmts>',
  '<fonts count="1"><font><sz val="11"/><name val="Calibri"/></font></fonts>',
  '<fills count="2"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill></fills>',
  '<borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders>',
  `<cellStyleXfs count="1"><xf numFmtId="0" ${plain}/></cellStyleXfs>`,
  `<cellXfs count="${formats.length}">`,
  ...formats.map((id) => `<xf numFmtId="${id}" ${plain} xfId="0" applyNumberFormat="1"/>`),
  '</cellXfs><cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles>',
].join('')

/** What a sheet may not be called is left out of its name. */
export const sheetName = (name: string) =>
  name
    .replace(/[:\\/?*[\]]/g, '_')
    .slice(0, 31)
    .replace(/^'|'$/g, '_') || 'Watchlist'

const head = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n'
const office = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
const main = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'
const parts = 'http://schemas.openxmlformats.org/package/2006'
const type = 'application/vnd.openxmlformats-officedocument.spreadsheetml'
const relations = (...links: [kind: string, file: string][]) =>
  `<Relationships xmlns="${parts}/relationships">${links
    .map(([kind, file], at) => `<Relationship Id="r${at + 1}" Type="${office}/${kind}" Target="${file}"/>`)
    .join('')}</Relationships>`

/** A workbook with one sheet, as an Office Open XML file. */
export function workbook(name: string, rows: Rows): Uint8Array<ArrayBuffer> {
  const files: Record<string, string> = {
    '[Content_Types].xml': `<Types xmlns="${parts}/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/><Override PartName="/xl/workbook.xml" ContentType="${type}.sheet.main+xml"/><Override PartName="/xl/worksheets/sheet1.xml" ContentType="${type}.worksheet+xml"/><Override PartName="/xl/styles.xml" ContentType="${type}.styles+xml"/></Types>`,
    '_rels/.rels': relations(['officeDocument', 'xl/workbook.xml']),
    'xl/_rels/workbook.xml.rels': relations(['worksheet', 'worksheets/sheet1.xml'], ['styles', 'styles.xml']),
    'xl/workbook.xml': `<workbook xmlns="${main}" xmlns:r="${office}"><sheets><sheet name="${escaped(sheetName(name))}" sheetId="1" r:id="r1"/></sheets></workbook>`,
    'xl/styles.xml': `<styleSheet xmlns="${main}">${styles}</styleSheet>`,
    'xl/worksheets/sheet1.xml': `<worksheet xmlns="${main}">${sheet(rows)}</worksheet>`,
  }
  return zipSync(
    Object.fromEntries(Object.entries(files).map(([path, text]) => [path, strToU8(head + text)])),
  )
}
