import { clsConstants as c } from '@/core/constants'
import type { Topics } from '@/core/events'
import { clsTradingMethod } from '@/market'
import { clsParser } from '../parser'
import { binaryMark } from '../parser/binary-touchlines'
import type { clsOnlineMessage } from '../records'
import { clsResponseStore, SendMessageToUI } from '../store'

/** Handles the messages of one code. */
export type Handler = (message: string) => void
export type Dispatch = Record<string | number, Handler>

/** Reads a record and publishes it, when there is one. */
export const published =
  <T extends keyof Topics>(topic: T, read: (message: string) => Topics[T] | undefined): Handler =>
  (message) => {
    const record = read(message)
    if (record) SendMessageToUI<keyof Topics>(topic, record as never)
  }

const notice =
  (read: (message: string) => clsOnlineMessage | undefined): Handler =>
  (message) =>
    clsResponseStore.SendOnlineResponse(read(message))
const orderNotice = (kind: number) => notice((message) => clsParser.processOrdResp(message, kind))

/** Quotes, lists and notices mean the same whichever socket brings them. */
export const commonMessages: Dispatch = {
  [c.C_S_MSGCODE_MULTIPLE_TOUCHLINE_RESPONSE]: published('MTLRES', clsParser.processMultiTouchLineResponse),
  [c.C_S_MSGCODE_LTP_MULTIPLE_TOUCHLINE_RESPONSE]: published(
    'MTLRES',
    clsParser.processLTPMultiTouchLineResponse,
  ),
  [c.C_S_MSGCODE_MTL_MULTIPLE_TOUCHLINE_RESPONSE]: published('MTLRES', clsParser.processMultiMTLResponse),
  [c.C_S_MSGCODE_BESTFIVE_RESPONSE]: published('B5RES', clsParser.processBestFiveResponse),
  [c.C_S_TAG_TRADE_EXECUTION_RANGE_RESPONSE]: published('TERRES', clsParser.processTERResponse),
  [c.C_S_MSGCODE_MOSTACTIVE_RESPONSE]: published('MASRES', clsParser.processMostActiveResponse),
  [c.C_S_MSGCODE_TOPGAINERSLOSERS_RESPONSE]: published('TGLRES', clsParser.processTopGainerResponse),
  [c.C_S_MSGCODES_NEWS_RESPONSE]: published('NEWSRES', clsParser.processNewsResponse),
  [c.C_S_MSGCODE_INDEX_DETAILS_RESPONSE]: published('INDEXDETAILSRES', clsParser.processIndexDetailsResponse),
  [c.C_S_MSGCODE_INDEX_SUBSCRIPTION_RESPONSE]: published('INDEXINFORES', clsParser.processIndexInfoResponse),

  [c.C_V_MSGCODES_ADMINMESSAGE]: notice(clsParser.processAlerts),
  [c.C_V_MSGCODES_ORDER_ACKNOWLEDGEMENT]: notice(clsParser.processOrderAck),
  [c.C_V_MSGCODES_BRACKETORDER_ORDER_ACKNOWLEDGEMENT]: notice(clsParser.processOrderAck),
  [c.C_V_MSGCODES_ORDER_RESPONSE]: orderNotice(2),
  [c.C_V_MSGCODES_BRACKETORDER_ORDER_RESPONSE]: orderNotice(2),
  [c.C_V_MSGCODES_TRADE_RESPONSE]: orderNotice(3),
  [c.C_V_MSGCODES_SLTRIGGER_RESPONSE]: orderNotice(6),
  [c.C_V_MSGCODES_POSITION_CONVERSION_ACK]: notice(clsParser.processPosConvResp),
  [c.C_V_MSGCODES_POSITION_CONVERSION_RESPONSE]: notice(clsParser.processPosConvResp),
}

/** Calls the handler for a message's code. A message without a code, or with an unknown one, is ignored. */
export function dispatch(message: string, handlers: Dispatch, codeKey: string) {
  const at = message.indexOf(codeKey)
  if (at < 0) return
  const start = at + codeKey.length
  const end = message.indexOf(c.C_S_FIELD_DELIMITER, start)
  const code = end < 0 ? message.slice(start) : message.slice(start, end)
  // The code comes from the network, and may name an inherited property such as "__proto__".
  if (!Object.hasOwn(handlers, code)) return
  // The last byte of a binary touchline may look like a delimiter.
  const isBinary = message.includes(binaryMark)
  handlers[code]!(isBinary ? message : clsTradingMethod.RemoveFieldDelimiter(message))
}
