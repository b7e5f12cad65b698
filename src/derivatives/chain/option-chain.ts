import { markRaw } from 'vue'
import { keepFresh } from '@/account/changes'
import type { clsScripKey } from '@/core/records'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { quotesOf, type clsTouchlineResponse } from '@/feed'
import { underlyingOf } from '@/services/scrips'
import { ChainContract, type StrikeRow } from '../public/chain-contract'
import type { ChainProps, ChainSource } from '../public/chain-input'
import type { OptionType } from '../public/greeks'
import { findExpiries, findOptions, runningOf } from './chain-queries'
import { addExpiryWiseStrikePrice, contractsOf, spotIndexOf } from './strike-rows'

/** The state of an option chain: expiries, strikes, live figures and the row that the list should scroll to. */
export class OptionChain extends Widget<ChainProps> {
  readonly quotes = quotesOf(this, { fullLtp: true })
  expiries: readonly string[] = []
  expiry = ''
  isLoading = true
  /** The expiries, or the strikes of the expiry on show, could not be loaded. */
  hasFailed = false
  /** Every strike of the expiry on show. */
  strikes: readonly StrikeRow[] = []
  underlying?: clsScripKey
  /** The strike that the picker shows. */
  inputStrikePrice = '0.00'
  /** Set while only calls or only puts are shown. */
  side?: OptionType
  iVGreekTab: 'IV' | 'GREEKS' = 'IV'
  /** A new object for each request to scroll. */
  target?: { strike: number; at: 'top' | 'middle' }

  /** The part of `strikes` that is listed. It is fixed when it is cut, and doesn't follow the spot price. */
  private listed = { from: 0, to: Infinity }
  private inView: readonly ChainContract[] = []
  private isCentred = false
  private symbol = ''
  /** The source whose expiries have been requested. */
  private requested = ''
  /** Counts the loads, so that a late response can be told from the latest. */
  private loads = 0
  /** The build of the scrip master that the strikes on show are from; "" while the gateway stands in for it. */
  private build = ''
  private readonly kept = markRaw(new Map<string, StrikeRow[]>())
  private readonly renewDay = keepFresh(this, () => ['day'], this.dropExpired)

  onCreate() {
    this.observe(() => `${!!this.props.paused} ${this.sourceId}`, this.followProps)
    this.observe(() => this.spot, this.onSpot)
    this.observe(() => g.dbBuildVersion, this.renewStrikes)
    void this.followProps()
  }

  async onWillEnter() {
    await this.renewDay()
    await this.renewStrikes()
  }

  /** A new scrip master has other lots and strikes. A covered list has no place to scroll to, so it waits. */
  private async renewStrikes() {
    // What the gateway gave before the first master is of the same day.
    this.build ||= g.dbBuildVersion
    if (
      this.build !== g.dbBuildVersion &&
      this.expiry &&
      !this.props.paused &&
      this.lifespan.phase === 'shown'
    )
      await this.ShowOptionChain(this.expiry, this.inView[0]?.strike)
  }

  /** Another expiry on show stays as it is. */
  private async dropExpired() {
    const running = runningOf(this.expiries)
    if (running.length === this.expiries.length) return
    this.expiries = running
    if (running.includes(this.expiry)) return
    this.requested = ''
    await this.followProps()
  }

  private get sourceId() {
    return JSON.stringify(this.props.source)
  }

  get rows() {
    return this.strikes.slice(this.listed.from, this.listed.to)
  }

  get spotTick() {
    return this.underlying && this.quotes.tick(this.underlying)
  }

  /** 0 until the first quote, and where the market has no spot price. */
  get spot() {
    return Number(this.spotTick?.LTP) || 0
  }

  /** The source with what has been found out since: the options' own symbol, the expiries and the one on show. */
  get shownSource(): ChainSource {
    const { symbol, expiries, expiry } = this
    return { ...this.props.source, symbol, expiries, expiry }
  }

  /** The largest open interest received so far on one side, which is a full bar. */
  maxOpenInterest(type: OptionType) {
    return Math.max(0, ...this.strikes.map((row) => row[type]?.activity?.openInterest ?? 0))
  }

  private async followProps() {
    if (this.props.paused) return this.subscribe()
    if (this.requested !== this.sourceId || !this.expiries.length) return this.getOptData()
    // A hidden list forgets its scroll position.
    await this.ShowOptionChain(this.expiry)
  }

  async getOptData() {
    const { source } = this.props
    this.requested = this.sourceId
    this.expiries = []
    this.expiry = ''
    this.underlying = undefined
    const load = this.startLoad()
    const found = await findExpiries(source).catch(() => undefined)
    if (load !== this.loads) return
    this.hasFailed = !found
    this.symbol = found?.symbol ?? source.symbol
    this.expiries = found?.expiries ?? []
    const first = this.expiries.find((expiry) => expiry === source.expiry?.toUpperCase()) ?? this.expiries[0]
    if (first) await this.ShowOptionChain(first)
    else this.isLoading = false
  }

  /** With a strike on top, or else around the spot price. */
  async ShowOptionChain(expiry: string, top?: number) {
    const load = this.startLoad()
    this.expiry = expiry
    const { segment } = this.props.source
    this.build = g.dbBuildVersion
    const name = `${this.build} ${segment} ${this.symbol} ${expiry}`
    const found = this.kept.get(name) ?? (await this.readStrikes(segment, expiry).catch(() => undefined))
    const strikes = found ?? []
    if (strikes.length) this.kept.set(name, strikes)
    if (load !== this.loads) return
    this.isLoading = false
    this.hasFailed = !found
    this.strikes = strikes
    const [first] = contractsOf(strikes.slice(0, 1))
    this.underlying = first && underlyingOf(first.row)
    this.inputStrikePrice = strikes[0]?.text ?? '0.00'
    this.cutWindow()
    this.scrollToLabel()
    // A list that is renewed while the client reads it stays where it is: a tap would pick another strike.
    if (top !== undefined) this.strikePriceChange(top)
    this.subscribe()
  }

  retry() {
    return this.expiry ? this.ShowOptionChain(this.expiry) : this.getOptData()
  }

  private startLoad() {
    this.isLoading = true
    this.strikes = []
    this.inView = []
    this.isCentred = false
    this.target = undefined
    this.inputStrikePrice = '0.00'
    this.subscribe()
    return ++this.loads
  }

  private async readStrikes(segment: number, expiry: string) {
    const options = await findOptions(this.symbol, segment, expiry)
    const contracts = options.map((row) => new ChainContract(row, this.quotes))
    if (this.props.needsBothSides && new Set(contracts.map(({ type }) => type)).size < 2) return []
    return markRaw(addExpiryWiseStrikePrice(contracts).map((row) => markRaw(row)))
  }

  private cutWindow() {
    const middle = spotIndexOf(this.strikes, this.spot)
    const count = this.props.windowed ? settings.optionChainRows : Infinity
    this.listed = { from: Math.max(0, middle - count), to: Math.max(1, middle + count + 1) }
  }

  /** The first spot price may come after the rows. */
  private onSpot(spot: number, before: number) {
    if (before || !spot || this.isCentred) return
    this.cutWindow()
    this.scrollToLabel()
  }

  /** Centres the list on the first strike at or above the spot price, if there is one. */
  scrollToLabel() {
    this.scrollTo(spotIndexOf(this.strikes, this.spot), 'middle')
  }

  strikePriceChange(strike: number) {
    const index = this.strikes.findIndex((row) => row.strike === strike)
    this.scrollTo(index, 'top')
  }

  /** The strike beside the one that the picker shows; none at either end. */
  strikeBeside(direction: 'plus' | 'minus') {
    const current = this.strikes.findIndex(({ text }) => text === this.inputStrikePrice)
    return current < 0 ? undefined : this.strikes[current + (direction === 'plus' ? 1 : -1)]
  }

  /** Steps the picker. The list stays where it is until a strike is picked. */
  plusminusstrike(direction: 'plus' | 'minus') {
    this.inputStrikePrice = this.strikeBeside(direction)?.text ?? this.inputStrikePrice
  }

  private scrollTo(index: number, at: 'top' | 'middle') {
    const row = this.strikes[index]
    if (!row) return
    if (index < this.listed.from) this.listed.from = 0
    if (index >= this.listed.to) this.listed.to = Infinity
    this.isCentred = true
    this.inputStrikePrice = row.text
    this.target = { strike: row.strike, at }
  }

  /**
   * Takes the rows in view (`end` is excluded): subscribes to their quotes and, at either end of the window, lists the
   * strikes beyond it. Returns how many rows were put in front, so that the list can keep its place.
   */
  follow(start: number, end: number) {
    const { rows, listed } = this
    this.inView = contractsOf(rows.slice(start, end))
    this.subscribe()
    const added = start === 0 ? listed.from : 0
    if (rows.length && end >= rows.length) listed.to = Infinity
    if (added) listed.from = 0
    return added
  }

  private subscribe() {
    const keys = [...this.inView.map(({ key }) => key), ...(this.underlying ? [this.underlying] : [])]
    this.quotes.want('touchline', this.props.paused ? [] : keys, this.receiveTouchlineResponse)
  }

  private receiveTouchlineResponse(quote: clsTouchlineResponse) {
    const { MktSegId, token } = quote.Scrip!
    const isQuoted = ({ key }: ChainContract) =>
      key.MktSegId === MktSegId && String(key.token) === String(token)
    this.inView.find(isQuoted)?.takeQuote(quote)
  }
}
