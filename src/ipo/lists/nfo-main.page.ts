import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { fetchNFOWatchList, keptNewFunds, type NewFund } from '../public/new-funds'

/** The new fund offers, open and to come. */
export class NfoMainPage extends Screen {
  NFOPastData: Loaded<NewFund[]> = loading()
  showSearch = false
  /** The offer whose sheet is open. */
  NFOrderDetailsObj?: NewFund

  onCreate() {
    void AnalyticsService.setVisitedScreen('NFO MAIN', 'NFO_MAIN')
    const kept = keptNewFunds()
    if (kept.length) this.NFOPastData = ready(kept)
    else void this.load()
  }

  async load() {
    this.NFOPastData = loading()
    this.NFOPastData = await fetchNFOWatchList().then(
      ready,
      failed<NewFund[]>('The new fund offers could not be loaded.'),
    )
  }

  viewNFODetails(fund: NewFund) {
    this.NFOrderDetailsObj = fund
  }

  receiveMessage() {
    this.NFOrderDetailsObj = undefined
  }
}
