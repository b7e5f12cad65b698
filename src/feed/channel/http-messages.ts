/*
 * Routes a reply of the HTTP gateway, found by its message code, to what publishes it. Quotes go
 * as text to handlers that the streaming channel uses too, either as a whole or split into single
 * messages first. Market status and order replies become notices here: one is rebuilt from a table
 * into broadcast text, the other carries the value of one tag.
 */
import { clsConstants as c } from '@/core/constants'
import { clsTradingMethod } from '@/market'
import { clsParser } from '../parser'
import { clsMarketStatusResponse, clsOnlineMessage } from '../records'
import { SendMessageToUI } from '../store'
import { commonMessages, published, type Handler } from './dispatch'
import { marketStatusText, type MarketStatusReply } from './market-status'

/** A reply of the gateway in the feed's own language. */
export interface HttpReply extends MarketStatusReply {
  ResponseString: string
}

/**
 * The handler may be undefined, as a lookup in `commonMessages` can be; the reply is then dropped.
 */
const whole =
  (handle: Handler | undefined) =>
  ({ ResponseString }: HttpReply) =>
    handle?.(ResponseString)

/** Several messages in one reply. */
const each =
  (handle: Handler | undefined) =>
  ({ ResponseString }: HttpReply) =>
    ResponseString.split(c.C_S_MULTIRESP_DELIMITER)
      .filter(Boolean)
      .forEach((message) => handle?.(message))

/** By message code. */
export const httpMessages: Record<string, (reply: HttpReply) => void> = {
  [c.C_V_MSGCODES_MARKETSTATUS_REPONSE](reply) {
    const status = new clsMarketStatusResponse()
    status.ResponseString = marketStatusText(reply)
    // Marks the status as fetched; the streaming channel fills the same record with
    // `C_S_STREAMING_MODE` and publishes it under the same topic.
    status.ResponseFlag = String(c.C_S_REFRESH_MODE)
    SendMessageToUI('MKTSTATUSRES', status)
  },
  [c.C_V_MSGCODES_ORDERENTRYMODIFYCANCEL_REQUEST]({ ResponseString }) {
    const notice = new clsOnlineMessage()
    notice.MsgCode = c.C_V_MSGCODES_ORDERENTRYMODIFYCANCEL_REQUEST
    notice.MsgData = clsTradingMethod.FindValue(ResponseString, c.C_V_TAG_ORDERSUBMITSTATUS)
    notice.MsgCategory = c.C_S_MSGCAT_ACK
    SendMessageToUI('OLRES', notice)
  },
  [c.C_S_MSGCODE_MULTIPLE_TOUCHLINE_RESPONSE]: each(
    commonMessages[c.C_S_MSGCODE_MULTIPLE_TOUCHLINE_RESPONSE],
  ),
  [c.C_S_MSGCODE_INDEX_SUBSCRIPTION_RESPONSE]: each(
    commonMessages[c.C_S_MSGCODE_INDEX_SUBSCRIPTION_RESPONSE],
  ),
  [c.C_S_MSGCODE_LTP_MULTIPLE_TOUCHLINE_RESPONSE]: whole(
    commonMessages[c.C_S_MSGCODE_LTP_MULTIPLE_TOUCHLINE_RESPONSE],
  ),
  [c.C_S_MSGCODE_BESTFIVE_RESPONSE]: whole(commonMessages[c.C_S_MSGCODE_BESTFIVE_RESPONSE]),
  [c.C_V_MSGCODES_TOPGAINERSLOSERSRESPONSENEW]: whole(
    published('TGLRES', clsParser.processTopGainerResponse),
  ),
  [c.C_V_MSGCODES_MOSTACTIVERESPONSENEW]: whole(published('MASRES', clsParser.processMostActiveResponse)),
}
