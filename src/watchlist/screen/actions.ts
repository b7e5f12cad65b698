import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { openOrder, type Side } from '@/orderentry/public/open-order'
import { openQuote } from '@/scripinfo/public/open-quote'
import { lookUpScrips } from '@/services/scrips'
import { go } from '@/ui/stack'
import type { EventCard } from './events'
import { isSameList, myHoldingsId } from './kinds-of-list'
import type { WatchlistRow } from './watchlist-row'
import type { WatchlistPage } from './watchlist.page'

/** Handles taps on the rows and on the event cards. */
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
}
