import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { fetchOFSData, type Offer } from '@/scrips/public/offers-for-sale'

/** The offers for sale. */
export class OfsMainPage extends Screen {
  ofsList: Loaded<Offer[]> = loading()
  showSearch = false
  /** The offer whose sheet is open. */
  OFSOrderDetailsObj?: Offer

  onCreate() {
    void AnalyticsService.setVisitedScreen('OFS MAIN', 'OFS_MAIN')
    void this.load()
  }

  async load() {
    this.ofsList = loading()
    this.ofsList = await fetchOFSData().then(
      ready,
      failed<Offer[]>('The offers for sale could not be loaded.'),
    )
  }

  ofsScripdetailsShow(offer: Offer) {
    this.OFSOrderDetailsObj = offer
  }

  receiveMessage() {
    this.OFSOrderDetailsObj = undefined
  }
}
