import { BackButtonService, SdkCommunicationService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { current, onBackAtRoot, root } from '@/ui/stack'

/** The first screens of a user without a session. */
const entrances: string[] = [c.C_S_PAGE_ROUTE_INIT, c.C_S_PAGE_ROUTE_SIGNIN, c.C_S_PAGE_ROUTE_MPIN]

/** Handles the back key on the last screen of the stack, when that screen does not handle it. */
function leaveRoot() {
  const screen = current.value?.name ?? c.C_S_PAGE_ROUTE_INIT
  const hasSession = g.User.sessionId !== ''
  // Without a session there is no way to a watchlist.
  const hasHome = hasSession && screen !== c.C_S_PAGE_ROUTE_WATCHLIST
  if (g.isSdkMode) return hasHome ? root(c.C_S_PAGE_ROUTE_WATCHLIST) : SdkCommunicationService.closeSession()
  if (!hasSession && !entrances.includes(screen)) return root(c.C_S_PAGE_ROUTE_SIGNIN)
  return BackButtonService.backButton(hasHome ? 'MARKET' : 'WATCHLIST')
}

export const backButtonEvent = () => onBackAtRoot(leaveRoot)
