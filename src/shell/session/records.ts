export type { LoginData, LoginRecord, LoginResponse, UserProfileDetails } from '@/services/records'

type YesNo = 'Y' | 'N'

/** What is stored about each user who has logged in on this phone. Screens may add fields. */
export interface SavedUserRecord {
  userId: string
  aliasID: string
  groupId: string
  userName: string
  MPINEnable: YesNo
  /** Wrong M-PINs so far. */
  mpinInvalidAttempt: number
  Fingerprint: YesNo
  TOTPEnable: YesNo
  /** "2025-Jun-27 09:14:05" */
  LastLoginTime: string
  /** For the next quick login, in the form that `generatetoken` gives it. */
  session_token?: string
  /** Marked with a star in the list of accounts. */
  Favourite?: YesNo
}

/** The guest on this phone. */
export interface GuestUserRecord {
  guestMode: true
  userId: string
  access_token: string
  isGuestUser: true
}

/** The user's landing page: 1 watchlist, 2 markets, 3 orders, 4 portfolio. */
export interface LandingPagePreference {
  pageId: number
  pageRoute: string
}
