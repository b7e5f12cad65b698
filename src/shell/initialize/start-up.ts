import { atMost } from '@/core/at-most'
import { clsConstants } from '@/core/constants'
import { AnalyticsService } from '@/core/log'
import { safely } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AppInitService } from '@/core/sync'
import { current, findRoute, settled } from '@/ui/stack'
import { openWaitingLink } from '../events/deep-links'
import { loadMenu } from '../menu/menu-frame'
import { applyFreeFeed, getReadyForSession } from '../session/free-stream'
import { agreeOnKey } from '../start/handshake'
import { copyConfiguration, loadKeptData } from '../start/kept-data'
import { notificationPluginInitialize } from '../start/notifications'
import { hideSplash } from '../start/splash'
import { versionNoCheck, warnOfOldWebView } from './app-update'
import { applyConfiguration, applySettings, loadContent } from './configuration'
import { getCacheRoutes } from './content-files'
import { routeInitialize } from './first-screen'

/** Runs one step of the start. A failure is logged and the start continues. */
const step = (method: string, work: () => unknown) => void safely('InitializePage', method, undefined, work)

let hearsOfNewRoutes = false

/**
 * Loads the configuration and chooses the first screen, once: immediately with a restored copy, else when the database
 * or the gateway delivers one, or after a timeout. A later configuration only updates the settings.
 */
export async function startUp(hasCopy: boolean) {
  step('setVisitedScreen', () => AnalyticsService.setVisitedScreen('INITIALIZE', 'INITIALIZE'))
  if (!hearsOfNewRoutes) g.pubsub.subscribe('CACHROUTERESET', getCacheRoutes)
  hearsOfNewRoutes = true

  // Network and database work would only delay a screen that needs neither.
  if (hasCopy) await atMost(500, setAppConfig())
  void agreeOnKey()
  notificationPluginInitialize().catch(() => undefined)
  const isConfigured = (await loadKeptData()) || hasCopy
  if (isConfigured && !hasCopy) void setAppConfig()
  if (isConfigured) step('loadContent', loadContent)

  const synced = AppInitService.initializeApp()
  // On a bad connection, show the sign-in without waiting any longer for the configuration.
  const isInTime = !isConfigured && (await atMost(20_000, synced))
  if (!isConfigured) {
    void setAppConfig()
    step('loadContent', loadContent)
  }
  await synced
  if (!isInTime) step('setAppConfig', applyConfiguration)
  await copyConfiguration()
}

/** Opens the first screen with the configuration at hand. Resolves when it has been rendered. */
async function setAppConfig() {
  step('setAppConfig', applySettings)
  if (!g.User.sessionId) applyFreeFeed(g.User)
  // The link may decide the first screen.
  await safely('InitializePage', 'openWaitingLink', undefined, openWaitingLink)
  if (settings.hidesSplashAtOnce && current.value) hideSplash()
  // The dialogs open over whatever screen is there by then.
  step('warnOfOldWebView', warnOfOldWebView)
  if (g.isSdkMode) await (await import('../sso/sdk-login')).sdkLoginProcess()
  else {
    step('versionNoCheck', versionNoCheck)
    await routeInitialize()
  }
  await settled()
  // Not every possible first screen hides the splash screen itself.
  hideSplash()
  await atMost(1000, drawn())
  loadMenu()
  step('getReadyForSession', getReadyForSession)
  // Preload the screen that most users open next, while they type.
  step('preload', () => findRoute(clsConstants.C_S_PAGE_ROUTE_WATCHLIST)?.load())
}

/** Waits for the first screen's frames, which preloading would delay. */
async function drawn() {
  for (let frame = 0; frame < 4; frame++) await new Promise((resolve) => requestAnimationFrame(resolve))
}
