import '@/platform/network' // the simulated network must replace `WebSocket` before this socket opens
import { clsConstants as c } from '@/core/constants'
import { guardMethods } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { feedState } from '../live-state'
import { clsRequestStore, clsResponseStore } from '../store'
import { clsCommunicator, type Message } from './communicator'
import { dispatch, type Dispatch } from './dispatch'
import { frameOf, FrameReader } from './frames'
import { messagesOf } from './message-texts'
import { socketMessages } from './socket-messages'

type Timer = ReturnType<typeof setTimeout>

/** The wait before the first attempt after a loss, and between attempts when the broker configures none. */
const reconnectMilliseconds = 2000
/** A socket that takes this long to open is replaced, and so is one whose logon has had no response for this long. */
const logonMilliseconds = 15_000
/** Each stream in a row that is damaged within this time of opening doubles the wait before the next connection. */
const soundMilliseconds = 10_000
const longestWaitMilliseconds = 30_000

/** The streaming channel: one web socket to the broadcast server, which it keeps alive and opens again. */
export class clsWebSocket extends clsCommunicator {
  socketUrl = ''
  PellowWS: { WsClient?: WebSocket } = {}
  /** How many heartbeats may go without a response. */
  heartBeatConfigCount = 0
  timerId?: Timer
  /** Attempts since the loss. */
  reconnectCntr = 0
  reconnectTimer?: Timer
  reconnectSocket = true
  /** The server has ended the session, so the socket does not reconnect until the client returns to the app. */
  LogOffReceived = false
  isFirstMktStatusResponse = true
  connectInProgress = false
  private openedAt = 0
  private damagedInARow = 0
  private readonly frames = new FrameReader()
  private readonly handlers: Dispatch = socketMessages(this)

  Initilize(url: string, channelId: string) {
    this.onInitilize()
    this.socketUrl = url
    this.socketChannelId = channelId
    this.keepAliveTimer = settings.heartbeatMilliseconds
    this.heartBeatConfigCount = settings.heartbeatsUnanswered
    this.socketConnect()
  }

  private get isOpen() {
    return this.PellowWS.WsClient?.readyState === WebSocket.OPEN
  }

  // Opening, sending, receiving

  socketConnect() {
    this.PellowWS.WsClient?.close()
    this.forgetSocket()
    this.connectInProgress = true
    try {
      const socket = new WebSocket(this.socketUrl)
      socket.binaryType = 'arraybuffer'
      socket.onopen = () => this.onSocketConnectCompleted()
      socket.onmessage = ({ data }) => this.onSocketDataReceive(data)
      socket.onerror = () => this.onSocketConnectionFailure()
      socket.onclose = () => this.onSocketDisconnected()
      this.PellowWS.WsClient = socket
      this.timerId = setTimeout(() => this.endAttempt(), logonMilliseconds)
    } catch {
      this.onSocketConnectionFailure() // an address that the phone refuses
    }
  }

  onSocketConnectCompleted() {
    this.connectInProgress = false
    this.isSocketConnected = true
    this.openedAt = performance.now()
    g.heartBeatCount = 0
    clearTimeout(this.timerId)
    // Only the logon response cancels this timer, by starting the heartbeat.
    this.timerId = setTimeout(() => this.giveUpSocket(), logonMilliseconds)
    this.handleLoginRequest()
    this.onChannelConnected(this.socketChannelId)
    this.disposeTimer()
    this.reconnectSocket = true
    this.LogOffReceived = false
  }

  handleLoginRequest() {
    this.sendMessage(this.OCParser.createLoginRequest(this.socketChannelId))
  }

  /** What can't be sent is dropped: subscriptions go out again with the next login. */
  override sendMessage(message: Message) {
    const socket = this.PellowWS.WsClient
    if (this.isOpen && typeof message === 'string' && message)
      socket?.send(frameOf(message, this.socketChannelId === c.C_S_CHANNEL_INTERACTIVE))
    g.broadcastState = socket?.readyState ?? -1
  }

  onSocketDataReceive(data: unknown) {
    if (!(data instanceof ArrayBuffer)) return
    g.lastBcastTime = Date.now()
    for (const body of this.frames.read(new Uint8Array(data)))
      for (const message of messagesOf(body)) dispatch(message, this.handlers, this.msgCodeKeyToCheck)
    if (this.frames.isOutOfStep) this.replaceDamagedSocket()
  }

  /** Opening a socket resets the retry count, so that count does not slow down a server that damages every stream. */
  private replaceDamagedSocket() {
    if (performance.now() - this.openedAt > soundMilliseconds) this.damagedInARow = 0
    this.giveUpSocket()
    const wait = reconnectMilliseconds * 2 ** this.damagedInARow++
    this.reconnectAfter(Math.min(wait, longestWaitMilliseconds))
  }

  // Heartbeat

  /** First called when the logon response arrives. */
  startHeartbeat() {
    clearTimeout(this.timerId)
    this.timerId = setTimeout(() => this.sendKeepAlive(), this.keepAliveTimer)
  }

  sendKeepAlive() {
    if (!this.PellowWS.WsClient) return
    if (!this.isOpen) return this.giveUpSocket()
    // The clock may have been set back since. Without heartbeats, old prices would pass for live ones.
    const isSilent = Math.abs(Date.now() - g.lastBcastTime) > this.keepAliveTimer
    if (isSilent && !g.isPause) {
      if (g.heartBeatCount > this.heartBeatConfigCount) return this.giveUpSocket()
      this.sendMessage(this.OCParser.createAppHeartBeatRequest())
      g.heartBeatCount++
    }
    this.startHeartbeat()
  }

  private giveUpSocket() {
    this.PellowWS.WsClient?.close()
    g.heartBeatCount = 0
    this.disposeTimer()
    this.onSocketDisconnected()
  }

  // Loss and reconnection

  onSocketDisconnected() {
    this.forgetSocket()
    this.onChannelDisconnected(this.socketChannelId)
    this.handleSocketReconnection()
  }

  /** Left alone, a connection that hangs would keep the client without prices for minutes. */
  private endAttempt() {
    this.PellowWS.WsClient?.close()
    this.onSocketConnectionFailure()
  }

  onSocketConnectionFailure() {
    this.forgetSocket()
    if (this.socketChannelId === c.C_S_CHANNEL_BROADCAST) g.isBroadcastConnected = false
    if (this.reconnectSocket) this.handleSocketReconnection()
  }

  /** Detaches the socket's handlers and drops its incomplete frame, which must not precede the next socket's bytes. */
  private forgetSocket() {
    const socket = this.PellowWS.WsClient
    if (socket) socket.onopen = socket.onmessage = socket.onerror = socket.onclose = null
    this.PellowWS.WsClient = undefined
    clearTimeout(this.timerId)
    this.isSocketConnected = false
    this.connectInProgress = false
    this.frames.clear()
    feedState.socket = this.LogOffReceived ? 'logged-off' : 'down'
  }

  handleSocketReconnection() {
    const isFirst = this.reconnectCntr === 0
    const between = this.isUsedUp ? longestWaitMilliseconds : settings.feedReconnectionMilliseconds
    this.reconnectAfter((!isFirst && between) || reconnectMilliseconds)
  }

  private reconnectAfter(wait: number) {
    if (this.LogOffReceived) return
    clearTimeout(this.reconnectTimer)
    this.reconnectTimer = setTimeout(() => this.socketReconnectTimer(), wait)
  }

  /**
   * Makes one attempt, unless the device is offline, the app is in the background or the session has expired. When the
   * configured attempts are used up, users without a session go on with HTTP quotes. Clients have no other source of
   * prices, so for them the attempts only become rare.
   */
  socketReconnectTimer() {
    if (!d.NetWorkConnected || g.IsSessionExpiredGateway || g.isPause) return
    const state = this.PellowWS.WsClient?.readyState
    if (this.isSocketConnected && (state === WebSocket.CONNECTING || state === WebSocket.OPEN))
      return this.disposeTimer()
    if (this.connectInProgress) return
    this.reconnectCntr++
    if (this.isUsedUp && !g.User.sessionId) this.giveUp()
    else this.socketConnect()
  }

  /** The attempt after a session check, which has already verified network and session. */
  socketReconnectAfterSessionCheck() {
    this.reconnectCntr++
    if (this.mayTryAgain()) return this.socketConnect()
    this.giveUp()
    if (this.socketChannelId === c.C_S_CHANNEL_INTERACTIVE)
      g.pubsub.publish('StartSessionCheck', this.socketChannelId)
  }

  private get isUsedUp() {
    return settings.feedReconnections !== -1 && !this.mayTryAgain()
  }

  private mayTryAgain() {
    return this.reconnectCntr < (settings.feedReconnections ?? 0)
  }

  private giveUp() {
    this.handleAutoRefresh(this.socketChannelId)
    this.disposeTimer()
    if (this.socketChannelId === c.C_S_CHANNEL_BROADCAST) g.FreeStream = false
  }

  disposeTimer() {
    clearTimeout(this.reconnectTimer)
    this.reconnectCntr = 0
  }

  /** The server has ended the session, mostly because of a login somewhere else. */
  logOff() {
    this.isSocketConnected = false
    this.LogOffReceived = true
    feedState.socket = 'logged-off'
    if (this.isOpen) this.PellowWS.WsClient?.close()
  }

  onNWSwitch(isOnline: boolean) {
    if (!isOnline) this.clearObjects()
    // Reconnecting after a log-off would log off the device that the client uses now.
    else if (!this.LogOffReceived) this.socketReconnectTimer()
  }

  override appSuspend() {
    this.clearObjects()
  }
  override appResume() {
    this.socketReconnectTimer()
  }

  clearObjects() {
    g.isBroadcastConnected = false
    this.disposeTimer()
    const socket = this.PellowWS.WsClient
    this.forgetSocket()
    socket?.close(1000, 'Work complete')
  }

  deInitilize() {
    this.clearObjects()
    clsRequestStore.clearStore()
  }

  freeSocketStatus(isWanted: boolean) {
    g.FreeStream = isWanted && settings.streamsWithoutSession
  }

  getCachedTouchLineResponse(keyText: string) {
    return clsResponseStore.getTouchLineResponseObject(keyText, true)
  }
  getCachedBestFiveResponse(keyText: string) {
    return clsResponseStore.getBest5ResponseObject(keyText)
  }
}
guardMethods(clsWebSocket.prototype)
