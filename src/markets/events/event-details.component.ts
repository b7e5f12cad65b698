import { checkGuestMode } from '@/core/guest-gate'
import { DetailsSheet } from '@/core/widgets/details-sheet'
import { quotesOf } from '@/feed'
import { openOrder } from '@/orderentry/public/open-order'
import { openQuote } from '@/scripinfo/public/open-quote'
import { withScrip } from '@/scrips/public/with-scrip'
import { rowOfKey } from '@/services/scrips'
import type { ScripToAdd } from '@/watchlist/public/scrip-to-add'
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
  watchlistScrip?: ScripToAdd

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
    if (this.scrip) this.watchlistScrip = { Scrip: this.scrip.key, searchText: this.scrip.symbol }
  }

  watchListSelectionCloseEvent() {
    this.watchlistScrip = undefined
  }

  protected report() {
    this.emit('close')
  }

  private async find(use: Parameters<typeof withScrip>[2]) {
    if (this.scrip) await withScrip(this, rowOfKey(this.scrip.key), use)
  }
}
