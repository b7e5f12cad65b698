import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { changePasswordScreen } from '@/credentials/credentials.routes'
import type { Opened } from '@/ui/overlays'
import { go, root } from '@/ui/stack'
import { showAppUpdatePopup } from '../initialize/app-update'
import { forgetUser } from '../session'

/** Reads what a login call rejects with: a refusal of the gateway, with or without a code, or a plain text. */
export function readRefusal(reason: unknown) {
  const { errorCode, message } = Object(reason) as { errorCode?: unknown; message?: unknown }
  return { code: String(errorCode ?? '').trim(), message: typeof message === 'string' ? message : '' }
}

export const tryAgain = 'Oops something went wrong. Please try again.'

/** Returns the text to show for a rejection or an unsuccessful reply. */
export function messageOf(reason: unknown) {
  if (typeof reason === 'string') return reason
  return (
    (reason as { errorString?: string } | undefined)?.errorString || readRefusal(reason).message || tryAgain
  )
}

let errorToast: Opened<boolean> | undefined

/** Shows an error toast until the user closes it or tries again. Its `result` is true when its button was tapped. */
export function showError(text: string) {
  dismissError()
  errorToast = toastservice.showWithButton(text)
  return errorToast
}

/** Closes the error toast, so that it does not cover the next attempt or the session that follows. */
export function dismissError() {
  void errorToast?.close()
  errorToast = undefined
}

/** The text for a refusal without a code. */
export const uncoded = (message: string, otherwise: string) =>
  message.trim().toUpperCase() === 'API KEY MUST BE PROVIDED.'
    ? 'Could not fetch app details. Please restart application.'
    : message || otherwise

export const askAdministrator = 'Oops something went wrong, Kindly contact administrator.'

/** True when the user is suspended and the broker has a page for re-activation. */
export const isReactivable = (code: string) =>
  code === c.ECODE_USER_SUSPENDED && Boolean(settings.accountOpening?.reekycurl)

const isQuickLoginOver = (code: string) =>
  code === c.ECODE_UNSUCESSFUL_MPIN_FINGERPRINT_LOGIN ||
  code === c.ECODE_UNSUCESSFUL_MPIN_FINGERPRINT_INVALID_PASSWORD_LOGIN

/** Handles the refusals of a quick login that need more than a message. Returns true when the code was one of them. */
function handleSpecialRefusal(code: string) {
  if (code === c.ECODE_PWD_EXPIRED) {
    toastservice.showAtBottom('Your Password has expired.')
    changePasswordScreen.go({ pageSource: 'Signin' })
  } else if (code === c.ECODE_VERSION_CHECK) {
    void showAppUpdatePopup(true)
  } else {
    return false
  }
  return true
}

/** Opens the password sign-in after a delay that lets the user read the error. */
function signInSoon() {
  setTimeout(() => {
    // The user may have logged in another way meanwhile.
    if (!g.User.sessionId) root(c.C_S_PAGE_ROUTE_SIGNIN)
  }, 1500)
}

/**
 * Handles a refused M-PIN and returns the error state for the screen. `texts` replaces the gateway's message for some
 * codes.
 */
export function refuseMpin(reason: unknown, texts: Record<string, string>) {
  const { code, message } = readRefusal(reason)
  const say = (mpinError: string) => ({ mpinError, reKycErr: false })
  if (!code) return say(uncoded(message, askAdministrator))
  if (isReactivable(code)) return { mpinError: '', reKycErr: true }
  if (handleSpecialRefusal(code)) return say('')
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

/** Shows why a fingerprint login was refused. Returns true when the user is suspended and can be re-activated. */
export function refuseFinger(reason: unknown) {
  const { code, message } = readRefusal(reason)
  if (isReactivable(code)) return true
  if (handleSpecialRefusal(code)) return false
  if (isQuickLoginOver(code)) signInSoon()
  const text = (code !== c.ECODE_RESPONSE_FAILURE && message) || askAdministrator
  if (code === c.ECODE_FINGERPRINT_AUTHORIZATION_FAILURE) showError(text)
  else toastservice.showAtBottom(text)
  return false
}
