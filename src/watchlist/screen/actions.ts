import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { lookUpScrips } from '@/services/scrips'
import { doPushBuySellAction } from '@/shell/public/open-recommended-order'
import { go, goByName } from '@/ui/stack'
import type { EventCard } from './events'
import { isSameList, myHoldingsId } from './kinds-of-list'
import { openOrder, openQuote, type Side } from './order-handover'
import type { WatchlistRow } from './watchlist-row'
import type { WatchlistPage } from './watchlist.page'

/** Where the rows and cards lead. */
export class WatchlistActions extends Model {
  constructor(private readonly page: WatchlistPage) {
    super()
  }

  /** A tap on a row: the quote above the list, where the broker offers it, else the quote's own screen. */
  openRow(row: WatchlistRow) {
    const opensOverlay =
      settings.quoteOverlay !== 'never' &&
      !g.User.isGuestUser &&
      !isSameList(this.page.selProfileId, myHoldingsId)
    if (opensOverlay) this.page.overlay.open(row)
    else openQuote(row.scripDetail)
  }

  /** The button at the end of a row. */
  showPopUpOrderEntry({ scripDetail }: WatchlistRow) {
    AnalyticsService.logActivities('TB_WATCHLIST', { symbol: scripDetail.symbol })
    openOrder('B', scripDetail)
  }

  async showOrderEntryFromEvents(side: Side, card: EventCard) {
    const scrip = await this.scripOf(card)
    if (scrip) openOrder(side, scrip)
  }

  async openCard(card: EventCard) {
    const scrip = await this.scripOf(card)
    if (scrip) openQuote(scrip)
  }

  /** A card whose scrip could not be looked up with the others is tried once more. */
  private async scripOf(card: EventCard) {
    const { mktid, token } = card.event
    const row = { nMarketSegmentId: mktid, nToken: token }
    card.scripDetail ??= (await lookUpScrips([row]).catch(() => []))[0]
    if (!card.scripDetail) toastservice.showAtBottom('Unable to get scrip details.')
    return card.scripDetail
  }

  showRecommendations() {
    go('recommendation')
  }

  /** What a push message has asked for while nobody was logged in. It is tried once. */
  async openPushed() {
    const order = g.pushOEObj
    if (order) {
      g.pushOEObj = undefined
      const scrip = `${order.MktSegId}$${order.Token}`
      await doPushBuySellAction(order.Action, { ...order.notificationobj, scrip })
    } else if (g.pushRedirectState) {
      // Left to a screen that fails to open, it would be tried again with every way back.
      const target = g.pushRedirectState
      g.pushRedirectState = ''
      goByName(target)
    }
  }
}
