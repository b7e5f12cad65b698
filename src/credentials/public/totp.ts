import { g } from '@/core/state'
import { deleteTotp } from '@/services/authentication/recovery'
import { replyText } from '@/services/gateway'
import { savedUser, saveUser } from '@/shell/public/login/saved-user'

/** Records on this phone whether the logged-in user's logins ask for an authenticator code. */
export async function markTotp(TOTPEnable: 'Y' | 'N') {
  const user = await savedUser(g.User.userId)
  if (user) await saveUser({ ...user, TOTPEnable })
}

/**
 * Ends the authenticator codes of the logged-in user and returns the gateway's message. Rejects when the gateway refuses
 * or cannot be reached; codes are then still asked for, so the switch must stay on.
 */
export async function disableTotp() {
  const reply = await deleteTotp()
  if (reply.status !== 'success') throw reply
  await markTotp('N')
  return replyText(reply)
}
