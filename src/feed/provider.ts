import { clsConstants as c } from '@/core/constants'
import type { HttpService } from '@/core/http'
import { logError } from '@/core/log'
import type { clsTouchlineRequest } from '@/core/records'
import { guardMethods } from '@/core/screen/guard'
import { g } from '@/core/state'
import { clsWCFComm, type QuoteService } from './channel/http-channel'
import { clsWebSocket } from './channel/web-socket'
import { feedState } from './live-state'
import { clsRequestStore, clsResponseStore } from './store'

/**
 * The entry point to the market data: screens publish requests on the bus, and this sends each to the channel that
 * suits the user. The session set-up opens and closes the channels.
 */
export class clsCommunicatorProvider {
  /** Exists for signed-in users other than guests, and for the free stream without a session. */
  BcastComm?: clsWebSocket
  WCFComm?: clsWCFComm
  private isLoaded = false

  constructor(
    readonly objHttpService: Pick<typeof HttpService, 'postJson'>,
    readonly objCDSService: QuoteService,
  ) {
    this.doRequestRegister()
  }

  /** To be called once the user record is complete, and before the first screen asks for prices. */
  loadCommunicator() {
    const http = this.httpChannel()
    const { sessionId, isGuestUser, broadcastSocketUrl } = g.User
    const streams = sessionId ? !isGuestUser : g.FreeStream
    const isNew = streams ? !this.BcastComm : !this.isLoaded
    this.isLoaded = true
    feedState.source = streams ? 'socket' : 'http'
    if (!streams) {
      http.handleAutoRefreshMode()
    } else if (isNew) {
      this.BcastComm = new clsWebSocket()
      this.BcastComm.Initilize(broadcastSocketUrl, c.C_S_CHANNEL_BROADCAST)
    }
    if (!isNew) return
    // Without a session the HTTP channel counts subscriptions too; a new socket must not treat them as sent.
    clsRequestStore.clearStore()
    g.pubsub.publish('FEED_OPENED')
  }

  /** Ends the session's prices. A channel is made for one session and never handed to the next. */
  disConnectBroadcast() {
    this.BcastComm?.deInitilize()
    this.BcastComm = undefined
    this.isLoaded = false
    feedState.source = 'none'
    feedState.socket = 'down'
  }

  /** The last quote of a scrip; its `Scrip` is not set while there has been none. */
  getCachedTouchLineResponse(keyText: string) {
    return clsResponseStore.getTouchLineResponseObject(keyText, true)
  }
  getCachedBestFiveResponse(keyText: string) {
    return clsResponseStore.getBest5ResponseObject(keyText)
  }

  private httpChannel() {
    if (!this.WCFComm) {
      this.WCFComm = new clsWCFComm(this.objHttpService, this.objCDSService)
      this.WCFComm.Initilize(c.C_S_CHANNEL_WCF)
    }
    return this.WCFComm
  }

  /** Where quotes and depth come from; guests have no such channel. */
  private streamingChannel() {
    return g.User.sessionId || g.FreeStream ? this.BcastComm : this.WCFComm
  }

  private requestTouchlines(request: clsTouchlineRequest) {
    const isGuest = !!g.User.sessionId && g.User.isGuestUser
    if (isGuest) request.BypassRequestStore = true
    const channel = isGuest ? this.httpChannel() : this.streamingChannel()
    channel?.handleTouchLineRequest(request)
  }

  doRequestRegister() {
    const bus = g.pubsub
    bus.subscribe('MTLREQ', (request) => this.requestTouchlines(request))
    bus.subscribe('LTLREQ', (request) => {
      const channel = g.User.sessionId && g.User.isGuestUser ? this.WCFComm : this.streamingChannel()
      channel?.handleLTPTouchLineRequest(request)
    })
    bus.subscribe('B5REQ', (request) => this.streamingChannel()?.handleBestFiveRequest(request))
    bus.subscribe('TGLREQ', (request) => {
      if (!g.isCMOTEnabled) this.WCFComm?.handleTopGainerRequest(request)
    })
    bus.subscribe('MASREQ', (request) => {
      if (!g.isCMOTEnabled) this.WCFComm?.handleMostActiveRequest(request)
    })
    bus.subscribe('OEREQ', (order) => this.httpChannel().handleOrderEntryRequest(order))
    bus.subscribe('POSCONVREQ', (conversion) =>
      this.httpChannel().handlePositionConversionRequest(conversion),
    )
    bus.subscribe('MKTSTATUSREQ', () => this.WCFComm?.manualMarketStatusRequest())

    bus.subscribe('SOCKETDISCONNECT', () => {
      if (g.User.sessionId || g.FreeStream) this.BcastComm?.deInitilize()
    })
    bus.subscribe('APPSUSPEND', () => this.suspend())
    bus.subscribe('APPRESUME', () => this.resume())
    bus.subscribe('NW:SWITCH', (isOnline) => {
      if (g.User.OCToken) this.BcastComm?.onNWSwitch(isOnline)
    })
    bus.subscribe('StartAutoRefresh', () => this.WCFComm?.handleAutoRefreshMode())
    bus.subscribe('StopAutoRefresh', () => this.WCFComm?.stopAutoRefreshTimer())
  }

  /** The socket stays open: the server holds back what nobody would see. */
  private suspend() {
    g.isPause = true
    this.BcastComm?.handleAppSuspendRequest()
  }

  private resume() {
    g.isPause = false
    const channel = this.BcastComm
    if (!channel) {
      logError('clsCommunicatorProvider', 'doRequestRegister_PauseResume_1', 'Bcast is undefined.')
    } else if (channel.PellowWS.WsClient?.readyState === WebSocket.OPEN) {
      channel.handleAppResumeRequest()
      g.heartBeatCount++ // counts as a heartbeat: a socket that died meanwhile is noticed sooner
    } else {
      // After a log-off the client is back on this device.
      channel.LogOffReceived = false
      channel.clearObjects()
      channel.handleSocketReconnection()
    }
  }
}
guardMethods(clsCommunicatorProvider.prototype)
