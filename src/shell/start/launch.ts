import { BackButtonService } from '@/core/browser'
import { CrashReportService } from '@/core/log'
import { g } from '@/core/state'
import { bringMissingConfiguration } from '../initialize/configuration'
import { RouterHistoryService } from '../router-history'
import { applicationStart, SSLPinningCheck } from './application-start'
import { pluginsInitialize } from './device-details'
import { setTheme } from './theme'

/** Starts the app and opens its first screen. */
export function launch() {
  void setTheme().catch(() => undefined)
  void pluginsInitialize()
  RouterHistoryService.initRouterListening()
  BackButtonService.watchlists.exist = async () => {
    const { WatchlistService } = await import('@/services/watchlists')
    return (await WatchlistService.getWatchlistProfile()) !== undefined
  }
  g.pubsub.subscribe('MENU_THEME', setTheme)
  g.pubsub.subscribe('LOGIN_SUCCESS', () => void CrashReportService.registerCrash())
  g.pubsub.subscribe('NW:SWITCH', () => void bringMissingConfiguration())
  return g.isSSLPinning ? SSLPinningCheck() : applicationStart()
}
