import { clsConstants as c } from '@/core/constants'

type Value = string | number
/** A tag and its value. Left out when the value is undefined. */
export type Field = readonly [tag: Value, value: Value | undefined]

const written = (fields: readonly Field[], between: string) =>
  fields
    .filter(([, value]) => value !== undefined)
    .map(([tag, value]) => `${tag}${c.C_S_NAMEVALUE_DELIMITER}${value}`)
    .join(between)

/** Fields one after the other, as the body of a message. */
export const fieldsText = (fields: readonly Field[]): string => written(fields, c.C_S_FIELD_DELIMITER)

/** Fields that together are one row of a list. */
export const record = (fields: readonly Field[]): string => written(fields, c.C_S_RECORD_DELIMITER)

/** A row carries its tags itself. */
const rowTexts = (rows: readonly string[]) => rows.map((row) => c.C_S_FIELD_DELIMITER + row).join('')

/**
 * One message of the server. The message code is never its first field: readers know a message by the delimiter in
 * front of the code.
 */
export const message = (
  code: Value,
  time: string,
  fields: readonly Field[],
  rows: readonly string[] = [],
): string =>
  fieldsText([[c.C_S_TAG_MSGTIME, time], [c.C_S_TAG_MSGCODE, code], ...fields]) +
  rowTexts(rows) +
  c.C_S_FIELD_DELIMITER

/** Free text may hold the signs that hold a message together. */
export const escaped = (text: string): string => text.replaceAll('|', '/~^').replaceAll('=', '@^')

/** A request of the app: single fields by tag, and the scrips that it lists. */
export interface Request {
  code: string
  fields: ReadonlyMap<string, string>
  scrips: readonly { segment: number; token: string }[]
}

export function readRequest(text: string): Request {
  const fields = new Map<string, string>()
  const scrips: Request['scrips'][number][] = []
  for (const field of text.split(c.C_S_FIELD_DELIMITER)) {
    const parts = field.split(c.C_S_RECORD_DELIMITER).map(tagAndValue)
    const [first, second] = parts
    if (first && second && first[0] === c.C_S_TAG_MKTSEGID && second[0] === c.C_S_TAG_SCRIPTOKEN)
      scrips.push({ segment: Number(first[1]), token: second[1] })
    else if (field) fields.set(...tagAndValue(field))
  }
  return { code: fields.get(c.C_S_TAG_MSGCODE) ?? '', fields, scrips }
}

function tagAndValue(field: string): [tag: string, value: string] {
  const at = field.indexOf(c.C_S_NAMEVALUE_DELIMITER)
  return at < 0 ? [field, ''] : [field.slice(0, at), field.slice(at + 1)]
}
