/*
 * Backs the settings screen, where most choices are handed on to shared preference functions or to
 * other screens. What depends on the kind of user is read once at construction, while theme, font
 * size and chart are read from shared state on each access. The landing page and the segment load
 * once on creation, but the login switches are read again on every entry, because setting one up
 * happens on another screen.
 */
import { BrowserService, ParamService } from '@/core/browser'
import { menuTitle } from '@/core/browser/menu-title'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { changePasswordScreen } from '@/credentials/credentials.routes'
import {
  chooseChartSource,
  chooseFontSize,
  chooseTheme,
  LandingChoice,
} from '@/shell/public/user/user-preferences'
import { go } from '@/ui/stack'
import { SecondLogins } from './second-logins'
import { SegmentChoice } from './segment-choice'

/** The user's preferences and the ways to log in. Inside a host app, only what concerns orders and the first page. */
export class SettingsPage extends Screen {
  readonly hdrName = menuTitle('settings', 'Settings')
  readonly isSdkMode = g.isSdkMode
  readonly isGuest = g.User.isGuestUser
  /** The account may use an authenticator, but need not. */
  readonly showTOTP = g.User.ptnType === 'TOTP_OPT'
  readonly landing = new LandingChoice()
  readonly segment = new SegmentChoice()
  readonly logins = new SecondLogins()

  onCreate() {
    delete ParamService.dynamicMenu
    void AnalyticsService.setVisitedScreen('APPLICATION SETTINGS', 'SETTINGS')
    g.logManager.writeUserAnalytics('SettingsPage', '', 'VISIT')
    // Not awaited, so the segment reads 'None' until the storage has answered.
    void this.segment.load()
    return this.landing.getLandingPage(g.User.userId)
  }

  /**
   * Guests and users inside a host app get no check of their number and no reading of the login
   * switches.
   */
  onWillEnter() {
    if (this.isGuest || this.isSdkMode) return
    // Runs alongside, so a slow profile request does not hold up the switches.
    void this.logins.checkMobile()
    return this.logins.verifyFingerPrintAvalOnDevice()
  }

  onBack() {
    const { otpStep } = this.logins
    // Read before `close()`, so that the result tells whether the back key was used up by closing
    // the OTP step.
    const isOpen = otpStep.ShowOTPConfirm
    if (isOpen) otpStep.close()
    return isOpen
  }

  get currentTheme() {
    return g.defaultTheme
  }

  ThemeToggleChange(theme: string) {
    return chooseTheme(theme)
  }

  get currentSize() {
    return g.User.defaultFontSize
  }

  updateFontPreference(size: string) {
    return chooseFontSize(size)
  }

  get chartArray() {
    // The ids become text because the user's `chartEndpoint` is compared with `===`: an id of 2
    // has to match '2'.
    return settings.chartSources.map(({ id, name }) => ({ value: String(id), text: name }))
  }

  /**
   * A stored source that is no longer offered falls back to the first: with sources 1 and 2, a
   * stored '3' gives '1'. Without any sources the result is undefined.
   */
  get currentChart() {
    const { chartEndpoint } = g.User
    return this.chartArray.some(({ value }) => value === chartEndpoint)
      ? chartEndpoint
      : this.chartArray[0]?.value
  }

  chartChange(id: string) {
    return chooseChartSource(id)
  }

  orderProductType() {
    go('order-product-type')
  }

  showPushTopics() {
    go('push-notifications')
  }

  showInAppNotifications() {
    go('in-app-notifications')
  }

  changePassword() {
    // Without a single sign-on entry, or with one that has no URL, the app's own screen opens.
    const { url, title = '', openmode, openmodeios } = settings.singleSignOn ?? {}
    if (url) BrowserService.openLink(title, url, { openmode, openmodeios })
    else changePasswordScreen.go({ pageSource: 'settingChangePass' })
  }

  changeMpin() {
    go('changempin')
  }
}
