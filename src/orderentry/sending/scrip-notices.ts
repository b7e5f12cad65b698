import { fetchMarketStatus, takesAfterMarketOrders } from '@/account/after-market'
import { changesOf } from '@/account/changes'
import { getHoldingsData } from '@/account/holdings'
import { atMost } from '@/core/at-most'
import { clsAppConfigConstants as keys } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type { OrderDraft } from '@/exchange/orders/draft'
import { isShare } from '@/exchange/orders/quantity'
import type { MarketStatusRow } from '@/services'
import { confirmBan, isBanned, noticesExpiry } from '../public/bans'
import { fetchCaution, storedCautionOf, type Caution } from '../public/cautions'
import { loadPriceBands } from '../public/price-band-question'
import { isOnShow, type SendingHost } from './host'

/** How long the order button waits for replies that are still missing. */
const patience = 10_000

/**
 * Whether an order's after-market mark is that of its market. A pending order keeps its own, and so does a box that the
 * client has set. An order that closes a position never has one.
 */
export const followsMarket = (order: OrderDraft) =>
  !order.original && !order.hasOwnAmo && !order.closesPosition

/** What the exchange and the broker have to say about the ticket's scrip before it is ordered. */
export class ScripNotices extends Model {
  caution: Caution | undefined
  private MarketStatus: MarketStatusRow[] = []
  private loading: Promise<unknown> = Promise.resolve()
  private banAnswered: Promise<unknown> = Promise.resolve()
  private loads = 0
  private expiry = 0
  /** How often the markets had changed when their state was last read. */
  private marketChanges = 0

  constructor(
    private readonly host: SendingHost,
    private readonly isSent: () => boolean,
    private readonly onBanDeclined: () => void,
  ) {
    super()
  }

  /** "" unless the scrip's series must be delivered. */
  get T2TScripErrorMsg() {
    const { scripDet, Series } = this.host.draft.scrip
    const own = Series?.trim()
    const isListed = settings.tradeToTrade.some(
      ({ segment, series }) => segment === scripDet.MapMktSegId && own && series.includes(own),
    )
    if (!isListed) return ''
    return (
      g.dMsgMaster.getItem(keys.APP_T2T_SCRIP_ERROR_MESSAGE) ||
      'You are placing order in Trade to trade Scrip and Intraday square off is not allowed.'
    )
  }

  /** Drops what was known of the previous scrip and asks about the draft's. */
  load() {
    const { scrip } = this.host.draft
    const turn = ++this.loads
    this.expiry = noticesExpiry()
    const isCurrent = () => turn === this.loads
    this.caution = undefined
    if (g.User.isGuestUser) return
    this.loading = Promise.allSettled([
      this.loadCaution(scrip, isCurrent),
      this.checkMarketStatus(scrip, isCurrent),
      this.checkBan(scrip, isCurrent),
      loadPriceBands(),
      // Only a sale without a power of attorney uses them, and it can do without.
      isShare(scrip) && atMost(3000, getHoldingsData()),
    ])
  }

  /** Waits for the replies, up to a limit, and for the user's answer to a ban. */
  async settled() {
    if (Date.now() >= this.expiry) this.load()
    // Kept, so that a reply that never comes delays only the first tap.
    this.loading = atMost(patience, this.loading)
    await this.loading
    await this.banAnswered
  }

  private async loadCaution(scrip: clsScripDetail, isCurrent: () => boolean) {
    if (this.host.mode.modifyFlag) return
    this.caution = storedCautionOf(scrip)
    const caution = await fetchCaution(scrip)
    if (isCurrent()) this.caution = caution
  }

  /** Reads the state of the markets again, if one may have opened or closed since. */
  async followMarket() {
    const { draft } = this.host
    if (g.User.isGuestUser || !followsMarket(draft)) return
    if (this.marketChanges === changesOf(['markets'])) return
    await this.readMarkets()
    const takesAmo = takesAfterMarketOrders(this.MarketStatus, draft.scrip)
    if (takesAmo !== undefined && followsMarket(draft)) draft.isAmo = takesAmo
  }

  private async readMarkets() {
    this.marketChanges = changesOf(['markets'])
    const rows = await fetchMarketStatus()
    if (rows.length) this.MarketStatus = rows
    return rows
  }

  private async checkMarketStatus(scrip: clsScripDetail, isCurrent: () => boolean) {
    const { draft, mode } = this.host
    if (!followsMarket(draft)) return
    const isFirst = !this.MarketStatus.length
    if (isFirst) await this.readMarkets()
    const takesAmo = takesAfterMarketOrders(this.MarketStatus, scrip)
    if (!isCurrent() || takesAmo === undefined || !followsMarket(draft)) return
    draft.isAmo = takesAmo || (isFirst && mode.isOrderCart && draft.isAmo)
  }

  /** Marks an order that is being confirmed as its market is now, which may have opened since the ticket did. */
  async updateMark(order: OrderDraft, isConfirming: () => boolean) {
    if (!followsMarket(order) || this.host.mode.isOrderCart) return
    const asked = this.readMarkets()
    // Later the mark stays: the client has read that the order waits. `send` tells them if its market has opened.
    const rows = (await (order.isAmo ? atMost(2000, asked) : asked)) ?? []
    const takesAmo = takesAfterMarketOrders(rows, order.scrip)
    if (takesAmo === undefined || !isConfirming()) return
    order.isAmo = this.host.draft.isAmo = takesAmo
  }

  private async checkBan(scrip: clsScripDetail, isCurrent: () => boolean) {
    if (!(await isBanned(scrip)) || !isCurrent() || !isOnShow(this.host) || this.isSent()) return
    this.banAnswered = confirmBan().then((goesOn) => goesOn || this.onBanDeclined())
  }
}
