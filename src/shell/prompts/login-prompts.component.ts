import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { Widget } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { fingerprintEnableScreen } from '@/credentials/credentials.routes'

/** 1 remind me later, 2 enable, 3 don't show again. */
export type BiometricChoice = 1 | 2 | 3

export class LoginPromptsComponent extends Widget<{ ready: boolean }, { openChange: [isOpen: boolean] }> {
  readonly promotionalData = CommonMethods.getPromotionalData()
  /** The banners are open. */
  isAdvertisementBannerExist = false
  /** The biometric offer is open. */
  fngPopUpDisplay = false

  get isOpen() {
    return this.isAdvertisementBannerExist || this.fngPopUpDisplay
  }

  onCreate() {
    this.observe(
      () => this.isOpen,
      (isOpen) => this.emit('openChange', isOpen),
    )
    this.observe(() => this.props.ready, this.getAdvertisement)
    this.after(1000, () => (this.fngPopUpDisplay = g.isFngStatus))
  }

  onWillEnter() {
    return this.getAdvertisement()
  }

  /** An open sheet handles the back key itself. The key gets here while one is still opening, and must not exit the app. */
  onBack() {
    return this.isOpen
  }

  /** Offers the banners once per login, on whichever main tab is ready first. */
  private async getAdvertisement() {
    const { User } = g
    if (!this.props.ready || User.bannerAlreadyShown) return
    User.bannerAlreadyShown = true
    this.isAdvertisementBannerExist = await CommonMethods.openAdvertisement(this.promotionalData)
  }

  /** Stores the answer, from which the next login decides whether to offer biometrics again. */
  async showFingerPrintPopupOnLogin(choice: BiometricChoice) {
    g.isFngStatus = this.fngPopUpDisplay = false
    const key = `${c.LOCAL_STORAGE_FINGERPRINT_POPUP}_${g.User.userId}`
    if (choice !== 2) return LocalStorageService.setItem(key, choice === 1)
    await LocalStorageService.remove(key)
    fingerprintEnableScreen.go('fngpopup')
  }
}
