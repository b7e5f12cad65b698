import { clsConstants as c } from '@/core/constants'
import { Dictionary } from '@/core/dictionary'
import { g } from '@/core/state'
import type { Numeric } from './figures/numbers'
import { convertToDate } from './second-counts'

/** The fields of a feed message by tag; of fields with the same tag the last one counts. */
export const LookUp = (message: string | null | undefined) => fieldsByTag(message, c.C_S_FIELD_DELIMITER)

/** The same for one record of a list field. */
export const RecordDelimitLookUp = (record: string | null | undefined) =>
  fieldsByTag(record, c.C_S_RECORD_DELIMITER)

function fieldsByTag(text: string | null | undefined, delimiter: string) {
  const fields = new Dictionary<string>()
  if (text == null) return fields
  for (const field of text.split(delimiter)) {
    if (field === 'undefined') continue
    // A tag without a value reads as null, like one that is not there.
    const [tag, value] = field.split(c.C_S_NAMEVALUE_DELIMITER) as [string, string]
    fields.Add(tag, value)
  }
  return fields
}

/** The value of the first field with a tag, up to the next field; "" when there is none. */
export function FindValue(message: string, tag: Numeric) {
  const start = tag + c.C_S_NAMEVALUE_DELIMITER
  return (
    message
      .split(c.C_S_FIELD_DELIMITER)
      .find((field) => field.startsWith(start))
      ?.slice(start.length) ?? ''
  )
}

/** Takes the delimiter off the end of a message, so that no empty field follows the last one. */
export const RemoveFieldDelimiter = (message: string) =>
  message.endsWith(c.C_S_FIELD_DELIMITER) ? message.slice(0, -c.C_S_FIELD_DELIMITER.length) : message

const timeOfFeed = 'yyyy-MM-dd HHmmss'

/** The phone's time as the feed's messages carry theirs: "2024-06-27 101530". */
export const GetCurrentTime = () => g.dateFormatter.format(new Date(), timeOfFeed)

/** The time of a binary touchline, in seconds since 1980, as text touchlines carry it: "2024-06-27 101530". */
export const getDateTime = (seconds: Numeric) => convertToDate(seconds, timeOfFeed)

/** The prices between which a scrip's orders are executed, which come ready for show: "95.00-105.00", or "". */
export const ParseTER = (_segment: Numeric, range: string | null | undefined) => range ?? ''

/** A text for the user from a feed field, which may still have its tag in front. */
export const getErrorMsg = (text: string | null | undefined) => (text ?? '').replace(/^\d+=/, '')

/** The exchange's time as it is shown: no difference to the phone's clock is known. */
export const AddOCDiffToOCTime = (time: string) => time

export const Trim = (text: string) => text.trim()
