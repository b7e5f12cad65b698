import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { operation } from './operation'

type Value = string | number

/** Stands in a message for its own length until the message is complete. */
export const maskMsgLength = '#PACKET_LENGTH#'

export const field = (tag: Value, value: Value) => `${tag}${c.C_S_NAMEVALUE_DELIMITER}${value}`
const joined = (fields: string[]) => fields.join(c.C_S_FIELD_DELIMITER)

const createRequestMessageHeader = (code: Value) => {
  const coded = field(c.C_S_TAG_MSGCODE, code)
  const fields =
    Number(code) === c.C_V_MSGCODES_POSITION_CONVERSION_REQUEST
      ? [
          field(c.C_S_TAG_MSGVERSION, c.C_S_TAG_COMMPROTOCOL),
          coded,
          field(c.C_S_TAG_MSGLENGTH, maskMsgLength),
          field(c.C_S_TAG_MSGTIME, clsTradingMethod.GetCurrentTime()),
        ]
      : [coded]
  return joined([...fields, ''])
}

/** Puts the message's length, its own digits counted, where the message keeps the place for it. */
export function calculateMessageLength(text: string) {
  if (!text.includes(maskMsgLength)) return text
  const rest = text.length - maskMsgLength.length
  const digits = String(text.length).length
  const length = rest + digits
  const exact = String(length).length === digits ? length : rest + String(length).length
  return text.replace(maskMsgLength, String(exact))
}

export const messageText = (code: Value, fields: string[]) =>
  calculateMessageLength(createRequestMessageHeader(code) + joined(fields))

/** A request of the feed: its code, and what its fields are made of. */
export const request = <Given extends unknown[]>(
  name: string,
  code: Value,
  fields: (...given: Given) => string[],
) => operation(name, (...given: Given) => messageText(code, fields(...given)))

// Fields that many requests carry. They are read anew each time: the session may have changed.
export const session = () => field(c.C_S_TAG_SESSIONID, g.User.OCToken)
export const tenant = () => field(c.C_V_TAG_TENANTID, g.ComId)
export const template = () => field(c.C_V_TAG_SI_TEMPLATEID, g.User.SITemplateId)
