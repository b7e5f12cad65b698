import { clsConstants as c, type PriceTab } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { hasExits } from '@/exchange/orders/products'
import { keyOfScrip } from '@/services/scrips'
import { isCashScrip } from '@/services/scrips/information'
import { readPreferredExchange } from '../public/preferred-exchange'
import { isOnShow } from '../sending/host'
import { grantedProducts } from '../ticket/products'
import type { PopupOrderEntry } from '../ticket/ticket.page'
import { ExchangeChooser } from './exchange-chooser'
import { fillExchangeSegments, getExchangeList, otherPairsOf } from './listings'
import { ScripStatistics } from './statistics'

/** The exchanges that list the ticket's security, and the moves between them. */
export class TicketMarket extends Model {
  /** The order of these changes only with the preferred exchange, so that no chip moves under the finger. */
  exchangeScripList: clsScripDetail[]
  readonly chooser: ExchangeChooser
  readonly statistics: ScripStatistics

  constructor(private readonly page: PopupOrderEntry) {
    super()
    this.exchangeScripList = [page.draft.scrip]
    this.chooser = new ExchangeChooser(page)
    this.statistics = new ScripStatistics(page)
  }

  /** Only shares have chips. A contract's other listings are in the depth sheet. */
  get hasChips() {
    return isCashScrip(this.page.draft.scrip)
  }

  /**
   * Whether the user is asked for the exchange: for a holding, and wherever the broker treats exchanges alike. An order
   * that comes with its terms, also one of a cart, moves only by its chips.
   */
  get asksForExchange() {
    const { mode, objOEDetail } = this.page
    if (mode.modifyFlag || mode.reorderFlag || mode.isOrderCart || !this.hasChips) return false
    const others = otherPairsOf(objOEDetail.scripDetl!, objOEDetail.segmentsAllowed ?? '')
    return settings.isExchangeNeutral || others.length > 0
  }

  isCurrent(listing: clsScripDetail) {
    return keyOfScrip(listing) === keyOfScrip(this.page.draft.scrip)
  }

  /** Finds the listings of a share, then moves to the preferred one or asks the user. */
  async start() {
    const { page } = this
    if (!this.hasChips || page.mode.modifyFlag) return
    const { priceTab } = page.draft
    const prefers = this.asksForExchange && settings.offersPreferredExchange
    const [listings, preferred] = await Promise.all([
      this.findListings(),
      prefers ? readPreferredExchange().catch(() => '') : '',
    ])
    if (page.lifespan.phase === 'gone') return
    this.exchangeScripList = listings
    page.wantDepth(listings)

    // A slow reply must not change an order that the user has gone on with.
    const hasOwnExits = page.draft.exits !== null && !page.mode.isRecommendation
    const hasOwnTerms = hasOwnExits || page.chosen.validity !== '' || page.draft.priceTab !== priceTab
    const isOccupied = page.sheet || page.sending.busy || hasOwnTerms
    const isUndisturbed = isOnShow(page) && !isOccupied
    const favourite = this.putFirst(preferred)
    if (favourite && isUndisturbed && this.takesOrder(favourite)) this.toggleHoldingExchange(favourite)
    if (!isOnShow(page)) return
    await page.products.offerOtherExchange(listings, this.moveTo)
    const hasChoice = listings.filter((listing) => grantedProducts(listing).length).length > 1
    if (this.asksForExchange && !preferred && hasChoice && isUndisturbed) this.chooser.open('order')
  }

  /** An order with a stop-loss must not lose it because its client prefers an exchange that has no such orders. */
  private takesOrder(listing: clsScripDetail) {
    const { product } = this.page.draft
    const granted = grantedProducts(listing)
    return hasExits(product) ? granted.some((one) => one === product) : granted.length > 0
  }

  private async findListings() {
    const { draft, objOEDetail } = this.page
    const listings = await getExchangeList(draft.scrip)
    if (listings.length > 1 || !this.asksForExchange) return listings
    return fillExchangeSegments(draft.scrip, objOEDetail.segmentsAllowed ?? '').catch(() => {
      if (isOnShow(this.page)) toastservice.showAtBottom('Unable to get scrip details.')
      return listings
    })
  }

  /** A contract's listings are among all contracts of its symbol, so they are looked up only for the depth sheet. */
  async findContractListings() {
    const { page } = this
    if (this.hasChips || page.mode.modifyFlag || !page.isSingleOrder || this.exchangeScripList.length > 1)
      return
    this.exchangeScripList = await getExchangeList(page.draft.scrip)
    // All of them stay live: a move takes its limit from the depth that is held for the listing.
    page.wantDepth(this.exchangeScripList)
  }

  /** Puts the listing of this mapped segment first, and returns it. */
  putFirst(mappedSegment: string) {
    const listing = this.exchangeScripList.find(
      ({ scripDet }) => String(scripDet.MapMktSegId) === mappedSegment,
    )
    if (listing)
      this.exchangeScripList = [listing, ...this.exchangeScripList.filter((one) => one !== listing)]
    return listing
  }

  /**
   * The move of the chooser and of the preferred exchange, which starts over on the first price tab. The legs of a
   * recommendation hold on the other exchange too.
   */
  toggleHoldingExchange(listing: clsScripDetail) {
    const { mode, exits } = this.page
    if (this.isCurrent(listing)) return
    this.moveTo(listing, mode.isFromNetposition ? c.C_S_ORDER_MARKET_TEXT : c.C_S_ORDER_LIMIT_TEXT)
    void exits.start()
  }

  moveTo(listing: clsScripDetail, priceTab?: PriceTab) {
    if (!this.isCurrent(listing)) this.page.setScrip(listing, priceTab)
  }
}
