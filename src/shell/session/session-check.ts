import { clsConstants as c } from '@/core/constants'
import { asking, HttpService } from '@/core/http'
import { g } from '@/core/state'

/**
 * After a pause the session may be over. Any call to the gateway tells: an ended session's refusal makes the app log
 * out, and a failure of another kind says nothing.
 */
export async function checkSessionOnAppResume() {
  if (!g.User.logonSuccessFlag) return
  const path = `${c.AUTHENTICATION}${g.versionId}${c.C_S_API_AUTHENTICATION_PROFILE}`
  await HttpService.getJson(g.VirtualDirectory, asking(path))
}
