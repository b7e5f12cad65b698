import { clsConstants as c } from '@/core/constants'
import { asking, HttpService } from '@/core/http'
import { g } from '@/core/state'
import { settled } from '@/ui/stack'
import { noteWhoTaps } from '../public/user/landing-page'
import { atMost } from '../start/at-most'

/**
 * Checks whether the session expired in the background. Any gateway request will do: the interceptor logs the user out
 * when it is refused for that reason.
 */
export async function checkSessionOnAppResume() {
  if (!g.User.logonSuccessFlag) return
  const path = `${c.AUTHENTICATION}${g.versionId}${c.C_S_API_AUTHENTICATION_PROFILE}`
  await HttpService.getJson(g.VirtualDirectory, asking(path))
}

/**
 * To be awaited before a tapped notification or a link opens a screen. The session may have ended in the background, and
 * the screen would go with it: what was tapped then waits for the login.
 */
export async function confirmSession() {
  noteWhoTaps()
  if (!g.User.OCToken) return
  await atMost(
    3000,
    checkSessionOnAppResume().catch(() => undefined),
  )
  // The landing page may be opening.
  await settled()
}
