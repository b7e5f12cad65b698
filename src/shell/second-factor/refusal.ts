import { ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type { Opened } from '@/ui/overlays'
import { go, root } from '@/ui/stack'
import { showAppUpdatePopup } from '../initialize/app-update'
import { forgetUser } from '../session'

/** What a login call rejects with: a refusal of the gateway, with or without a code, or a bare text. */
export function readRefusal(reason: unknown) {
  const { errorCode, message } = Object(reason) as { errorCode?: unknown; message?: unknown }
  return { code: String(errorCode ?? '').trim(), message: typeof message === 'string' ? message : '' }
}

export const tryAgain = 'Oops something went wrong. Please try again.'

/** A rejection, or a reply that says no, as a text to show. */
export function messageOf(reason: unknown) {
  if (typeof reason === 'string') return reason
  return (
    (reason as { errorString?: string } | undefined)?.errorString || readRefusal(reason).message || tryAgain
  )
}

let complaint: Opened<unknown> | undefined

/** Says what went wrong, until it has been read or the client tries again. */
export function complain(text: string) {
  withdrawComplaint()
  complaint = toastservice.showWithButton(text)
}

/** What was said about the last try must not stand over the next one, nor over the session that it opens. */
export function withdrawComplaint() {
  void complaint?.close()
  complaint = undefined
}

/** The text for a refusal without a code. */
export const uncoded = (message: string, otherwise: string) =>
  message.trim().toUpperCase() === 'API KEY MUST BE PROVIDED.'
    ? 'Could not fetch app details. Please restart application.'
    : message || otherwise

export const askAdministrator = 'Oops something went wrong, Kindly contact administrator.'

/** The broker lets suspended clients come back on a page of his. */
export const isReactivable = (code: string) =>
  code === c.ECODE_USER_SUSPENDED && Boolean(settings.accountOpening?.reekycurl)

const isQuickLoginOver = (code: string) =>
  code === c.ECODE_UNSUCESSFUL_MPIN_FINGERPRINT_LOGIN ||
  code === c.ECODE_UNSUCESSFUL_MPIN_FINGERPRINT_INVALID_PASSWORD_LOGIN

/** What is answered with something else than a text, after whichever quick login; true when it was that. */
function hasFollowedRefusal(code: string) {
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
function signInSoon() {
  ParamService.myParam = 'mpinlogin'
  setTimeout(() => {
    // Unless he has found another way in.
    if (!g.User.sessionId) root(c.C_S_PAGE_ROUTE_SIGNIN)
  }, 1500)
}

/**
 * Does what a refused M-PIN asks for, and answers what stands under the boxes. `texts` are the screen's own words for
 * some codes, in place of the gateway's.
 */
export function refuseMpin(reason: unknown, texts: Record<string, string>) {
  const { code, message } = readRefusal(reason)
  const say = (mpinError: string) => ({ mpinError, reKycErr: false })
  if (!code) return say(uncoded(message, askAdministrator))
  if (isReactivable(code)) return { mpinError: '', reKycErr: true }
  if (hasFollowedRefusal(code)) return say('')
  if (code === c.ECODE_MPIN_EXPIRED_RESET_MPIN) {
    toastservice.showAtBottom('Your MPIN has expired')
    go(c.C_S_PAGE_ROUTE_CHANGEMPIN)
    return say('')
  }
  if (isQuickLoginOver(code)) {
    void forgetUser(g.User.userId)
    signInSoon()
  }
  return say(texts[code] ?? (message || askAdministrator))
}

/** Says why a fingerprint login was refused; true when the client is suspended and can be re-activated. */
export function refuseFinger(reason: unknown) {
  const { code, message } = readRefusal(reason)
  if (isReactivable(code)) return true
  if (hasFollowedRefusal(code)) return false
  if (isQuickLoginOver(code)) signInSoon()
  const text = (code !== c.ECODE_RESPONSE_FAILURE && message) || askAdministrator
  if (code === c.ECODE_FINGERPRINT_AUTHORIZATION_FAILURE) complain(text)
  else toastservice.showAtBottom(text)
  return false
}
