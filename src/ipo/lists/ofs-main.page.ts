import { keepFresh } from '@/account/changes'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { fetchOFSData, type Offer } from '@/scrips/public/offers-for-sale'
import { failed, loading, ready, type Loaded } from '@/ui/components'

/** The offers for sale. */
export class OfsMainPage extends Screen {
  ofsList: Loaded<Offer[]> = loading()
  showSearch = false
  /** The offer whose sheet is open. */
  OFSOrderDetailsObj?: Offer

  /** Offers open and close overnight. */
  readonly load = keepFresh(this, () => ['day'], this.read)

  onCreate() {
    void AnalyticsService.setVisitedScreen('OFS MAIN', 'OFS_MAIN')
  }

  onWillEnter() {
    return this.load()
  }

  private async read() {
    this.ofsList = loading(this.ofsList)
    this.ofsList = await fetchOFSData(this.ofsList.data).then(
      ready,
      failed<Offer[]>('The offers for sale could not be loaded.', this.ofsList),
    )
  }

  ofsScripdetailsShow(offer: Offer) {
    this.OFSOrderDetailsObj = offer
  }

  receiveMessage() {
    this.OFSOrderDetailsObj = undefined
  }
}
