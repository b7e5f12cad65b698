import { markRaw } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { clsScripKey } from '@/core/records'
import { g } from '@/core/state'
import type { QuoteHolder } from '@/feed'
import { clsTradingMethod } from '@/market'
import { profitOf } from '@/market/positions/holding-profit'
import type { IndexConstituentRow } from '@/scripmaster/public/constituent-row'
import type { IndexConstituent } from '@/services'

const decimals = 2

/** A share of an index, with its live price, what the client holds of it, and what is to happen to it. */
export class Constituent {
  readonly id: string
  readonly Exchange: string

  constructor(
    readonly Symbol: string,
    readonly key: clsScripKey,
    private readonly quotes: Pick<QuoteHolder, 'tick'>,
  ) {
    this.id = `${key.MktSegId}_${key.token}`
    this.Exchange = clsTradingMethod.getExchangeName(key.MktSegId)
    markRaw(this)
  }

  get tick() {
    return this.quotes.tick(this.key)
  }

  /** The free quantity; 0 for none. */
  get held() {
    return Number(g.User.HoldingHash.get(this.id)?.TOTALFREEQUANTITY) || 0
  }

  profitAt(price: string) {
    const holding = g.User.HoldingHash.get(this.id)
    return holding && profitOf(holding, price, decimals)
  }

  get hots() {
    return g.EventListKeyValue.getItem(`${this.key.MapMktSegId}_${this.key.token}`) ?? []
  }

  /** As the search among the constituents takes it. */
  asFound(): IndexConstituentRow {
    const { hasQuote, LTP, NetChangeInRs, PercNetChange, LTPTrend } = this.tick
    return {
      Symbol: this.Symbol,
      nToken: this.key.token,
      nMarketSegmentId: this.key.MktSegId,
      Exchange: this.Exchange,
      hots: this.hots,
      holding: this.held || '',
      ...this.profitAt(LTP),
      LTP: hasQuote ? LTP : '–',
      NetChangeInRs: hasQuote ? NetChangeInRs : '',
      PercNetChange: hasQuote ? PercNetChange : '',
      colorTrend: LTPTrend,
    }
  }
}

/** The shares of an index on its own exchange. Those that it does not list are left out. */
export function constituentsOf(
  rows: readonly IndexConstituent[],
  indexSegment: number,
  quotes: Pick<QuoteHolder, 'tick'>,
) {
  return rows.flatMap((row) => {
    const listing = indexSegment === c.C_V_NSE_CASH ? row.ScripData_NSE : row.ScripData_BSE
    if (!listing) return []
    const segment = clsTradingMethod.GetMarketSegmentID(listing.MarketSegmentId)
    return new Constituent(
      (row.Symbol || listing.Symbol).trim(),
      new clsScripKey(segment, listing.MAVOCode),
      quotes,
    )
  })
}
