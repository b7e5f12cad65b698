import { computed, markRaw, shallowRef } from 'vue'
import type { OwnHolding } from '@/account/holdings'
import { clsScripKey } from '@/core/records'
import { g } from '@/core/state'
import type { clsTouchlineResponse } from '@/feed'
import { clsTradingMethod } from '@/market'
import { toWhole } from '@/market/figures/numbers'
import { toPaisa, valueAt, type Prices, type Stake } from './valuation'

function stakeOf(row: OwnHolding, availableOnly: boolean): Stake {
  const held = availableOnly ? row.sAllAvailable : row.TOTALFREEQUANTITY
  const quantity = toWhole(held) || 0
  const averagePrice = Math.max(0, Number(row.nBuyAvgPrice) || 0)
  const todaysPrice = Number(row.nTodayAvgBuyPrice) || averagePrice
  // The available quantity can leave out today's purchases, which must then not be valued either.
  const uncounted = Math.max(0, toWhole(row.TOTALFREEQUANTITY) - quantity) || 0
  const boughtToday = Math.min(quantity, Math.max(0, (toWhole(row.sCurvRecvFree) || 0) - uncounted))
  return {
    quantity: held === undefined ? undefined : quantity,
    averagePrice,
    InvestedValue: isQuoted(row) ? toPaisa(averagePrice * quantity) : 0,
    // Without any purchase price they count from the previous close, like the older shares.
    boughtToday: todaysPrice ? boughtToday : 0,
    todaysPrice,
  }
}

/** Only shares of the normal market have a live price. */
export const isQuoted = (row: OwnHolding) => Number(row.nNormal_MarketAllowed) === 1

/** A row of the holdings list. A quote only stores two prices; the figures are worked out when they are read. */
export class Holding {
  readonly scripKey: clsScripKey
  readonly exchange: string
  private readonly received
  private readonly quoted = shallowRef<Prices>()
  private readonly staked
  private readonly valued = computed(() => this.prices && valueAt(this.stake, this.prices))

  constructor(
    /** Distinct in the list, and the same in every load. */
    readonly key: string,
    row: OwnHolding,
    availableOnly: boolean,
  ) {
    this.scripKey = new clsScripKey(row.nMarketSegmentId, row.nToken)
    this.exchange = clsTradingMethod.getExchangeName(row.nMarketSegmentId)
    this.received = shallowRef(row)
    this.staked = computed(() => stakeOf(this.row, availableOnly))
    markRaw(this)
  }

  get row() {
    return this.received.value
  }
  get stake() {
    return this.staked.value
  }
  /** Undefined until the first quote, as is `value`. */
  get prices() {
    return this.quoted.value
  }
  get value() {
    return this.valued.value
  }
  get events() {
    return g.EventListKeyValue.getItem(`${this.row.nMapMarketSegmentId}_${this.row.nToken}`) ?? []
  }

  /** Until a share is traded, its previous close is its price. */
  take({ LTP, ClosePrice }: Pick<clsTouchlineResponse, 'LTP' | 'ClosePrice'>) {
    const closePrice = Number(ClosePrice) || 0
    const ltp = Number(LTP) || closePrice
    const before = this.prices
    if (ltp && (ltp !== before?.ltp || closePrice !== before.closePrice))
      this.quoted.value = { ltp, closePrice }
  }

  amend(fields: Partial<OwnHolding>) {
    this.received.value = { ...this.row, ...fields }
  }
}
