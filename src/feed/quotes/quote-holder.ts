import { ADD, REMOVE } from '@/core/constants/live-data-operations'
import type { clsScripKey } from '@/core/records'
import { safely } from '@/core/screen/guard'
import { g } from '@/core/state'
import { clsResponseStore } from '../store'
import { beforeNextFrame } from './frame'
import { indexKey, roads, type Purpose, type Quote, type Quotes } from './purposes'
import { endFadingTints, tickSource, type Tick, type TickSource } from './tick'

type Scrips = ReadonlyMap<string, clsScripKey>
type Receiver<P extends Purpose> = (quote: Quotes[P]) => unknown

/** One list of scrips: what the screen wants, and what the feed has been asked for. */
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

/** Guests get their quotes by HTTP, and the feed keeps those apart. */
function lastQuote(scrip: clsScripKey) {
  const { getLTPTouchLineResponseObject, getTouchLineResponseObject } = clsResponseStore
  const quote = (g.User.isGuestUser ? getLTPTouchLineResponseObject : getTouchLineResponseObject)(
    scrip.toString(),
  )
  return quote?.Scrip && quote
}

/** The feed goes on writing into its record, and screens write into theirs. */
const copyOf = (quote: Quote): Quote =>
  isDepth(quote)
    ? { ...quote, BestFiveData: quote.BestFiveData.map((level) => ({ ...level })) }
    : { ...quote }

/**
 * Stands between a screen and the feed: the screen says which scrips it wants, and gets a copy of each quote that has
 * changed, once per frame. Made by `quotesOf`.
 */
export class QuoteHolder {
  private readonly lists = new Map<Purpose, List>()
  private readonly ticks = new Map<string, TickSource>()
  private changed = noChanges()
  private isShown = false
  private isWaiting = false

  constructor(
    private readonly owner: object,
    private readonly fullLtp: boolean,
  ) {}

  /** From now on exactly these scrips are wanted for a purpose; `[]` ends it. `receive` gets their quotes. */
  want<P extends Purpose>(purpose: P, scrips: readonly clsScripKey[], receive?: Receiver<P>) {
    const keys = purpose === 'index' ? scrips.map(indexKey) : scrips
    const wanted = new Map(keys.map((key) => [idOf(key), key]))
    this.lists.set(purpose, { wanted, held: this.lists.get(purpose)?.held ?? none, receive })
    this.settle()
  }

  /** The last quote of a scrip, for a row that is only being made. */
  last(scrip: clsScripKey): Quotes['touchline'] | undefined {
    const quote = lastQuote(scrip)
    return quote && { ...quote }
  }

  /** The live texts of a scrip, for the row that shows them. */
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

  /** The screen comes into view, and with it everything that it has wanted. */
  resume() {
    if (this.isShown) return
    this.isShown = true
    g.pubsub.subscribe('MTLRES', this.onTouchline)
    g.pubsub.subscribe('B5RES', this.onDepth)
    g.pubsub.subscribe('FEED_OPENED', this.askAgain)
    this.settle()
  }

  /** The screen is left: it holds nothing until it comes back. */
  pause() {
    if (!this.isShown) return
    this.isShown = false
    g.pubsub.unsubscribe('MTLRES', this.onTouchline)
    g.pubsub.unsubscribe('B5RES', this.onDepth)
    g.pubsub.unsubscribe('FEED_OPENED', this.askAgain)
    this.settle()
  }

  /** Tells the feed the difference between what it was asked for and what is wanted now. */
  private settle() {
    for (const [purpose, list] of this.lists) {
      const { held } = list
      list.held = this.isShown ? list.wanted : none
      const missing = keysWithout(list.held, held)
      const surplus = keysWithout(held, list.held)
      const { ask, answers } = roads[purpose]
      if (missing.length) ask(ADD, missing, this.fullLtp)
      if (surplus.length) ask(REMOVE, surplus, this.fullLtp)
      for (const key of missing) {
        const known = answers === 'MTLRES' && lastQuote(key)
        if (known) this.note('MTLRES', known)
      }
    }
  }

  /** The screen has outlived a session. What it held went with that, and to give it back would rob another screen. */
  private readonly askAgain = () => {
    for (const list of this.lists.values()) list.held = none
    this.settle()
  }

  private readonly onTouchline = (quote: Quote) => this.note('MTLRES', quote)
  private readonly onDepth = (quote: Quote) => this.note('B5RES', quote)

  private note(topic: 'MTLRES' | 'B5RES', quote: Quote) {
    if (!quote.Scrip) return
    this.changed[topic].add(quote)
    if (this.isWaiting) return
    this.isWaiting = true
    beforeNextFrame(() => this.deliver())
  }

  private deliver() {
    const { changed } = this
    this.changed = noChanges()
    this.isWaiting = false
    endFadingTints()
    for (const [purpose, { held, receive }] of this.lists) {
      for (const quote of changed[roads[purpose].answers]) {
        const id = idOf(quote.Scrip!)
        if (!held.has(id)) continue
        this.ticks.get(id)?.show(quote)
        if (receive) this.hand(receive, quote)
      }
    }
  }

  private hand(receive: Receiver<never>, quote: Quote) {
    const owner = this.owner
    safely(
      owner.constructor.name,
      'quotes',
      undefined,
      () => void receive.call(owner, copyOf(quote) as never),
    )
  }
}
