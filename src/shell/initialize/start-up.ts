import { clsConstants } from '@/core/constants'
import { AnalyticsService } from '@/core/log'
import { safely } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AppInitService } from '@/core/sync'
import { current, findRoute, settled } from '@/ui/stack'
import { openWaitingLink } from '../events/deep-links'
import { loadMenu } from '../menu/menu-frame'
import { getReadyForSession, giveFreePrices } from '../session/free-stream'
import { atMost } from '../start/at-most'
import { agreeOnKey } from '../start/handshake'
import { copyConfiguration, loadKeptData } from '../start/kept-data'
import { notificationPluginInitialize } from '../start/notifications'
import { hideSplash } from '../start/splash'
import { versionNoCheck, warnOfOldWebView } from './app-update'
import { applyConfiguration, applySettings, loadContent } from './configuration'
import { getCacheRoutes } from './content-files'
import { routeInitialize } from './first-screen'

/** Whatever fails on the way is reported, and the start goes on. */
const step = (method: string, work: () => unknown) => void safely('InitializePage', method, undefined, work)

let hearsOfNewRoutes = false

/**
 * From the configuration to the first screen, which is chosen once: at once when a copy of the configuration has been
 * brought back, else when the database or the gateway has given one, or neither has in time. What the gateway sends
 * later only changes the settings.
 */
export async function startUp(hasCopy: boolean) {
  step('setVisitedScreen', () => AnalyticsService.setVisitedScreen('INITIALIZE', 'INITIALIZE'))
  if (!hearsOfNewRoutes) g.pubsub.subscribe('CACHROUTERESET', getCacheRoutes)
  hearsOfNewRoutes = true

  // Network and database would only get in the way of a screen that needs neither.
  if (hasCopy) await atMost(500, setAppConfig())
  void agreeOnKey()
  notificationPluginInitialize().catch(() => undefined)
  const isConfigured = (await loadKeptData()) || hasCopy
  if (isConfigured && !hasCopy) void setAppConfig()
  if (isConfigured) step('loadContent', loadContent)

  const synced = AppInitService.initializeApp()
  // On a bad line nobody waits for ever: the sign-in can be there before the configuration is.
  const isInTime = !isConfigured && (await atMost(20_000, synced))
  if (!isConfigured) {
    void setAppConfig()
    step('loadContent', loadContent)
  }
  await synced
  if (!isInTime) step('setAppConfig', applyConfiguration)
  await copyConfiguration()
}

/** Opens the first screen on the configuration that there is. Resolves when it has been drawn. */
async function setAppConfig() {
  step('setAppConfig', applySettings)
  step('openWaitingLink', openWaitingLink)
  if (!g.User.sessionId) giveFreePrices(g.User)
  if (settings.hidesSplashAtOnce && current.value) hideSplash()
  // The dialogs open over whatever screen is there by then.
  step('warnOfOldWebView', warnOfOldWebView)
  if (g.isSdkMode) await (await import('../sso/sdk-login')).sdkLoginProcess()
  else {
    step('versionNoCheck', versionNoCheck)
    await routeInitialize()
  }
  await settled()
  // Not every screen that can be the first one knows that it is.
  hideSplash()
  await atMost(1000, drawn())
  loadMenu()
  step('getReadyForSession', getReadyForSession)
  // Where most clients go next; it comes while they type.
  step('preload', () => findRoute(clsConstants.C_S_PAGE_ROUTE_WATCHLIST)?.load())
}

/** What is loaded for later would hold up the frames in which the first screen is drawn. */
async function drawn() {
  for (let frame = 0; frame < 4; frame++) await new Promise((resolve) => requestAnimationFrame(resolve))
}
