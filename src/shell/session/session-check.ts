import { atMost } from '@/core/at-most'
import { clsConstants as c } from '@/core/constants'
import { asking, HttpService } from '@/core/http'
import { g } from '@/core/state'
import { settled } from '@/ui/stack'
import { isHeldByNotices, keepOnlyFor } from '../public/user/landing-page'
import { savedUser } from './saved/saved-users'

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
 * the screen would go with it: what was tapped then waits for the login of the client who was in view at the tap.
 */
export async function confirmSession() {
  const { userId } = g.User
  if (g.User.OCToken) {
    await atMost(
      3000,
      checkSessionOnAppResume().catch(() => undefined),
    )
    // The landing page may be opening.
    await settled()
    if (g.User.OCToken && !isHeldByNotices()) return
  }
  // The id of a guest, or one that was only typed, is no client's.
  const client = await savedUser(userId).catch(() => undefined)
  keepOnlyFor(client?.userId ?? '')
}
