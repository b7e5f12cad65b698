import { AnalyticsService } from '@/core/log'
import { safely, Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AppInitService } from '@/core/sync'
import { settled } from '@/ui/stack'
import { loadMenu } from '../menu/menu-frame'
import { getReadyForSession, giveFreePrices } from '../session/free-stream'
import { atMost } from '../start/at-most'
import { hideSplash } from '../start/first-route'
import { bringBackConfiguration, copyConfiguration, loadKeptData } from '../start/kept-data'
import { versionNoCheck, warnOfOldWebView } from './app-update'
import { applyConfiguration } from './configuration'
import { getCacheRoutes } from './content-files'
import { routeInitialize } from './first-screen'

let hearsOfNewRoutes = false

/** What is loaded for later would hold up the frames in which the first screen is drawn. */
async function drawn() {
  for (let frame = 0; frame < 4; frame++) await new Promise((resolve) => requestAnimationFrame(resolve))
}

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
    const hasCopy = await safely('InitializePage', 'bringBackConfiguration', false, bringBackConfiguration)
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

  /** The first pass starts the app, whatever the configuration is like. A second one only brings what has changed. */
  setAppConfig(isSecondPass = false) {
    safely('InitializePage', 'setAppConfig', undefined, applyConfiguration)
    if (!isSecondPass) void this.openFirstScreen()
  }

  async openFirstScreen() {
    if (!g.User.sessionId) giveFreePrices(g.User)
    if (settings.hidesSplashAtOnce) hideSplash()
    // These open over whatever screen is there by then.
    void safely('InitializePage', 'warnOfOldWebView', undefined, warnOfOldWebView)
    if (g.isSdkMode) await (await import('../sso/sdk-login')).sdkLoginProcess()
    else {
      void safely('InitializePage', 'versionNoCheck', undefined, versionNoCheck)
      await routeInitialize()
    }
    await settled()
    // Not every screen that can be the first one knows that it is.
    hideSplash()
    await atMost(1000, drawn())
    loadMenu()
    await getReadyForSession()
  }
}
