import { readPlaces } from '@/account/holdings'
import { asLongAs } from '@/core/as-long-as'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { logError } from '@/core/log'
import { oneAtATime } from '@/core/one-at-a-time'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { clsTradingMethod } from '@/market'
import { openOrder, type Side } from '@/orderentry/public/open-order'
import { openQuote } from '@/scripinfo/public/open-quote'
import type { HoldingRow } from '@/services'
import { lookUpScrips, type RowOfScrip } from '@/services/scrips'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import type { Holding } from './holding'
import type { Holdings } from './holdings'

/** Where shares lie, each with its available, pledged, blocked and free quantity. */
const places = {
  "Today's": ['sCurRecvAvailable', 'sCurRecvPledge', 'sCurRecvBlock', 'sCurvRecvFree'],
  Receivable: ['sRecvAvailable', 'sRecvPledge', 'nTotalRecvBlock', 'sRecvFree'],
  Pool: ['sPOOLAvailable', 'nPOOLPledgeCollateralQty', 'nTotalPOOLBlock', 'sPOOLFree'],
  DP: ['sDPAvailable', 'nDPPledgeCollateralQty', 'nTotalDPBlock', 'sDPFree'],
} as const satisfies Record<string, (keyof HoldingRow)[]>

export interface BreakdownLine {
  place: string
  quantities: (number | undefined)[]
}

function scripOfPair(pair: string) {
  const [segment = '', nToken = ''] = pair.split(':')
  return { nMarketSegmentId: Number(segment), nToken }
}

const mayTradeOn = ({ nMarketSegmentId }: { nMarketSegmentId: number }) =>
  CommonMethods.isLoginAllowed(clsTradingMethod.GetMarketSegmentID(nMarketSegmentId))

/** The sheet of one holding, and the ways from it to the order ticket and the quote. */
export class HoldingSheet extends Model {
  showHoldingDetails = false
  showAditionalHoldingDetails = false
  /** A reload replaces the rows, so the holding is followed by its key. */
  private selectedKey?: string
  private failedBreakdown?: Holding
  private readonly once = oneAtATime()

  constructor(private readonly holdings: Holdings) {
    super()
  }

  get selectedHoldingItem() {
    return this.holdings.find(this.selectedKey)
  }

  get breakdown(): Loaded<BreakdownLine[]> {
    const holding = this.selectedHoldingItem
    if (!holding?.row.hasPlaces)
      return holding && holding === this.failedBreakdown
        ? failed<BreakdownLine[]>('The quantities could not be loaded.')()
        : loading()
    return ready(
      Object.entries(places).map(([place, fields]) => ({
        place,
        quantities: fields.map((field) => holding.row[field]),
      })),
    )
  }

  getHoldingDetailsData({ key }: Holding) {
    this.selectedKey = key
    this.showAditionalHoldingDetails = false
    this.showHoldingDetails = true
  }

  /** After a reload the holding may be gone, or be without its breakdown. */
  followReload() {
    if (!this.selectedHoldingItem) this.showHoldingDetails = false
    return this.loadBreakdown()
  }

  getHoldingDetailsDetails() {
    this.showAditionalHoldingDetails = !this.showAditionalHoldingDetails
    return this.loadBreakdown()
  }

  /** Bypasses the cache, whose quantities would not show a sale of the last minutes. */
  async loadBreakdown() {
    const holding = this.selectedHoldingItem
    const isShown = this.showHoldingDetails && this.showAditionalHoldingDetails
    if (!holding || !isShown || holding.row.hasPlaces) return
    this.failedBreakdown = undefined
    const { ISIN } = holding.row
    const ofShare = this.holdings.holdingData.filter(({ row }) => row.ISIN === ISIN)
    const found = await readPlaces(ISIN, ofShare.indexOf(holding)).catch(
      (error) => void logError('PortfolioPage', 'getHoldingDetailsDetails', error),
    )
    if (!found) return void (this.failedBreakdown = holding)
    const quantities = Object.values(places)
      .flat()
      .map((field) => [field, found[field]] as const)
    holding.amend({
      ...Object.fromEntries(quantities),
      hasPlaces: true,
      sCurRecvPledge: 0,
      sRecvPledge: 0,
      sAllAvailable: found.sAllAvailable,
    })
  }

  /** Opens the ticket on the holding's own exchange or, if the user may not trade there, on the first other one. */
  showOrderEntry(side: Side) {
    const row = this.selectedHoldingItem?.row
    if (!row) return
    const others = row.OtherSegmentTokens ?? ''
    const allowed = others.split(',').filter((pair) => pair && mayTradeOn(scripOfPair(pair)))
    const own = { nMarketSegmentId: row.nMapMarketSegmentId, nToken: row.nToken }
    const target = mayTradeOn(own) ? own : allowed.map(scripOfPair)[0]
    if (!target) return clsTradingMethod.showTradingNotAllowedAlert(AlertService)
    return this.leaveWith(target, (scrip, holding) =>
      openOrder(side, scrip, {
        pageSource: c.C_V_STOCKVIEW_PAGENO,
        fields: {
          buyQty: 0,
          sellQty: 0,
          recoId: '',
          orderQty: side === 'S' ? (holding.row.TOTALFREEQUANTITY ?? 0) : 0,
          // Another exchange has another price, which the ticket proposes itself.
          orderPrice: side === 'S' && target === own ? (holding.prices?.ltp ?? 0) : 0,
          productType: c.C_S_PRODUCTTYPE_DELIVERY_TEXT,
          segmentsAllowed: allowed.join() || others,
          isHoldingScrip: true,
        },
      }),
    )
  }

  /** Opens the quote of the scrip that the back office prefers for the holding. */
  openScripInfo() {
    const row = this.selectedHoldingItem?.row
    if (!row) return
    const preferred = { nMarketSegmentId: row.nPreferredMTMMarketSegmentId, nToken: row.nPreferredMTMToken }
    const own = { nMarketSegmentId: row.nMapMarketSegmentId, nToken: row.nToken }
    // Segment and token are taken as a pair: a token means another share on another exchange.
    const isNamed = Number(preferred.nMarketSegmentId) > 0 && Number(preferred.nToken) > 0
    return this.leaveWith(isNamed ? preferred : own, openQuote)
  }

  private leaveWith(target: RowOfScrip, open: (scrip: clsScripDetail, holding: Holding) => void) {
    const key = this.selectedKey
    return this.once(async () => {
      const lookUp = lookUpScrips([target]).catch(
        (error) => (logError('PortfolioPage', 'lookUpScrips', error), []),
      )
      const found = await asLongAs(() => this.showHoldingDetails && this.selectedKey === key, lookUp)
      const holding = this.selectedHoldingItem
      if (!found || !holding) return
      const [scrip] = found
      if (!scrip) return 'Unable to get scrip details.'
      this.showHoldingDetails = false
      open(scrip, holding)
      return undefined
    })
  }
}
