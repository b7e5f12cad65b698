/*
 * Serves one app's connection from logon to close. Each incoming frame is unwrapped, read as a
 * request, checked against the logon and answered through a table keyed by message code.
 * Subscription requests fill four sets of instruments, and tick later matches the due quotes
 * against those sets. Answers and ticks both leave through say, which hands them to delivery for
 * framing. The logon has to come first, because its token and its outcome decide which later
 * requests are heard and whether prices flow.
 */
import type { WebSocket } from 'ws'
import { ADD, clsConstants as c, REMOVE } from '@/core/constants'
import { clock } from '../clock'
import type { Instrument } from '../market/instrument'
import { prices, type Quote } from '../market/prices'
import type { Due } from '../market/ticker'
import { behaviour } from './behaviour'
import { flush, send } from './delivery'
import { bestFive } from './depth'
import { BadFrame, readFrame } from './frames'
import { marketStatus } from './market-status'
import { message, readRequest, type Request } from './messages'
import { binaryTouchline, feedTime, lastPrice, touchline } from './quotes'
import { indexDetails, indexValue, mostActive, topMovers } from './statistics'
import { Subscriptions } from './subscriptions'

/** Says whether this user may listen with this token. */
export type Admission = (userId: string, token: string) => boolean

const PAUSE = '1'

/** Binary touchlines lack volume, averages and totals; now and then a whole text one brings those up to date. */
const TEXT_EVERY = 6

/** One app on the broadcast socket. */
export class FeedClient {
  /**
   * Empty until a logon names a user, and set even when that logon is refused.
   */
  userId = ''
  private token = ''
  private admitted = false
  private paused = false
  /**
   * Counts touchlines in the mixed form only; the other two forms leave it alone.
   */
  private sent = 0
  private readonly quotes = new Subscriptions()
  private readonly lastPrices = new Subscriptions()
  private readonly depths = new Subscriptions()
  private readonly indices = new Subscriptions()

  constructor(
    readonly socket: WebSocket,
    private readonly admits: Admission,
  ) {
    // The cast relies on the default binary type of ws, under which a message arrives as one
    // Buffer.
    socket.on('message', (data, isBinary) => this.receive(data as Buffer, isBinary))
    socket.on('close', () => this.forget())
    // Node throws when an error event has no listener. Terminating also brings the close event, so
    // the subscriptions are cleared on this path too.
    socket.on('error', () => socket.terminate())
  }

  private receive(frame: Buffer, isBinary: boolean): void {
    try {
      if (!isBinary) throw new BadFrame('Text messages are not part of the protocol')
      const request = readRequest(readFrame(frame))
      const answer = this.answers.get(request.code)
      if (!answer) throw new BadFrame(`Message code "${request.code}" is unknown`)
      // A request out of turn is dropped without an answer and the socket stays open, whereas an
      // unknown code has already ended in the catch below.
      if (!this.mayAsk(request)) return
      // While silent the handler itself does not run, so a logon or subscription sent then changes
      // nothing. Handlers without an answer return undefined, which becomes an empty list.
      if (!behaviour.silent) this.say(answer(request) ?? [])
    } catch (error) {
      // The message can quote text that the app sent, so its length is limited in the log.
      if (error instanceof BadFrame) console.warn(`Broadcast socket: ${error.message.slice(0, 200)}`)
      else console.error('Broadcast socket', error)
      // 1002 is the WebSocket code for a protocol error; a failure inside a handler ends the
      // connection the same way.
      this.socket.close(1002, 'Not understood')
    }
  }

  /** Nothing but the logon is heard before it, and no request may carry another session than the logon did. */
  private mayAsk({ code, fields }: Request): boolean {
    // A logon passes even after an earlier one, so an app can log on anew with another token.
    if (isLogon(code)) return true
    const token = fields.get(c.C_S_TAG_SESSIONID)
    return this.admitted && (token === undefined || token === this.token)
  }

  /**
   * Keys are strings because readRequest yields the code as text; numeric constants would never
   * match without String. Field initialisers run before the constructor's body, so the table
   * exists when the first message arrives.
   */
  private readonly answers = new Map<string, (request: Request) => string[] | void>([
    [String(c.C_V_MSGCODES_LOGINREQUEST), (request) => this.logOn(request)],
    [c.C_S_MSGCODE_SOCKETLOGINREQUEST, (request) => this.logOn(request)],
    [c.C_S_MSGCODE_APP_HEARTBEAT_REQUEST, heartbeat],
    [String(c.C_V_MSGCODES_KEEPALIVE_REQUEST), () => undefined],
    [c.C_S_MSGCODE_PAUSERESUME_REQUEST, (request) => this.pause(request)],
    [String(c.C_V_MSGCODES_MARKETSTATUS_REPONSE), () => [marketStatus()]],
    [c.C_S_MSGCODE_MULTIPLE_TOUCHLINE_REQUEST, (request) => subscribe(this.quotes, request, touchline)],
    [
      c.C_S_MSGCODE_LTP_MULTIPLE_TOUCHLINE_REQUEST,
      (request) => subscribe(this.lastPrices, request, lastPrice),
    ],
    [c.C_S_MSGCODE_BESTFIVE_REQUEST, (request) => subscribe(this.depths, request, bestFive)],
    [c.C_S_MSGCODE_MORE_INDICES_REQUEST, (request) => subscribe(this.indices, request, indexValue)],
    [c.C_S_MSGCODE_INDEX_SUBSCRIPTION_REQUEST, (request) => subscribe(this.indices, request, indexValue)],
    [c.C_S_MSGCODE_INDEX_DETAILS_REQUEST, indexDetails],
    [c.C_S_MSGCODE_TOPGAINERSLOSERS_REQUEST, (request) => [topMovers(request)]],
    [c.C_S_MSGCODE_MOSTACTIVE_REQUEST, (request) => [mostActive(request)]],
  ])

  /**
   * An admitted app gets one text, the answer and the market status together. A refused one gets
   * the answer without an auth code, then a logoff.
   */
  private logOn({ fields }: Request): string[] {
    this.userId = fields.get(c.C_S_TAG_USERID) ?? ''
    this.token = fields.get(c.C_S_TAG_SESSIONID) ?? ''
    this.admitted = this.admits(this.userId, this.token)
    const answer = message(c.C_S_MSGCODE_SOCKETLOGONRESPONSE, feedTime(clock.now()), [
      [c.C_S_TAG_AUTHCODE, this.admitted ? '1' : undefined],
    ])
    // The present market status travels at the end of the answer.
    if (this.admitted) return [answer + marketStatus()]
    // Sent here and not returned, because logOff closes the socket before receive could send a
    // returned answer.
    this.say([answer])
    this.logOff('Your session has ended. Please sign in again.')
    return []
  }

  /** After a pause only new prices are sent: whoever wants to know those of the pause has to ask. */
  private pause({ fields }: Request): void {
    // Any other operation type, or none, resumes. The subscriptions stay as they were.
    this.paused = fields.get(c.C_S_TAG_OPERATIONTYPE) === PAUSE
  }

  /** Sends what this client wants of the prices whose turn has come. */
  tick(due: readonly Due[]): void {
    if (this.paused || !this.admitted || behaviour.silent) return
    const texts: string[] = []
    const records: Buffer[] = []
    for (const { instrument, quotes } of due)
      for (const quote of quotes) {
        // The four sets are independent: an instrument held in three of them yields three messages
        // for each quote.
        if (this.quotes.has(instrument)) {
          if (this.wantsText()) texts.push(touchline(instrument, quote))
          else records.push(binaryTouchline(instrument, quote))
        }
        if (this.lastPrices.has(instrument)) texts.push(lastPrice(instrument, quote))
        if (this.depths.has(instrument)) texts.push(bestFive(instrument, quote))
        if (this.indices.has(instrument)) texts.push(indexValue(instrument))
      }
    // Everything due in this tick goes out in one call, so that delivery can pack it into few
    // frames.
    this.say(texts, records)
  }

  private wantsText(): boolean {
    // In the mixed form the count runs over the whole client, not over each scrip: touchlines 0, 6
    // and 12 are text, those between are binary.
    if (behaviour.form !== 'mixed') return behaviour.form === 'text'
    return this.sent++ % TEXT_EVERY === 0
  }

  say(texts: readonly string[], records: readonly Buffer[] = []): void {
    if (texts.length || records.length) send(this.socket, texts, records)
  }

  /** The app does not come back after this by itself. */
  logOff(reason: string): void {
    // The order matters: a ragged stream may hold back the end of this notice, so flush has to
    // send it before the close begins.
    this.say([
      message(c.C_S_MSGCODE_LOGOFF_RESPONSE, feedTime(clock.now()), [[c.C_S_TAG_ALERTERRORCODE, reason]]),
    ])
    flush(this.socket)
    this.socket.close(1000)
  }

  /** The scrips and indices whose prices this client is being sent, by kind of message. */
  get watched() {
    const { quotes, lastPrices, depths, indices } = this
    // Sorted, so that the result does not depend on the order in which scrips were added.
    const names = (held: Subscriptions) => held.all.map(({ sSymbol }) => sSymbol).sort()
    return {
      quotes: names(quotes),
      lastPrices: names(lastPrices),
      depths: names(depths),
      indices: names(indices),
    }
  }

  private forget(): void {
    // A tick that still comes after the close then finds nothing to send.
    for (const held of [this.quotes, this.lastPrices, this.depths, this.indices]) held.clear()
  }
}

const isLogon = (code: string) =>
  code === String(c.C_V_MSGCODES_LOGINREQUEST) || code === c.C_S_MSGCODE_SOCKETLOGINREQUEST

/**
 * Echoes the request's id so that the app can match the two; without an id the field is left out.
 */
const heartbeat = ({ fields }: Request): string[] => [
  message(c.C_S_MSGCODE_APP_HEARTBEAT_RESPONSE, feedTime(clock.now()), [
    [c.C_S_MSGCODE_APP_HEARTBEAT_REQUESTID, fields.get(c.C_S_MSGCODE_APP_HEARTBEAT_REQUESTID)],
  ]),
]

/** Adds or removes the scrips of a request; whoever adds one gets its present state at once. */
function subscribe(
  held: Subscriptions,
  request: Request,
  write: (instrument: Instrument, quote: Quote) => string,
): string[] {
  const { fields } = request
  // A scrip named in fields of its own takes precedence, and the list is then ignored.
  const single = fields.get(c.C_S_TAG_SCRIPTOKEN)
  const scrips = single
    ? [{ segment: Number(fields.get(c.C_S_TAG_MKTSEGID)), token: single }]
    : request.scrips
  // A missing operation type becomes NaN, which matches neither operation and so closes the socket
  // through BadFrame.
  const operation = Number(fields.get(c.C_S_TAG_OPERATIONTYPE))
  if (operation === REMOVE) {
    scrips.forEach(({ segment, token }) => held.remove(segment, token))
    return []
  }
  if (operation !== ADD) throw new BadFrame(`"${operation}" is no operation type`)
  return scrips.flatMap(({ segment, token }) => {
    const instrument = held.add(segment, token)
    // A scrip for which add returns nothing is passed over, and the others of the request are
    // still answered.
    return instrument ? [write(instrument, prices.published(instrument))] : []
  })
}
