import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { pageAddress } from '@/platform/browser'
import { back, type Screens } from '@/ui/stack'

/** Shows an outside web page under the app's own header. */
export class IframeContainerPage extends Screen<Screens['iframe-container']> {
  readonly menuUrl = frameAddress(this.params.url)
  readonly hdrName = this.params.menuName ?? ''

  onCreate() {
    AnalyticsService.setVisitedScreen('IFRAME CONTAINER', 'IFRAME_CONTAINER')
  }

  goBack() {
    back()
  }
}

/**
 * Returns the address if it is a complete http or https one. Addresses come from the server: a "javascript:" address
 * would run with the app's session, and an empty or relative one would load the app itself into the frame.
 */
function frameAddress(url = '') {
  try {
    return pageAddress(new URL(url).href)
  } catch {
    return undefined
  }
}
