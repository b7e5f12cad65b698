import { g } from '@/core/state'
import { RestApiService } from '@/services/authentication'

/**
 * After a pause the session may be over. Any call to the gateway tells: an ended session's refusal makes the app log
 * out, and a failure of another kind says nothing.
 */
export async function checkSessionOnAppResume() {
  if (g.User.logonSuccessFlag) await RestApiService.getProfileResponse()
}
