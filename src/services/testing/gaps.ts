// One thing missing or odd in a record or a reply, as real gateways send them.

export type Json = null | string | number | boolean | Json[] | { [name: string]: Json }
export type Path = (string | number)[]
export interface Gap {
  /** "data[0].net_quantity is null" */
  name: string
  path: Path
  /** Undefined takes the field away. */
  value: Json | undefined
}

/** "NA" is a series like any other. */
const isSeries = (name: string | number) => /^_?series$/i.test(String(name))

/** Every field below `value` missing, null, "NA" and a record. Of a list only the first row is changed. */
export function gapsIn(value: Json, path: Path = []): Gap[] {
  if (!value || typeof value !== 'object') return []
  const fields = Array.isArray(value) ? value.slice(0, 1).entries() : Object.entries(value)
  return [...fields].flatMap(([name, field]) => {
    const at = [...path, name]
    const own = (text: string, odd: Json | undefined) => ({
      name: `${at.join('.')} ${text}`,
      path: at,
      value: odd,
    })
    const gaps = [own('is null', null), own('is a record', { odd: true })]
    if (!isSeries(name)) gaps.push(own('is "NA"', 'NA'))
    if (!Array.isArray(value)) gaps.push(own('is missing', undefined))
    return [...gaps, ...gapsIn(field, at)]
  })
}

export const at = (value: unknown, path: Path) =>
  path.reduce<unknown>((part, name) => (part as Record<string, unknown> | undefined)?.[name], value)

export function put(body: Json, { path, value }: Gap) {
  const owner = at(body, path.slice(0, -1)) as Record<string, unknown>
  const name = path.at(-1)!
  if (value === undefined) delete owner[name]
  else owner[name] = value
}

/** Copies of a record, each with one gap. */
export const withGaps = <Row extends object>(row: Row) =>
  gapsIn(row as Json).map((gap) => {
    const copy = structuredClone(row)
    put(copy as Json, gap)
    return [gap.name, copy] as const
  })
