import { clsConstants as c } from '@/core/constants'
import type { clsBestFiveRequest, clsScripKey, clsTouchlineRequest } from '@/core/records'
import { guardMethods } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { clsParser } from '../parser'
import type { IndexDetailsRequest, MarketListRequest } from '../parser/statistics-requests'
import { clsOnlineMessage } from '../records'
import { clsRequestStore, clsResponseStore, SendMessageToUI } from '../store'

/** What the socket sends; the HTTP channel takes scrips as a list. */
export type Message = string | clsScripKey[] | undefined

const missing = (method: string) => new Error(`Derive Class must implement this method: ${method}`)

/** What both channels to the market data share: from the screens' wishes to requests, and back after a loss. */
export class clsCommunicator {
  /** So many scrips go into one request; all of them when it is 0. */
  scripBatchCount = 0
  socketChannelId = ''
  isSocketConnected = false
  /** How the field with a message's code begins. */
  msgCodeKeyToCheck = ''
  /** Milliseconds between two looks at the connection. */
  keepAliveTimer = 0
  OCParser = clsParser

  sendMessage(_message: Message) {
    throw missing('sendMessage')
  }
  appSuspend() {
    throw missing('appSuspend')
  }
  appResume() {
    throw missing('appResume')
  }
  manualMarketStatusRequest() {
    throw missing('manualMarketStatusRequest!!')
  }

  onInitilize() {
    this.scripBatchCount = settings.scripsPerRequest
    this.msgCodeKeyToCheck = c.C_S_FIELD_DELIMITER + c.C_S_TAG_MSGCODE + c.C_S_NAMEVALUE_DELIMITER
  }

  onChannelConnected(channelId: string) {
    this.loginCompleted(channelId)
  }

  /** Everything that the screens hold goes out again, right behind the login. */
  loginCompleted(channelId: string) {
    if (channelId !== c.C_S_CHANNEL_BROADCAST) return
    g.isBroadcastConnected = true
    this.sendAllAgain()
    if (g.isPause) this.handleAppSuspendRequest()
  }

  protected sendAllAgain() {
    this.handleLTPTouchLineRequest(clsRequestStore.getLTPTouchLineRequest(c.ADD))
    this.handleTouchLineRequest(clsRequestStore.getTouchLineRequest(c.ADD))
    clsRequestStore.getBest5Requests(c.ADD).forEach((request) => this.handleBestFiveRequest(request))
  }

  onChannelDisconnected(channelId: string) {
    const isBroadcast = channelId === c.C_S_CHANNEL_BROADCAST
    if (isBroadcast) g.isBroadcastConnected = false
    this.sendCommunicatorResponse(g.dMsgMaster.getItem(isBroadcast ? 'KXQT101' : 'KXQT100') ?? '')
  }

  sendCommunicatorResponse(text: string) {
    const notice = Object.assign(new clsOnlineMessage(), {
      MsgData: text,
      MsgCategory: c.C_S_MSGCAT_ACK,
      MsgTime: clsTradingMethod.GetCurrentTime(),
      OrderSide: c.C_S_MSGCAT_LOGIN,
    })
    clsResponseStore.SendOnlineResponse(notice)
  }

  handleTouchLineRequest(request: clsTouchlineRequest) {
    const { OperationType, ScripList, FullLtpReq } = request
    const scrips = request.BypassRequestStore
      ? ScripList
      : clsRequestStore.getTouchLineScripList(OperationType, ScripList)
    this.sendInBatches(OperationType, scrips, (batch) =>
      this.OCParser.createTouchLineRequest(OperationType, batch, FullLtpReq),
    )
  }

  handleLTPTouchLineRequest(request: clsTouchlineRequest) {
    const { OperationType, ScripList } = request
    const scrips = request.BypassRequestStore
      ? ScripList
      : clsRequestStore.getLTPTouchLineScripList(OperationType, ScripList)
    this.sendInBatches(OperationType, scrips, (batch) =>
      this.OCParser.createLTPTouchLineRequest(OperationType, batch),
    )
  }

  private sendInBatches(
    operation: number,
    scrips: clsScripKey[],
    createMessage: (batch: clsScripKey[]) => Message,
  ) {
    // HTTP quotes are fetched once; there is nothing to end.
    if (operation === c.REMOVE && this.socketChannelId === c.C_S_CHANNEL_WCF) return
    const size = this.scripBatchCount > 0 ? this.scripBatchCount : scrips.length
    for (let at = 0; at < scrips.length; at += size)
      this.sendMessage(createMessage(scrips.slice(at, at + size)))
  }

  handleBestFiveRequest(request: clsBestFiveRequest | undefined) {
    if (!request?.Scrip) return
    const { OperationType, ByPassRequestStore, Scrip } = request
    const decision = ByPassRequestStore
      ? c.ADD
      : clsRequestStore.getBest5ScripList(OperationType, Scrip.scripDet)
    if (decision === c.ADD) this.sendMessage(this.OCParser.createBestFiveRequest(request))
    else if (OperationType === c.ADD) this.broadcastOldBest5Response(request)
  }

  /** A second screen that wants a depth doesn't wait for the next change. */
  broadcastOldBest5Response({ Scrip }: clsBestFiveRequest) {
    const keyText = Scrip.scripDet.toString()
    const depth = clsResponseStore.getBest5ResponseObject(keyText)
    const range = clsResponseStore.getTERResponseObject(keyText)
    if (depth) SendMessageToUI('B5RES', depth)
    if (range) SendMessageToUI('TERRES', range)
  }

  handleAppSuspendRequest() {
    this.sendMessage(this.OCParser.createAppSuspendRequest())
  }
  /** The server need not send what it has held back: without asking, a price from before would pass for a live one. */
  handleAppResumeRequest() {
    this.sendMessage(this.OCParser.createAppResumeRequest())
    this.sendAllAgain()
  }
  handleMarketStatusRequest() {
    this.manualMarketStatusRequest()
  }
  handleTopGainerRequest(request: MarketListRequest) {
    this.sendMessage(this.OCParser.createTopGainerRequest(request))
  }
  handleMostActiveRequest(request: MarketListRequest) {
    this.sendMessage(this.OCParser.createMostActiveRequest(request))
  }
  handleIndexDetailsRequest(request: IndexDetailsRequest) {
    this.sendMessage(this.OCParser.createIndexDetailsRequest(request))
  }

  /** This channel has given up; the other one takes over. */
  handleAutoRefresh(channelId: string) {
    g.pubsub.publish('StartAutoRefresh', channelId)
  }
}
guardMethods(clsCommunicator.prototype)
