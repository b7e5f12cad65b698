import { toastservice } from '@/core/dialogs'
import { SqliteService } from '@/core/database'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'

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

  get rows(): [label: string, value: string][] {
    const { User } = g
    const yesNo = (value: boolean) => (value ? 'Connected' : 'Not connected')
    return [
      ['Server', g.VirtualDirectory],
      ['Broadcast', User.brodcastSocketUrl],
      ['Broadcast state', String(g.broadcastState)],
      ['Broadcast socket', yesNo(g.isBroadcastConnected)],
      ['Order messages', User.messagetSocketUrl],
      ['Message socket', yesNo(g.isSocketIOConnected)],
      ['Redis', yesNo(g.isRedisConnected)],
      ['Manager', User.managerIP],
      ['Tenant', g.ComId],
      ['SubTenant', g.SubComId],
      ['Environment', g.ENVMODE],
      ['Version', settings.shownVersion],
      ['App version', d.AppVersion],
      ['Build', g.buildVersion],
      ['Build date', g.buildDate],
      ['Package', d.AppPackageName],
      ['Scrip database', g.dbBuildVersion],
      ['Database server', settings.scripDatabaseServer],
      ['Web view', d.DeviceWebViewVersion],
      // The device id is the password of a fingerprint login, and this panel ends up in screenshots.
      ['UDID', d.DeviceUDID && `••••${d.DeviceUDID.slice(-4)}`],
      ['User', `${User.userName} ${User.userId} ${User.aliasID}`.trim()],
      ['Login time', User.loginTime ?? ''],
      ['Guest', String(User.isGuestUser)],
      ['Time', this.StatusTime],
      ...this.scripCounts.map(({ ExchangeSegment, doc_count }): [string, string] => [
        ExchangeSegment,
        String(doc_count),
      ]),
    ]
  }
}
