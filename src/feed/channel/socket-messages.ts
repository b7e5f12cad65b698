import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { feedState } from '../live-state'
import { clsParser } from '../parser'
import { clsMarketStatusResponse, clsOnlineMessage } from '../records'
import { clsResponseStore, SendMessageToUI } from '../store'
import { commonMessages, type Dispatch } from './dispatch'
import type { clsWebSocket } from './web-socket'

/** The start of the market status that the server appends to its logon response. */
const statusStart = c.C_S_TAG_MSGVERSION + c.C_S_NAMEVALUE_DELIMITER + c.C_S_TAG_COMMPROTOCOL
const firstStatusLater = 5000

function marketStatus(text: string) {
  const status = new clsMarketStatusResponse()
  status.ResponseString = text
  status.ResponseFlag = String(c.C_S_STREAMING_MODE)
  return status
}

/**
 * The first status is delayed because it arrives while the first screen is still being built. It never comes after a
 * later one, which it would undo.
 */
function statusMessages(channel: clsWebSocket): Dispatch {
  let delayed: string[] = []
  const publish = () => {
    for (const message of delayed) SendMessageToUI('MKTSTATUSRES', marketStatus(message))
    delayed = []
  }
  return {
    [c.C_V_MSGCODES_MARKETSTATUS_REPONSE](message) {
      delayed.push(message)
      if (channel.isFirstMktStatusResponse) setTimeout(publish, firstStatusLater)
      else publish()
      channel.isFirstMktStatusResponse = false
    },
  }
}

/** All messages of the streaming channel: the common ones, and those about the connection itself. */
export const socketMessages = (channel: clsWebSocket): Dispatch => ({
  ...commonMessages,
  ...statusMessages(channel),

  [c.C_S_MSGCODE_SOCKETLOGONRESPONSE](message) {
    const logon = clsParser.processLogonResponse(message, channel.socketChannelId)
    clsResponseStore.SendOnlineResponse(logon)
    // A refused logon gives an empty notice.
    if (logon?.MsgCode) feedState.socket = 'streaming'
    channel.startHeartbeat()
    const [, status] = message.split(c.C_S_FIELD_DELIMITER + statusStart)
    if (status !== undefined) SendMessageToUI('MKTSTATUSRES', marketStatus(statusStart + status))
  },

  [c.C_S_MSGCODE_LOGOFF_RESPONSE](message) {
    if (channel.LogOffReceived) return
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
