import type { clsScripDetail, clsScripKey } from '@/core/records'
import type { ScreenName } from '@/ui/stack'

/** What the side menu knows of an item of the broker's own. */
export interface MenuLink {
  displayName?: string
  [field: string]: unknown
}

/**
 * The bag through which a screen hands records to the screen that it opens. A value stays until the next one is
 * put there; a screen that must not see an old one clears it.
 */
interface Params {
  /** The main record, by target screen. Its type depends on the screen, so it is set and read only through `handover`. */
  myParam?: Partial<Record<ScreenName, unknown>>
  /** The scrip that accompanies an index. */
  myParam1?: clsScripDetail
  optionfuture?: string
  /**
   * For the forgot-password screen, "2FA" (opened from the M-PIN login) or "forgotPass" (a failed reset starts again).
   * For the sign-in screen, "forgotUserID" (the user id has just been found).
   */
  page?: '2FA' | 'forgotPass' | 'forgotUserID' | ''
  dynamicMenu?: MenuLink
  notificationtype?: string
  alertmode?: string
  /** A scrip to be put on a new watchlist. */
  scripData?: clsScripKey
  mfScripData?: unknown
  pageData?: unknown
  objuser?: unknown
}

export const ParamService: Params = {}
