/*
 * Lets the user retry after an offline start. A retry asks for the connection again, records the
 * answer in shared state, and then either goes on to the start of the app or shows a toast and
 * stays.
 */
import { BackButtonService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { d } from '@/core/state'
import { isOnline, offlineText } from '../events/network'
import { networkErrorScreen } from '../shell.routes'
import { isUATEnvironment, openStart } from '../start/first-route'

/** Shown when the app starts offline, until the user retries. */
export class NetworkErrorPage extends Screen {
  /**
   * With `??`, a false that was handed over still counts; only a missing value falls back to the
   * import.
   */
  readonly isUATEnvironment = networkErrorScreen.take() ?? isUATEnvironment
  isTrying = false

  onWillEnter() {
    AnalyticsService.setVisitedScreen('NETWORK ERROR', 'NETWORK_ERROR')
  }

  async networkReferesh() {
    // Ignores further taps while a check is running.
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
