import { isEquity } from '@/account/holdings'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService, logError } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { Widget } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf } from '@/feed'
import { recommendationSteps, type RecoStep } from '@/notifications/public/recommendation-steps'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { checkMayTrade } from '@/orderentry/public/open-order'
import { recommendedOrder } from '@/orderentry/public/recommended-order'
import { listingsOf } from '@/scrips/public/share-listings'
import { getRecommendations, isOver } from '@/services/events/recommendations'
import type { RecommendationRow } from '@/services/records'
import type { Loaded } from '@/ui/components'

const actions = { Buy: c.C_S_ORDER_BUY_TEXT, Sell: c.C_S_ORDER_SELL_TEXT } as const

/** A call with what the broker has said of it since. */
export interface RecoCall {
  id: string
  readonly isOver: boolean
  steps: RecoStep[]
}

const callOf = (row: RecommendationRow): RecoCall => ({
  id: String(row.sRecoId),
  // The quote may stand on the phone overnight.
  get isOver() {
    return isOver(row)
  },
  steps: recommendationSteps(row.sRecoDetails),
})

/** The broker's calls on a scrip. They are loaded once, and trade the scrip that the tab is about at the moment. */
export class RecommendationsTab extends Widget<{ scrip: clsScripDetail; shown: boolean }> {
  readonly isGuestMode = g.User.isGuestUser
  recoData: Loaded<readonly RecoCall[]> = { state: 'loading' }
  /** The calls whose follow-ups are listed. */
  private expanded: readonly string[] = []
  private readonly quotes = quotesOf(this, { fullLtp: true })
  private isAsked = false

  onCreate() {
    if (this.isGuestMode) return
    this.observe(() => [this.props.shown, this.props.scrip], this.follow)
    this.follow()
  }

  /** While the tab is hidden it takes no prices. */
  private follow() {
    const { shown, scrip } = this.props
    this.quotes.want('touchline', shown ? [scrip.scripDet] : [])
    if (shown && !this.isAsked) void this.getRecommendation()
  }

  get tick() {
    return this.quotes.tick(this.props.scrip.scripDet)
  }

  async getRecommendation() {
    this.isAsked = true
    this.recoData = { state: 'loading' }
    try {
      const rows = (await Promise.all((await this.subjects()).map(recommendationsOf))).flat()
      const calls = rows
        .filter((row) => !isOver(row))
        .map(callOf)
        .filter(({ steps }) => steps.length)
      this.recoData = { state: 'ready', data: calls }
    } catch (error) {
      logError('ScripinfoPage', 'getRecommendation', error)
      this.recoData = { state: 'failed', reason: 'Recommendations could not be loaded.' }
    }
  }

  /** A call names a share by one of its listings. Those on the share would be wrong for a contract. */
  private async subjects() {
    const { scrip } = this.props
    const listings = isEquity(scrip) ? await listingsOf(scrip) : []
    return listings.length ? listings : [scrip]
  }

  isExpanded({ id }: RecoCall) {
    return this.expanded.includes(id)
  }

  showfollowReco({ id }: RecoCall) {
    this.expanded = [...this.expanded, id]
  }

  hidefollowReco({ id }: RecoCall) {
    this.expanded = this.expanded.filter((other) => other !== id)
  }

  showRecoOrderEntry(call: RecoCall, { advice, entryPrice, targetPrice, stopLossPrice, id }: RecoStep) {
    if (advice !== 'Buy' && advice !== 'Sell') return
    if (call.isOver) return toastservice.showAtBottom('This recommendation is no longer valid.')
    const { scrip } = this.props
    AnalyticsService.logActivities(`${advice.toUpperCase()}_SCRIPINFO_RECO`, { symbol: scrip.symbol })
    if (!checkMayTrade(scrip)) return
    try {
      const prices = { price: entryPrice, slprice: stopLossPrice, sqprice: targetPrice }
      const order = recommendedOrder(actions[advice], { scrip: '', ...prices, recoId: id }, scrip)
      // A cover order goes out at the market.
      if (order.productType === c.C_S_PRODUCTTYPE_MP_TEXT) order.orderPrice = 0
      orderTicket.go(order)
    } catch (error) {
      logError('ScripinfoPage', 'showRecoOrderEntry', error)
      toastservice.showAtBottom('Unable to open order entry, kindly contact administrator.')
    }
  }
}

const recommendationsOf = ({ scripDet }: clsScripDetail) =>
  getRecommendations(1, { nMarketSegmentId: scripDet.MapMktSegId, nToken: scripDet.token })
