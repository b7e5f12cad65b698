import { Tour } from '@/core/tour'
import { isScreenCovered } from '@/ui/overlays'
import type { WatchlistPage } from './watchlist.page'

const hints = [
  { id: 'btnWatch', text: 'To view scrip details' },
  { id: 'btnWatchlistDrpdwn', text: 'To create and delete watchlist' },
  { id: 'btnWatchlistDontMiss', text: 'List of scrips with events' },
  { id: 'btnWatchlistAdd', text: 'To add scrips in the watchlist' },
]

export const watchlistTour = (page: WatchlistPage): Tour =>
  new Tour('watchlist', hints, {
    // The first hint points at the first row.
    canStart: () =>
      page.lifespan.phase === 'shown' &&
      page.filterWatchlistScripts.length > 0 &&
      !page.mfSegmentSelected &&
      !page.sheets.isAnyOpen &&
      !isScreenCovered(),
    // The "Don't Miss" cards are visible only during their hint.
    onChange: (hint) => (hint?.id === 'btnWatchlistDontMiss' ? page.pane.showDetails() : page.pane.close()),
  })
