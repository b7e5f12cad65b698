import { faults } from '@/core/screen/guard'
import type { Numeric } from '@/market/figures/numbers'

// Servers leave fields out, send null, or send a text for a number. What a record promises is therefore written with
// these kinds: they read a reply, and its TypeScript type follows from them. A kind never throws.

export type Kind<Value> = (value: unknown) => Value
/** What a kind makes: `type Order = Read<typeof order>`. */
export type Read<K> = K extends Kind<infer Value> ? Value : never

/** A name, date, code or number that nobody calculates with; "" when it is missing, for which gateways also write "NA". */
export const text: Kind<string> = (value) => {
  if (typeof value === 'number') return String(value)
  return typeof value === 'string' && value !== 'NA' ? value : ''
}

/** A name that may be "NA": one that somebody has typed, such as a list's, or a share's series. "" when it is missing. */
export const typed: Kind<string> = (value) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

/** A token as it came, text or number; "" when it is missing. */
export const token: Kind<Numeric> = (value) => (typeof value === 'number' ? value : text(value))

/** A number that names something, such as a segment; 0, which names nothing, when it is missing. */
export const id: Kind<number> = (value) => Number(token(value)) || 0

const isFigure = (value: unknown): value is Numeric =>
  typeof value === 'number' || (typeof value === 'string' && !!value.trim() && Number.isFinite(Number(value)))

/** A price or an amount as it came, text or number. Undefined when it is missing: it is then unknown, not 0. */
export const amount: Kind<Numeric | undefined> = (value) => (isFigure(value) ? value : undefined)

/** A quantity or any other number to calculate with. Undefined when it is missing: it is then unknown, not 0. */
export const count: Kind<number | undefined> = (value) => (isFigure(value) ? Number(value) : undefined)

/** False when it is missing, so word a flag that allows something as a permission. */
export const flag: Kind<boolean> = (value) => ['true', '1'].includes(String(value).toLowerCase())

/** One of a few texts by which the app decides; undefined for any other. */
export const oneOf =
  <const Text extends string>(...texts: Text[]): Kind<Text | undefined> =>
  (value) =>
    texts.find((one) => one === value)

type Fields = Record<string, Kind<unknown>>
type RecordOf<F extends Fields> = { [Name in keyof F]: Read<F[Name]> }

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** A record with at least these fields. A missing one comes with all its fields missing. */
export function record<F extends Fields>(fields: F): Kind<RecordOf<F>> {
  const kinds = Object.entries(fields)
  return (value) => {
    const read: Record<string, unknown> = isRecord(value) ? { ...value } : {}
    for (const [name, kind] of kinds) read[name] = kind(read[name])
    return read as RecordOf<F>
  }
}

/** A list of texts, such as codes; empty when it is missing. Empty ones are left out. */
export const texts: Kind<string[]> = (value) => (Array.isArray(value) ? value.map(text).filter(Boolean) : [])

/** A record with a value for each of any names, such as exchanges; empty when it is missing. */
export const named =
  <Value>(kind: Kind<Value>): Kind<Record<string, Value>> =>
  (value) =>
    Object.fromEntries(Object.entries(isRecord(value) ? value : {}).map(([name, one]) => [name, kind(one)]))

/** For what may rightly be absent, where that means something of its own; "-" is how one server writes it. */
export const maybe =
  <Value>(kind: Kind<Value>): Kind<Value | undefined> =>
  (value) =>
    value == null || value === '' || value === '-' ? undefined : kind(value)

const reported = new Set<string>()

/** A list; empty when it is missing. Entries that are no records are left out, and reported once. */
export const rows =
  <Row>(row: Kind<Row>): Kind<Row[]> =>
  (value) => {
    const entries: unknown[] = Array.isArray(value) ? value : []
    const records = entries.filter(isRecord)
    const names = Object.keys(records[0] ?? {}).join()
    if (records.length < entries.length && !reported.has(names)) {
      reported.add(names)
      const error = `A list has entries that are no records. Others have ${names || 'no fields'}`
      faults.report({ cls: 'Kinds', method: 'rows', error })
    }
    return records.map(row)
  }

/** A record of which these fields are not missing. */
export type Known<Row, Name extends keyof Row> = Row & { [N in Name]-?: NonNullable<Row[N]> }

/** Whether none of these fields is missing; for the type check too. What moves money asks this first. */
export const knows = <Row extends object, Name extends keyof Row>(
  row: Row,
  ...names: Name[]
): row is Known<Row, Name> => names.every((name) => row[name] !== undefined && row[name] !== '')
