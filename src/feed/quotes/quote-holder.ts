import { ADD, REMOVE } from '@/core/constants/feed/live-data-operations'
import type { clsScripKey } from '@/core/records'
import { safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import { feedState } from '../live-state'
import { clsRequestStore, clsResponseStore } from '../store'
import { beforePriceFrame } from './frame'
import { indexKey, subscriptions, type Purpose, type Quote, type Quotes } from './purposes'
import { endFadingTints, tickSource, type Tick, type TickSource } from './tick'

type Scrips = ReadonlyMap<string, clsScripKey>
type Receiver<P extends Purpose> = (quote: Quotes[P]) => unknown

/** One list of scrips: those the screen wants, and those that are subscribed. */
interface List {
  wanted: Scrips
  held: Scrips
  receive?: Receiver<never>
}

const none: Scrips = new Map()
const idOf = (key: clsScripKey) => `${key.MktSegId}_${key.token}`
const keysWithout = (scrips: Scrips, others: Scrips) =>
  [...scrips].filter(([id]) => !others.has(id)).map(([, key]) => key)

const noChanges = () => ({ MTLRES: new Set<Quote>(), B5RES: new Set<Quote>() })
const isDepth = (quote: Quote) => 'BestFiveData' in quote

/** Guests get their quotes by HTTP, and the feed keeps those in a separate cache. */
function lastQuote(scrip: clsScripKey) {
  const { getLTPTouchLineResponseObject, getTouchLineResponseObject } = clsResponseStore
  const quote = (g.User.isGuestUser ? getLTPTouchLineResponseObject : getTouchLineResponseObject)(
    scrip.toString(),
  )
  return quote?.Scrip && quote
}

/** Screens get copies, because the feed updates its records in place and screens modify what they receive. */
const copyOf = (quote: Quote): Quote =>
  isDepth(quote)
    ? { ...quote, BestFiveData: quote.BestFiveData.map((level) => ({ ...level })) }
    : { ...quote }

/**
 * Manages a screen's subscriptions: the screen says which scrips it wants, and receives a copy of each changed quote
 * once per frame (once a second while a scrolling list misses frames). Created by `quotesOf`.
 */
export class QuoteHolder {
  private readonly lists = new Map<Purpose, List>()
  private readonly ticks = new Map<string, TickSource>()
  private changed = noChanges()
  private isShown = false
  private isScheduled = false

  constructor(
    private readonly owner: object,
    private readonly fullLtp: boolean,
  ) {}

  /** Replaces the scrips subscribed for a purpose; `[]` unsubscribes all. `receive` gets their quotes. */
  want<P extends Purpose>(purpose: P, scrips: readonly clsScripKey[], receive?: Receiver<P>) {
    const keys = purpose === 'index' ? scrips.map(indexKey) : scrips
    const wanted = new Map(keys.map((key) => [idOf(key), key]))
    this.lists.set(purpose, { wanted, held: this.lists.get(purpose)?.held ?? none, receive })
    this.syncSubscriptions()
  }

  /** Returns a copy of a scrip's last quote, for a row that is being created. */
  last(scrip: clsScripKey): Quotes['touchline'] | undefined {
    const quote = lastQuote(scrip)
    return quote && { ...quote }
  }

  /** Returns a copy of the market depth of a scrip that some screen follows. Nobody keeps any other up to date. */
  lastDepth(scrip: clsScripKey): Quotes['depth'] | undefined {
    const keyText = scrip.toString()
    if (!clsRequestStore.Best5ScripList.getItem(keyText)) return undefined
    const depth = clsResponseStore.getBest5ResponseObject(keyText)
    return depth?.Scrip && (copyOf(depth) as Quotes['depth'])
  }

  /** Returns the reactive price texts of a scrip. They change only while the scrip is wanted. */
  tick(scrip: clsScripKey): Tick {
    const id = idOf(scrip)
    const known = this.ticks.get(id)
    if (known) return known.tick
    const source = tickSource()
    this.ticks.set(id, source)
    // The row may have been scrolled into view long after the last trade.
    const quote = lastQuote(scrip)
    if (quote) source.show(quote)
    return source.tick
  }

  /** Subscribes to everything wanted, when the screen comes into view. */
  resume() {
    if (this.isShown) return
    this.isShown = true
    feedState.shownHolders++
    g.pubsub.subscribe('MTLRES', this.onTouchline)
    g.pubsub.subscribe('B5RES', this.onDepth)
    g.pubsub.subscribe('FEED_OPENED', this.resubscribe)
    this.syncSubscriptions()
  }

  /** Unsubscribes from everything while the screen is out of view. */
  pause() {
    if (!this.isShown) return
    this.isShown = false
    feedState.shownHolders--
    g.pubsub.unsubscribe('MTLRES', this.onTouchline)
    g.pubsub.unsubscribe('B5RES', this.onDepth)
    g.pubsub.unsubscribe('FEED_OPENED', this.resubscribe)
    this.syncSubscriptions()
  }

  /** Sends the feed the difference between what is subscribed and what is wanted now. */
  private syncSubscriptions() {
    for (const [purpose, list] of this.lists) {
      const { held } = list
      list.held = this.isShown ? list.wanted : none
      const missing = keysWithout(list.held, held)
      const surplus = keysWithout(held, list.held)
      const { request, topic } = subscriptions[purpose]
      if (missing.length) request(ADD, missing, this.fullLtp)
      if (surplus.length) request(REMOVE, surplus, this.fullLtp)
      for (const key of missing) {
        const known = topic === 'MTLRES' && lastQuote(key)
        if (!known) continue
        // Deliveries may be held back, and a row must not come into view without its price.
        this.ticks.get(idOf(key))?.show(known)
        this.queue('MTLRES', known)
      }
    }
  }

  /** A new session starts without subscriptions. Removing the old ones would cancel another screen's new ones. */
  private readonly resubscribe = () => {
    for (const list of this.lists.values()) list.held = none
    this.syncSubscriptions()
  }

  private readonly onTouchline = (quote: Quote) => this.queue('MTLRES', quote)
  private readonly onDepth = (quote: Quote) => this.queue('B5RES', quote)

  private queue(topic: 'MTLRES' | 'B5RES', quote: Quote) {
    if (!quote.Scrip) return
    this.changed[topic].add(quote)
    if (this.isScheduled) return
    this.isScheduled = true
    beforePriceFrame(() => this.deliver())
  }

  private deliver() {
    const { changed } = this
    this.changed = noChanges()
    this.isScheduled = false
    endFadingTints()
    for (const [purpose, { held, receive }] of this.lists) {
      for (const quote of changed[subscriptions[purpose].topic]) {
        const id = idOf(quote.Scrip!)
        if (!held.has(id)) continue
        this.ticks.get(id)?.show(quote)
        if (receive) this.callReceiver(receive, quote)
      }
    }
  }

  private callReceiver(receive: Receiver<never>, quote: Quote) {
    const owner = this.owner
    safely(
      owner.constructor.name,
      'quotes',
      undefined,
      () => void receive.call(owner, copyOf(quote) as never),
    )
  }
}
