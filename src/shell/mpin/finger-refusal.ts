import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import {
  askAdministrator,
  hasFollowedRefusal,
  isQuickLoginOver,
  isReactivable,
  readRefusal,
  signInSoon,
} from '../second-factor/refusal'

/** Says why a fingerprint login was refused; true when the client is suspended and can be re-activated. */
export function refuseFinger(reason: unknown) {
  const { code, message } = readRefusal(reason)
  if (isReactivable(code)) return true
  if (hasFollowedRefusal(code)) return false
  if (isQuickLoginOver(code)) signInSoon()
  const text = (code !== c.ECODE_RESPONSE_FAILURE && message) || askAdministrator
  if (code === c.ECODE_FINGERPRINT_AUTHORIZATION_FAILURE) toastservice.showWithButton(text)
  else toastservice.showAtBottom(text)
  return false
}
