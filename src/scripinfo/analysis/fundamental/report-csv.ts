export interface ReportRow {
  ColumnName: string
  year1: string
  year2: string
  year3: string
}

const columns = ['ColumnName', 'year1', 'year2', 'year3'] as const

/** Amounts are grouped with commas, and names may hold anything. */
const quoted = (text = '') => (/[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text)

/** A spreadsheet would run a name that begins like a formula; behind an apostrophe it is text. */
const plainName = (name: string) => (/^\s*[=+\-@]/.test(name) ? `'${name}` : name)

export function ConvertToCSV(rows: readonly ReportRow[]) {
  const lines = rows
    .map((row) => ({ ...row, ColumnName: plainName(row.ColumnName) }))
    .map((row, at) => [String(at + 1), ...columns.map((name) => quoted(row[name]))].join())
  return [`S.No, ${columns.join(', ')}`, ...lines].map((line) => `${line}\r\n`).join('')
}
