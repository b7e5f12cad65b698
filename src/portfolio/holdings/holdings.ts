import { markRaw } from 'vue'
import { following } from '@/account/account-data'
import { keepFresh } from '@/account/changes'
import { holdings, type OwnHolding } from '@/account/holdings'
import type { clsScripKey } from '@/core/records'
import { Model, type Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { quotesOf, type clsTouchlineResponse } from '@/feed'
import { loading, ready, type Loaded } from '@/ui/components'
import type { Totals } from '../totals'
import { HoldingsFilter } from './filter'
import { Holding, isQuoted } from './holding'
import { totalsOf } from './valuation'

const scripIdOf = ({ MktSegId, token }: clsScripKey) => `${MktSegId}_${token}`

/**
 * Holdings are told apart by their ISIN: those that are not listed have no token of their own. A share can come once
 * for each depository account.
 */
function unusedKey(taken: ReadonlyMap<string, Holding>, ISIN: string) {
  let key = ISIN
  for (let repeat = 1; taken.has(key); repeat++) key = `${ISIN}|${repeat}`
  return key
}

/** The user's shares: loading them, their live values and their totals. */
export class Holdings extends Model {
  loaded: Loaded<Holding[]> = loading()
  /** The rows as they are shown. They keep their places while prices move. */
  filterHoldingData: Holding[] = []
  totals: Totals = {}
  /** How many holdings the totals leave out for want of a price or a quantity. */
  unpriced = 0
  readonly filter = new HoldingsFilter(() => this.arrange())
  /** Reads the holdings again. Never rejects. It also runs by itself when they have changed. */
  readonly getHoldingsData: () => Promise<void>

  private readonly holdingdpavailable = settings.countsOnlyAvailableHoldings
  private readonly quotes
  private holdingDataHash = markRaw(new Map<string, Holding>())
  /** The rows from which the holdings were built. */
  private received?: OwnHolding[] = undefined
  private readonly follow: () => void
  private isRearrangeDue = false

  constructor(screen: Screen) {
    super()
    this.quotes = quotesOf(screen)
    this.follow = following(screen, holdings, this.show)
    this.getHoldingsData = keepFresh(screen, () => ['holdings'], this.load)
  }

  /** Every holding, in the gateway's order. */
  get holdingData() {
    return this.loaded.data ?? []
  }

  private async load() {
    if (g.User.isGuestUser) return this.show(ready([]))
    this.follow()
    await holdings.read()
  }

  /** A failure keeps the rows and says so. */
  private show(loaded: Loaded<OwnHolding[]>) {
    if (loaded.data && loaded.data !== this.received) this.buildHoldingData(loaded.data)
    this.received = loaded.data
    this.loaded = { ...loaded, data: loaded.data && this.loaded.data } as Loaded<Holding[]>
  }

  find(key: string | undefined) {
    return key === undefined ? undefined : this.holdingDataHash.get(key)
  }

  /** Sums the rows afresh, so that the totals cannot drift. The screen calls it once a second. */
  updateSummary() {
    const rows = this.loaded.data
    if (!rows) return
    this.totals = totalsOf(rows)
    this.unpriced = rows.filter(({ value }) => !value).length
  }

  private buildHoldingData(received: OwnHolding[]) {
    const byKey = markRaw(new Map<string, Holding>())
    for (const row of received) {
      const key = unusedKey(byKey, row.ISIN)
      byKey.set(key, new Holding(key, { ...row }, this.holdingdpavailable))
    }
    const rows = markRaw([...byKey.values()])
    const quoted = rows.filter(({ row }) => isQuoted(row))
    const byScrip = markRaw(new Map<string, Holding[]>())
    for (const holding of quoted) {
      const last = this.quotes.last(holding.scripKey)
      const before = this.find(holding.key)?.prices
      if (last) holding.take(last)
      else if (before) holding.take({ LTP: String(before.ltp), ClosePrice: before.closePrice })
      const scrip = scripIdOf(holding.scripKey)
      byScrip.set(scrip, [...(byScrip.get(scrip) ?? []), holding])
    }
    this.holdingDataHash = byKey
    this.loaded = ready(rows)
    // A closure over the plain map: this runs thousands of times a second.
    const onQuote = (quote: clsTouchlineResponse) => {
      for (const holding of (quote.Scrip && byScrip.get(scripIdOf(quote.Scrip))) ?? []) {
        const hadPrice = holding.prices
        holding.take(quote)
        if (!hadPrice && holding.prices) this.noteFirstPrice()
      }
    }
    this.quotes.want(
      'touchline',
      quoted.map(({ scripKey }) => scripKey),
      onQuote,
    )
    this.arrange()
    this.updateSummary()
  }

  /** First prices change the order and the totals at once, but only once for all the quotes of a frame. */
  private noteFirstPrice() {
    if (this.isRearrangeDue) return
    this.isRearrangeDue = true
    queueMicrotask(() => {
      this.isRearrangeDue = false
      this.arrange()
      this.updateSummary()
    })
  }

  private arrange() {
    this.filterHoldingData = markRaw(this.filter.applyHoldingsSortFilter(this.holdingData))
  }
}
