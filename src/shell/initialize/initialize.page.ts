import { Screen } from '@/core/screen'
import { bringBackConfiguration } from '../start/kept-data'
import { hideSplash } from '../start/splash'
import { startUp } from './start-up'

/** The start picture, for as long as the first screen is not known. */
export class InitializePage extends Screen<{ isUnderWay?: boolean }> {
  /** It takes longer than usual: something should move. */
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
