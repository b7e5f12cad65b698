import { SqliteService } from '@/core/database'
import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { appDetails, type DetailRow } from '../public/broker/app-details'

const taps = 5
const shownFor = 20_000

/** What the broker's help desk asks for when something does not work. Five quick taps on the version bring it up. */
export class AdvancedDetails extends Model {
  showAdvanceDiv = false
  clickCounter = 0
  lastTimeBackPress = 0
  timerPeriod = 5000
  StatusTime = ''
  scripCounts: { ExchangeSegment: string; doc_count: number }[] = []

  showMeSocketDetails() {
    if (Date.now() - this.lastTimeBackPress >= this.timerPeriod) {
      this.clickCounter++
      this.lastTimeBackPress = Date.now()
    } else if (this.clickCounter >= taps) {
      toastservice.showAtTop('Advance feature already enabled')
      this.showAdvanceDiv = true
    } else if (++this.clickCounter < taps) {
      const missing = taps - this.clickCounter
      toastservice.showAtTop(`you are ${missing} click away from advance feature.`)
    } else {
      void this.ContinuesUpdateContent()
      toastservice.showAtTop('Advance feature enabled now')
      this.showAdvanceDiv = true
      setTimeout(() => this.clearAdvanceDetails(), shownFor)
    }
  }

  clearAdvanceDetails() {
    this.showAdvanceDiv = false
    this.clickCounter = 0
  }

  async ContinuesUpdateContent() {
    this.StatusTime = new Date().toLocaleTimeString()
    this.scripCounts = (await SqliteService.getSqliteMetrics('SWD')) ?? []
  }

  get rows(): DetailRow[] {
    return [
      ...appDetails(),
      ['Time', this.StatusTime],
      ...this.scripCounts.map(({ ExchangeSegment, doc_count }): DetailRow => [
        ExchangeSegment,
        String(doc_count),
      ]),
    ]
  }
}
