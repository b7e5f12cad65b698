import { markRaw, shallowRef } from 'vue'
import { holdingOf } from '@/account/holdings'
import type { clsScripDetail, clsScripKey } from '@/core/records'
import { Model, type Screen } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf, type clsBestFiveResponse, type clsTouchlineResponse } from '@/feed'
import { decimalsOf, profitOf } from '@/market/positions/holding-profit'
import { depthOfTouchline } from '@/scrips/public/depth-levels'
import { underlyingOf } from '@/services/scrips'
import { isSecurity } from './tabs'

/** Where the spot price of a contract comes from; shares have none. */
function underlyingKeyOf(scrip: clsScripDetail) {
  if (isSecurity(scrip)) return undefined
  return underlyingOf({
    nMarketSegmentId: scrip.scripDet.MapMktSegId,
    nAssetToken: scrip.AssetToken,
    sInstrumentName: scrip.InstrumentName,
  })
}

/** The live figures of the scrip on show: its price, market depth and day, the spot price, and the user's holding. */
export class LiveQuote extends Model {
  scrip: clsScripDetail
  private spotKey?: clsScripKey
  /** Replaced with each change of the depth, and never changed in place. */
  private readonly latest = markRaw({ depth: shallowRef<clsBestFiveResponse>() })
  private readonly quotes
  private readonly spotQuotes

  constructor(screen: Screen, scrip: clsScripDetail) {
    super()
    this.quotes = quotesOf(screen, { fullLtp: true })
    this.spotQuotes = quotesOf(screen, { fullLtp: true })
    this.scrip = scrip
  }

  /** Follows another scrip from now on. */
  initializeQuote(scrip: clsScripDetail) {
    this.scrip = scrip
    const isIndex = Number(scrip.spotIndex) === 1
    const withoutDepth = isIndex || g.User.isGuestUser
    // The screen below often shows the same depth; then there is no wait for the first one.
    this.latest.depth.value = withoutDepth ? undefined : this.quotes.lastDepth(scrip.scripDet)
    const [key, none] = [[scrip.scripDet], []]
    const take = (quote: clsTouchlineResponse) => (this.latest.depth.value = depthOfTouchline(quote))
    this.quotes.want('depth', withoutDepth ? none : key, (depth) => (this.latest.depth.value = depth))
    this.quotes.want('touchline', withoutDepth && !isIndex ? key : none, take)
    this.quotes.want('index', isIndex ? key : none, take)

    const spot = (this.spotKey = underlyingKeyOf(scrip))
    this.spotQuotes.want('touchline', spot && !spot.isIndex ? [spot] : none)
    this.spotQuotes.want('index', spot?.isIndex ? [spot] : none)
  }

  get depth() {
    return this.latest.depth.value
  }

  /** The price with its change. */
  get tick() {
    return this.quotes.tick(this.scrip.scripDet)
  }

  /** The price of a contract's underlying, if it has one. */
  get spotTick() {
    return this.spotKey && this.spotQuotes.tick(this.spotKey)
  }

  get holding() {
    return holdingOf(this.scrip)
  }

  /** Undefined until there is a price. */
  get profit() {
    return this.holding && profitOf(this.holding, this.tick.LTP, decimalsOf(this.scrip))
  }
}
