import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { clsParser } from '../parser'
import { clsMarketStatusResponse, clsOnlineMessage } from '../records'
import { clsResponseStore, SendMessageToUI } from '../store'
import { commonMessages, type Dispatch } from './dispatch'
import type { clsWebSocket } from './web-socket'

/** How the market status begins that the server appends to its answer to the login. */
const statusStart = c.C_S_TAG_MSGVERSION + c.C_S_NAMEVALUE_DELIMITER + c.C_S_TAG_COMMPROTOCOL
const firstStatusLater = 5000

function marketStatus(text: string) {
  const status = new clsMarketStatusResponse()
  status.ResponseString = text
  status.ResponseFlag = String(c.C_S_STREAMING_MODE)
  return status
}

/** All messages of the streaming channel: the common ones, and those about the connection itself. */
export const socketMessages = (channel: clsWebSocket): Dispatch => ({
  ...commonMessages,

  [c.C_S_MSGCODE_SOCKETLOGONRESPONSE](message) {
    clsResponseStore.SendOnlineResponse(clsParser.processLogonResponse(message, channel.socketChannelId))
    channel.startHeartbeat()
    const [, status] = message.split(c.C_S_FIELD_DELIMITER + statusStart)
    if (status !== undefined) SendMessageToUI('MKTSTATUSRES', marketStatus(statusStart + status))
  },

  /** The first one comes while the first screen is still being built. */
  [c.C_V_MSGCODES_MARKETSTATUS_REPONSE](message) {
    const publish = () => SendMessageToUI('MKTSTATUSRES', marketStatus(message))
    if (channel.isFirstMktStatusResponse) setTimeout(publish, firstStatusLater)
    else publish()
    channel.isFirstMktStatusResponse = false
  },

  [c.C_S_MSGCODE_LOGOFF_RESPONSE](message) {
    channel.logOff()
    const notice = new clsOnlineMessage()
    notice.MsgData = clsTradingMethod.FindValue(message, c.C_S_TAG_ALERTERRORCODE)
    notice.MsgCode = c.C_S_MSGCODE_LOGOFF_RESPONSE
    SendMessageToUI('OLRES', notice)
  },

  [c.C_S_MSGCODE_APP_HEARTBEAT_RESPONSE]() {
    g.heartBeatCount = 0
  },
})
