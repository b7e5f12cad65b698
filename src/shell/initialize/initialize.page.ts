import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AppInitService } from '@/core/sync'
import { settled } from '@/ui/stack'
import { openWaitingLink } from '../events/deep-links'
import { loadMenu } from '../menu/menu-frame'
import { getReadyForSession, giveFreePrices } from '../session/free-stream'
import { atMost } from '../start/at-most'
import { hideSplash } from '../start/first-route'
import { bringBackConfiguration, copyConfiguration, loadKeptData } from '../start/kept-data'
import { versionNoCheck, warnOfOldWebView } from './app-update'
import { applyConfiguration } from './configuration'
import { getCacheRoutes } from './content-files'
import { routeInitialize } from './first-screen'
import { loadDescriptor } from './scrip-database'

let hearsOfNewRoutes = false

/**
 * Shows the start picture until the configuration is there, and then opens the first screen: at once when the phone
 * has kept a configuration, else when the gateway has sent one.
 */
export class InitializePage extends Screen {
  /** It takes longer than usual: something should move. */
  isSlow = false

  onCreate() {
    AnalyticsService.setVisitedScreen('INITIALIZE', 'INITIALIZE')
    if (!hearsOfNewRoutes) g.pubsub.subscribe('CACHROUTERESET', getCacheRoutes)
    hearsOfNewRoutes = true
  }

  async onWillEnter() {
    this.after(1500, this.showProgress)
    const keptData = loadKeptData()
    const hasCopy = await bringBackConfiguration()
    if (hasCopy) this.setAppConfig()
    const isConfigured = (await keptData) || hasCopy
    if (isConfigured && !hasCopy) this.setAppConfig()
    const synced = AppInitService.initializeApp()
    // On a bad line nobody waits for ever: the sign-in can be there before the configuration is.
    const isInTime = isConfigured ? false : await atMost(20_000, synced)
    if (!isConfigured) this.setAppConfig()
    await synced
    if (!isInTime) this.setAppConfig(true)
    await copyConfiguration()
  }

  showProgress() {
    this.isSlow = true
    hideSplash()
  }

  /** The first pass starts the app. A second one only brings what a sync has changed. */
  setAppConfig(isSecondPass = false) {
    applyConfiguration()
    if (isSecondPass) return
    void this.openFirstScreen()
    void loadDescriptor()
  }

  async openFirstScreen() {
    openWaitingLink()
    if (!g.User.sessionId) giveFreePrices(g.User)
    void this.warn()
    if (g.isSdkMode) await (await import('../sso/sdk-login')).sdkLoginProcess()
    else await routeInitialize()
    await settled()
    if (settings.hidesSplashAtOnce) hideSplash()
    loadMenu()
    await getReadyForSession()
  }

  /** Opens over whatever screen is there by then. */
  async warn() {
    await warnOfOldWebView()
    if (!g.isSdkMode) await versionNoCheck()
  }
}
