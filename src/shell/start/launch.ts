import { BackButtonService } from '@/core/browser'
import { g } from '@/core/state'
import { applicationStart, SSLPinningCheck } from './application-start'
import { pluginsInitialize } from './device-details'

/** The way from the first line of script to the first screen. */
export function launch() {
  void pluginsInitialize()
  BackButtonService.watchlists.exist = async () => {
    const { WatchlistService } = await import('@/services/watchlists')
    return (await WatchlistService.getWatchlistProfile()) !== undefined
  }
  return g.isSSLPinning ? SSLPinningCheck() : applicationStart()
}
