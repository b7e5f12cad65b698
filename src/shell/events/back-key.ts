import { BackButtonService, SdkCommunicationService } from '@/core/browser'
import { clsConstants } from '@/core/constants'
import { g } from '@/core/state'
import { current, onBackAtRoot, root } from '@/ui/stack'

const isWatchlist = () => current.value?.name === clsConstants.C_S_PAGE_ROUTE_WATCHLIST

/** What the back key does on a screen below which there is none, when the screen has no use for it itself. */
function leaveRoot() {
  // Without a session there is no way to a watchlist, only out of the app.
  const hasHome = g.User.sessionId !== '' && !isWatchlist()
  if (!g.isSdkMode) return BackButtonService.backButton(hasHome ? 'MARKET' : 'WATCHLIST')
  if (isWatchlist()) return SdkCommunicationService.closeSession()
  root(clsConstants.C_S_PAGE_ROUTE_WATCHLIST)
}

export const backButtonEvent = () => onBackAtRoot(leaveRoot)
