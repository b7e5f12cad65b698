import { ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { showAppUpdatePopup } from '../initialize/app-update'
import { go, root } from '@/ui/stack'

/** What a login call rejects with: a refusal of the gateway, with or without a code, or a bare text. */
export function readRefusal(reason: unknown) {
  const { errorCode, message } = Object(reason) as { errorCode?: unknown; message?: unknown }
  return { code: String(errorCode ?? '').trim(), message: typeof message === 'string' ? message : '' }
}

/** The reason as a text to show. */
export const messageOf = (reason: unknown) =>
  readRefusal(reason).message ||
  (typeof reason === 'string' ? reason : 'Oops something went wrong. Please try again.')

/** The text for a refusal without a code. */
export const uncoded = (message: string, otherwise: string) =>
  message.trim().toUpperCase() === 'API KEY MUST BE PROVIDED.'
    ? 'Could not fetch app details. Please restart application.'
    : message || otherwise

export const askAdministrator = 'Oops something went wrong, Kindly contact administrator.'

/** The broker lets suspended clients come back on a page of his. */
export const isReactivable = (code: string) =>
  code === c.ECODE_USER_SUSPENDED && Boolean(settings.accountOpening?.reekycurl)

export const isQuickLoginOver = (code: string) =>
  code === c.ECODE_UNSUCESSFUL_MPIN_FINGERPRINT_LOGIN ||
  code === c.ECODE_UNSUCESSFUL_MPIN_FINGERPRINT_INVALID_PASSWORD_LOGIN

/** What is answered with something else than a text, after whichever quick login; true when it was that. */
export function hasFollowedRefusal(code: string) {
  if (code === c.ECODE_PWD_EXPIRED) {
    toastservice.showAtBottom('Your Password has expired.')
    ParamService.myParam = undefined
    go(c.C_S_PAGE_ROUTE_CHANGEPASSWORD)
  } else if (code === c.ECODE_VERSION_CHECK) {
    void showAppUpdatePopup(true)
  } else {
    return false
  }
  return true
}

/** The client must sign in with his password. He gets the time to read why. */
export function signInSoon() {
  ParamService.myParam = 'mpinlogin'
  setTimeout(() => {
    // Unless he has found another way in.
    if (!g.User.sessionId) root(c.C_S_PAGE_ROUTE_SIGNIN)
  }, 1500)
}
