import { computed, markRaw, shallowRef } from 'vue'
import type { ScripRow } from '@/core/database'
import type { clsScripKey } from '@/core/records'
import type { clsTouchlineResponse, QuoteHolder } from '@/feed'
import { feedKeyOf, keyOfRow, underlyingOf } from '@/services/scrips'
import {
  dateDiffernece,
  greeks,
  impliedVolatility,
  interestRate,
  type Greeks,
  type OptionType,
} from './greeks'

export interface Analytics extends Greeks {
  /** In percent. */
  IV: number
}

interface Activity {
  /** A guest's quotes have none. */
  openInterest?: number
  /** The change of the open interest in percent, as the feed writes it. */
  percentChange: string
  volume: number
}

/** One option of a chain with its live figures. They change only while the chain has its row in view. */
export class ChainContract {
  readonly id: string
  readonly key: clsScripKey
  readonly type: OptionType
  readonly strike: number
  private readonly underlying?: clsScripKey
  private readonly lastActivity = shallowRef<Activity>()
  /** Until the first trade of the day the price is the previous close, which says nothing about today's volatility. */
  private readonly isTraded = computed(() => Boolean(this.activity?.volume))
  private readonly solved = computed(() => this.solve())

  constructor(
    readonly row: ScripRow,
    private readonly quotes: Pick<QuoteHolder, 'tick'>,
  ) {
    this.id = keyOfRow(row)
    this.key = feedKeyOf(row)
    this.type = row.sOptionType === 'CE' ? 'CE' : 'PE'
    // Not `nStrikePrice`, which is multiplied by the decimal locator.
    this.strike = Number(row.nStrikePrice1)
    this.underlying = underlyingOf(row)
    markRaw(this)
  }

  get tick() {
    return this.quotes.tick(this.key)
  }

  /** Undefined until the first quote. */
  get activity() {
    return this.lastActivity.value
  }

  /** Solved when it is read, so that rows that don't show it cost nothing. Undefined without an implied volatility. */
  get analytics() {
    return this.solved.value
  }

  takeQuote({ OpenInt, PercOpenInt, Volume }: clsTouchlineResponse) {
    const [openInterest, volume] = [OpenInt ? Number(OpenInt) || 0 : undefined, Number(Volume) || 0]
    const before = this.activity
    if (
      before?.volume === volume &&
      before.openInterest === openInterest &&
      before.percentChange === PercOpenInt
    )
      return
    this.lastActivity.value = { openInterest, percentChange: PercOpenInt, volume }
  }

  private solve(): Analytics | undefined {
    if (!this.underlying || !this.isTraded.value) return undefined
    const spot = Number(this.quotes.tick(this.underlying).LTP)
    const days = dateDiffernece(this.row.nExpiryDate1)
    const terms = { type: this.type, spot, strike: this.strike, rate: interestRate, days }
    const IV = impliedVolatility(terms, Number(this.tick.LTP))
    return IV === undefined ? undefined : { IV, ...greeks(terms, IV) }
  }
}

/** One row of a chain. A side is missing where the strike has no such contract. */
export interface StrikeRow {
  strike: number
  /** "22000", "83.2500" */
  text: string
  CE?: ChainContract
  PE?: ChainContract
}
