import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { forgetUser } from '../session'
import { go } from '@/ui/stack'
import {
  askAdministrator,
  hasFollowedRefusal,
  isQuickLoginOver,
  isReactivable,
  readRefusal,
  signInSoon,
  uncoded,
} from './refusal'

/** What stands under the M-PIN boxes after a refusal. */
export interface MpinRefusal {
  mpinError: string
  /** In place of the error: the client is suspended and can be re-activated. */
  reKycErr: boolean
}

/**
 * Does what a refused M-PIN asks for, and answers what to say. `texts` are the screen's own words for some codes,
 * in place of the gateway's.
 */
export function refuseMpin(reason: unknown, texts: Record<string, string>): MpinRefusal {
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
