/*
 * Gives the screens quotes by plain HTTP requests and sends orders the same way. Scrip lists that
 * the base class has batched arrive in `sendMessage`, are split into indices and other scrips, and
 * come back as rows that are parsed and published one by one as "MTLRES". Orders and position
 * conversions share `post`, which publishes the outcome as "OERES". `Initilize` has to run before
 * the first request, because the batch size and the channel's id steer the batching in the base
 * class.
 */
import { clsConstants as c } from '@/core/constants'
import type { HttpService } from '@/core/http'
import { logError } from '@/core/log'
import type { clsScripKey } from '@/core/records'
import { guardMethods } from '@/core/screen/guard'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import type { IndexRequest, QuoteRequest } from '@/services'
import { clsParser } from '../parser'
import { isGood, type QuoteReply, type QuoteRow, type QuoteSnapshot } from '../parser/http-quotes'
import type { OrderEntryRequest, PositionConversionRequest } from '../parser/order-requests'
import { SendMessageToUI } from '../store'
import { clsCommunicator, type Message } from './communicator'
import { httpMessages, type HttpReply } from './http-messages'
import { marketStatusText } from './market-status'

/** The part of the corporate-data client that gives quotes. */
export interface QuoteService {
  /**
   * Both calls answer in the same shape, so `showQuotes` can handle either.
   */
  getCdsBroadcast(request: QuoteRequest): Promise<{ resp: QuoteReply }>
  getindexBroadcast(request: IndexRequest): Promise<{ resp: QuoteReply }>
}

/**
 * The flag comes in three forms; a key with any other value, or none, is requested as an ordinary
 * scrip.
 */
const isIndex = ({ isIndex: flag }: clsScripKey) => flag === true || flag === 1 || flag === 'Y'

const wantedQuote = ({ MktSegId, token }: clsScripKey) => ({
  mkt: clsTradingMethod.getApiExchangeName(MktSegId),
  token,
})
const wantedIndex = (key: clsScripKey) => ({ ...wantedQuote(key), indexName: key.sIndexDesc })

/**
 * Wraps one row as if it had been requested alone. Segment 1 and token 2885 give the path
 * "/1/2885"; an index name "ABC" makes it "/1/2885/ABC", and an empty name adds no slash.
 */
const snapshotOf = (row: QuoteRow, type: string | undefined): QuoteSnapshot => ({
  req: ['', row.MarketSegment, row.Token, ...(row.IndexName ? [row.IndexName] : [])].join('/'),
  resp: { ResponseObject: { type, resultset: [row] } },
})

/** The channel for users without a socket: each quote request gets one snapshot. It also carries orders. */
export class clsWCFComm extends clsCommunicator {
  /** No timer refreshes HTTP quotes. */
  autoRefreshTime?: ReturnType<typeof setInterval>

  constructor(
    readonly objHttpService: Pick<typeof HttpService, 'postJson'>,
    readonly objCDSService: QuoteService,
  ) {
    super()
  }

  /**
   * The id must be set before requests come in: `sendInBatches` compares it to drop REMOVE
   * operations, which would otherwise go on to `sendMessage`.
   */
  Initilize(channelId: string) {
    this.onInitilize()
    this.socketChannelId = channelId
  }

  /** Only scrip lists can be sent over HTTP; request texts are ignored. */
  override sendMessage(message: Message) {
    if (!Array.isArray(message)) return
    this.handleAutoRefreshMode()
    const scrips = message.filter((key) => !isIndex(key)).map(wantedQuote)
    const indices = message.filter(isIndex).map(wantedIndex)
    // The two requests run side by side and nobody waits for them, so their quotes may arrive in
    // either order. An empty list causes no request.
    if (scrips.length) void this.showQuotes(() => this.objCDSService.getCdsBroadcast({ scrips }))
    if (indices.length) void this.showQuotes(() => this.objCDSService.getindexBroadcast({ scrips: indices }))
  }

  /** When the request fails, the screens keep what they show. */
  private async showQuotes(fetch: () => Promise<{ resp: QuoteReply }>) {
    const answer = await fetch().catch(() => undefined)
    if (!answer || !isGood(answer.resp)) return
    // A good reply without an object or without rows publishes nothing.
    const { type, resultset = [] } = answer.resp.ResponseObject ?? {}
    for (const row of resultset) this.handleLTPTouchLineResponse(snapshotOf(row, type))
  }

  handleLTPTouchLineResponse(snapshot: QuoteSnapshot) {
    const record = clsParser.processCMOTTouchLineResponse(snapshot)
    if (record) SendMessageToUI('MTLRES', record)
  }

  // Orders: "OERES" is always published, also after a failure.

  handleOrderEntryRequest(order: OrderEntryRequest) {
    return this.post('handleOrderEntryRequest', 'result', () => clsParser.createOrderEntryRequest(order))
  }

  handlePositionConversionRequest(conversion: PositionConversionRequest) {
    return this.post('handlePositionConversionRequest', 'errorCode', () =>
      clsParser.createPositionConvRequest(conversion),
    )
  }

  /**
   * `place` is the key under which a refusal carries its text: a failed order gives { status:
   * false, result: { ordMsg } }, a failed conversion has `errorCode` instead of `result`.
   */
  private async post(method: string, place: 'result' | 'errorCode', createText: () => string) {
    const refuse = (ordMsg: unknown) => g.pubsub.publish('OERES', { status: false, [place]: { ordMsg } })
    let text: string
    // When the text can't be built, the error is logged and published as a refusal, and nothing is
    // posted.
    try {
      text = createText()
    } catch (error) {
      logError('clsWCFComm', method, error)
      refuse(error instanceof Error ? error.message : error)
      return
    }
    const path = `${g.Transactional}${g.LocalComId}v1/placeOrder`
    // `refuse` is the second argument of `then` and not a `catch` behind it, so it answers only a
    // failed request. An error thrown while the reply is being published doesn't lead to a second
    // "OERES".
    await this.objHttpService
      .postJson(g.VirtualDirectory, path, { OEData: text })
      .then((reply) => g.pubsub.publish('OERES', reply), refuse)
  }

  // Market status and replies in the feed's message format

  override manualMarketStatusRequest() {
    this.sendMessage(this.OCParser.createMarketStatusRequest())
  }

  formatMktStatusResponse(reply: HttpReply) {
    return marketStatusText(reply)
  }

  onRequestCompleted(reply: HttpReply | undefined) {
    this.ProcessPacketString(reply)
  }

  ProcessPacketString(reply: HttpReply | undefined) {
    if (!reply?.ResponseString) return
    const code = clsTradingMethod.FindValue(reply.ResponseString, c.C_S_TAG_MSGCODE)
    // The code is taken from the reply's text, so only the table's own keys count; "toString"
    // would otherwise find an inherited function. The handler gets the whole reply, not just its
    // text.
    if (Object.hasOwn(httpMessages, code)) httpMessages[code]!(reply)
  }

  // Timed refresh: no interval is configured, so no timer starts

  handleAutoRefreshMode() {
    this.startAutoRefreshTimer()
  }
  startAutoRefreshTimer() {}
  /**
   * Without a timer the field is undefined, which `clearInterval` accepts and ignores.
   */
  stopAutoRefreshTimer() {
    clearInterval(this.autoRefreshTime)
  }

  /**
   * Repeats the requests that the store holds; over HTTP, each scrip list among them is fetched
   * anew.
   */
  autoRefreshCallbackEvent() {
    this.sendAllAgain()
  }
}
// The base class guards only its own prototype, which doesn't hold the methods declared or
// overridden here.
guardMethods(clsWCFComm.prototype)
