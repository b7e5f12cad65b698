import { AnalyticsService } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { openOrder, type Side } from '@/orderentry/public/open-order'
import { openQuote } from '@/scripinfo/public/open-quote'
import { withScrip } from '@/scrips/public/with-scrip'
import { go } from '@/ui/stack'
import type { EventCard } from '../events/events'
import { isSameList, myHoldingsId } from '../lists/kinds-of-list'
import type { WatchlistRow } from '../rows/watchlist-row'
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

  showOrderEntryFromEvents(side: Side, card: EventCard) {
    return this.withCard(card, (scrip) => openOrder(side, scrip))
  }

  openCard(card: EventCard) {
    return this.withCard(card, openQuote)
  }

  /** A card whose scrip could not be looked up with the others is tried once more. */
  private withCard(card: EventCard, open: (scrip: clsScripDetail) => unknown) {
    if (card.scripDetail) return open(card.scripDetail)
    const { mktid, token } = card.event
    return withScrip(this.page, { nMarketSegmentId: mktid, nToken: token }, open)
  }

  showRecommendations() {
    go('recommendation')
  }
}
