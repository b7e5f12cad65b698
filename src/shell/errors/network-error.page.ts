import { BackButtonService, ParamService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { d } from '@/core/state'
import { isOnline, offlineText } from '../events/network'
import { isUATEnvironment, openStart } from '../start/first-route'

/** The app was started without a network. It waits here until somebody asks for another try. */
export class NetworkErrorPage extends Screen {
  isUATEnvironment = isUATEnvironment
  isTrying = false

  onWillEnter() {
    AnalyticsService.setVisitedScreen('NETWORK ERROR', 'NETWORK_ERROR')
    this.isUATEnvironment ||= Boolean(ParamService.myParam)
  }

  onWillLeave() {
    ParamService.myParam = undefined
  }

  async networkReferesh() {
    if (this.isTrying) return
    this.isTrying = true
    d.NetWorkConnected = await isOnline()
    this.isTrying = false
    if (d.NetWorkConnected) await openStart(this.isUATEnvironment)
    else toastservice.showAtBottom(offlineText)
  }

  onBack() {
    void BackButtonService.backButton('SIGNIN')
    return true
  }
}
