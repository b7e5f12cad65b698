import { clsConstants as c } from '@/core/constants'
import { asking, HttpService } from '@/core/http'
import { g } from '@/core/state'

/**
 * Checks whether the session expired in the background. Any gateway request will do: the interceptor logs the user out
 * when it is refused for that reason.
 */
export async function checkSessionOnAppResume() {
  if (!g.User.logonSuccessFlag) return
  const path = `${c.AUTHENTICATION}${g.versionId}${c.C_S_API_AUTHENTICATION_PROFILE}`
  await HttpService.getJson(g.VirtualDirectory, asking(path))
}
