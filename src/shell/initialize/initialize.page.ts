import { Screen } from '@/core/screen'
import { bringBackConfiguration } from '../start/kept-data'
import { hideSplash } from '../start/splash'
import { startUp } from './start-up'

/** The start-up screen, shown until the first screen is known. */
export class InitializePage extends Screen<{ isUnderWay?: boolean }> {
  /** The start is taking longer than usual, so show a progress indicator. */
  isSlow = false

  async onWillEnter() {
    this.after(1500, this.showProgress)
    if (!this.params.isUnderWay) await startUp(await bringBackConfiguration())
  }

  showProgress() {
    this.isSlow = true
    hideSplash()
  }
}
