import { clsConstants as c } from '@/core/constants'
import type { Numeric } from '@/market/figures/numbers'

const highestTag = 255
const digitZero = 48
const equals = c.C_S_NAMEVALUE_DELIMITER.charCodeAt(0)
const delimiter = c.C_S_FIELD_DELIMITER.charCodeAt(0)

/**
 * The fields of a quote message, by tag; one that the message lacks is undefined. Quotes come by the thousand, so a
 * message is gone through once, and no text is made of a field that is wanted as a number.
 */
class QuoteFields {
  private message = ''
  /** Where each value begins, 0 when it is missing, and where it ends. */
  private readonly starts = new Int32Array(highestTag + 1)
  private readonly ends = new Int32Array(highestTag + 1)
  /** -1 for values that are more than digits. */
  private readonly numbers = new Float64Array(highestTag + 1)

  read(message: string) {
    const { starts, ends, numbers } = this
    this.message = message
    starts.fill(0)
    let [tag, start, number] = [-1, 0, 0]
    for (let at = 0; at <= message.length; at++) {
      const code = at < message.length ? message.charCodeAt(at) : delimiter
      if (code >= digitZero && code <= digitZero + 9) {
        if (number >= 0) number = number * 10 + code - digitZero
      } else if (code === delimiter) {
        if (tag >= 0 && tag <= highestTag) {
          starts[tag] = start
          ends[tag] = at
          numbers[tag] = at > start ? number : -1
        }
        tag = -1
        start = number = 0
      } else if (code === equals && !start) {
        tag = number
        start = at + 1
        number = 0
      } else {
        number = -1
      }
    }
    return this
  }

  text(tag: string) {
    const start = this.starts[+tag]
    return start ? this.message.slice(start, this.ends[+tag]) : undefined
  }

  /** A number where the value is only digits, else its text. */
  value(tag: string): Numeric | undefined {
    if (!this.starts[+tag]) return undefined
    const number = this.numbers[+tag]!
    return number >= 0 ? number : this.text(tag)
  }
}
export type { QuoteFields }

const fields = new QuoteFields()

/** One table serves all messages: the result is valid only until the next message is read. */
export const quoteFields = (message: string) => fields.read(message)
