import { clsConstants as c } from '@/core/constants'

const highestTag = 255
const digitZero = 48
const equals = c.C_S_NAMEVALUE_DELIMITER.charCodeAt(0) - digitZero

/** By tag; a field that the message lacks is undefined. */
export type QuoteFields = readonly (string | undefined)[]
const fields = new Array<string | undefined>(highestTag + 1).fill(undefined)

/** The fields of a quote message. One table serves them all: what it answers holds until the next message is read. */
export function quoteFields(message: string): QuoteFields {
  fields.fill(undefined)
  for (let start = 0, end; start < message.length; start = end + 1) {
    end = message.indexOf(c.C_S_FIELD_DELIMITER, start)
    if (end < 0) end = message.length
    let tag = 0
    let at = start
    let digit = message.charCodeAt(at) - digitZero
    while (digit >= 0 && digit <= 9) {
      tag = tag * 10 + digit
      digit = message.charCodeAt(++at) - digitZero
    }
    if (digit === equals && at < end && tag <= highestTag) fields[tag] = message.slice(at + 1, end)
  }
  return fields
}
