import { computed, markRaw, type ComputedRef } from 'vue'
import { scripKeyOf, type Position } from '@/account/position'
import type { QuoteHolder, Tick } from '@/feed'
import { sumProfit, type Profit } from './totals'
import { valuePosition, type Valuation } from './valuation'

/**
 * Values positions from live quotes. A row or a total is worked out only when it is read after a price has changed,
 * and the holder changes prices once per frame.
 */
export class LiveValuations {
  private readonly valuations = new WeakMap<Position, ComputedRef<Valuation | undefined>>()
  private readonly profits = new WeakMap<readonly Position[], ComputedRef<Profit | undefined>>()
  private readonly priced = new Set<string>()

  constructor(private readonly quotes: QuoteHolder) {
    markRaw(this)
  }

  /** Subscribes to the scrips of these rows only. `onFirstPrice` runs when a scrip gets its first price. */
  follow(rows: readonly Position[], onFirstPrice?: () => void) {
    this.quotes.want('touchline', rows.map(scripKeyOf), ({ Scrip, LTP, ClosePrice }) => {
      if (!Scrip) return
      const key = `${Scrip.MktSegId}_${Scrip.token}`
      if (this.priced.has(key) || !(Number(LTP) || Number(ClosePrice))) return
      this.priced.add(key)
      onFirstPrice?.()
    })
  }

  tickOf(row: Position): Tick {
    return this.quotes.tick(scripKeyOf(row))
  }

  /** Returns nothing before the row's first price, and for a row that lacks a figure on which its value rests. */
  readonly valuationOf = (row: Position) => {
    let valuation = this.valuations.get(row)
    if (!valuation) {
      const tick = this.tickOf(row)
      valuation = computed(() => valuePosition(row, tick.LTP))
      this.valuations.set(row, valuation)
    }
    return valuation.value
  }

  /** The sums of a list, shared by all who show them. The list must not be changed in place. */
  profitOf(rows: readonly Position[]) {
    let profit = this.profits.get(rows)
    if (!profit) {
      profit = computed(() => sumProfit(rows, this.valuationOf))
      this.profits.set(rows, profit)
    }
    return profit.value
  }
}
