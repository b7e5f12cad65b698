import { checkGuestMode } from '@/core/guest-gate'
import { DetailsSheet } from '@/core/widgets/details-sheet'
import { quotesOf } from '@/feed'
import { openOrder } from '@/orderentry/public/open-order'
import { openQuote } from '@/scripinfo/public/open-quote'
import { findScrip } from '../shared/find-scrip'
import { offerToWatchlist } from '../shared/watchlist-scrip'
import type { CompanyEvent } from './market-event'

export interface EventDetailsProps {
  event: CompanyEvent
}
export interface EventDetailsEvents {
  close: []
}

/** One event, with the price of the company's share and the ways to trade and follow it. */
export class EventDetails extends DetailsSheet<EventDetailsProps, EventDetailsEvents> {
  private readonly quotes = quotesOf(this)
  private readonly scrip = this.props.event.scrip
  readonly tick = this.scrip && this.quotes.tick(this.scrip.key)
  /** A scrip is being looked up for an order. */
  disabledAll = false
  showWatchList = false

  onCreate() {
    if (this.scrip) this.quotes.want('touchline', [this.scrip.key])
  }

  scripInfoFromEvent() {
    return this.find(openQuote)
  }

  async showPopUpOrderEntry() {
    if (this.disabledAll || checkGuestMode()) return
    this.disabledAll = true
    try {
      await this.find((scrip) => openOrder('B', scrip))
    } finally {
      this.disabledAll = false
    }
  }

  addToGlobalWatchList() {
    if (!this.scrip) return
    offerToWatchlist(this.scrip.key, this.scrip.symbol)
    this.showWatchList = true
  }

  watchListSelectionCloseEvent() {
    this.showWatchList = false
  }

  protected report() {
    this.emit('close')
  }

  private async find(use: Parameters<typeof findScrip>[2]) {
    if (!this.scrip) return
    const { MapMktSegId, token } = this.scrip.key
    await findScrip(this, { nMarketSegmentId: MapMktSegId, nToken: token }, use)
  }
}
