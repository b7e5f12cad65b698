import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { app } from '@/platform/app'
import { hideSplash } from '../start/splash'

/** Shown when the server's certificate is not trusted. The user can only exit the app. */
export class CertificateIssuePage extends Screen {
  secondsLeft = 20
  private stopCounting = () => {}

  onWillEnter() {
    AnalyticsService.setVisitedScreen('CERTIFICATE ISSUE')
    hideSplash()
    this.stopCounting = this.every(1000, this.tick)
  }

  tick() {
    if (this.secondsLeft > 0) this.secondsLeft--
    else this.exit()
  }

  exit() {
    this.stopCounting()
    void app.exit()
  }

  /** The back key leaves the app too. */
  onBack() {
    this.exit()
    return true
  }
}
