import { keepFresh } from '@/account/changes'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { todaysNewFunds, type NewFund } from '../public/new-funds'

/** The new fund offers, open and to come. */
export class NfoMainPage extends Screen {
  NFOPastData: Loaded<NewFund[]> = loading()
  showSearch = false
  /** The offer whose sheet is open. */
  NFOrderDetailsObj?: NewFund

  /** Offers open and close overnight. */
  readonly load = keepFresh(this, () => ['day'], this.read)

  onCreate() {
    void AnalyticsService.setVisitedScreen('NFO MAIN', 'NFO_MAIN')
  }

  onWillEnter() {
    return this.load()
  }

  private async read() {
    this.NFOPastData = loading(this.NFOPastData)
    this.NFOPastData = await todaysNewFunds().then(
      ready,
      failed<NewFund[]>('The new fund offers could not be loaded.', this.NFOPastData),
    )
  }

  viewNFODetails(fund: NewFund) {
    this.NFOrderDetailsObj = fund
  }

  receiveMessage() {
    this.NFOrderDetailsObj = undefined
  }
}
