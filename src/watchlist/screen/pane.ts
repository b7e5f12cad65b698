import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import type { WatchlistPage } from './watchlist.page'

const withoutCards = {
  loading: "'Don't Miss' is being loaded.",
  ready: "No data for 'Don't Miss section!!!",
  failed: "'Don't Miss' could not be loaded. Trying again.",
}

/** The list lies on a pane. Pulled down by its head, it uncovers the "Don't Miss" cards. */
export class WatchlistPane extends Model {
  /** `top` leaves the whole screen to the list. */
  stop: 'top' | 'middle' | 'bottom' = 'middle'
  /** The cards show while a finger pulls. */
  private isPulled = false

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  get showEvents() {
    return this.stop === 'bottom' || this.isPulled
  }

  get stops() {
    const banners = this.page.sheets.promotionalData.length ? 132 : 0
    return { top: -45, middle: 0, bottom: 156 + banners }
  }

  drag(top: number) {
    this.isPulled = top > 0
  }

  dragEnd() {
    this.isPulled = false
  }

  showDontMissCard() {
    if (this.close()) return
    const { events } = this.page
    if (events.isDontMissExists) return this.showDetails()
    toastservice.showAtBottom(withoutCards[events.state])
    events.catchUp()
  }

  /** Makes room for the cards, if there are any. */
  showDetails() {
    if (this.page.events.isDontMissExists) this.stop = 'bottom'
  }

  /** The end of a list of funds gets the whole screen; its beginning gives the head back. */
  scrollWatchList({ scrollTop, clientHeight, scrollHeight }: HTMLElement) {
    // A list that would fit then could never be scrolled back.
    const isLong = scrollHeight - clientHeight > -this.stops.top
    if (scrollTop <= 0) this.stop = 'middle'
    else if (isLong && scrollTop + clientHeight >= scrollHeight - 1) this.stop = 'top'
  }

  /** True when the cards were open. */
  close() {
    const wasOpen = this.stop === 'bottom'
    if (wasOpen) this.stop = 'middle'
    return wasOpen
  }
}
