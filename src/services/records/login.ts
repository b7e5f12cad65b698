import type { DepositoryAccount, DynamicProductType, FundLimits } from '@/core/records'

export type LoginType = 'PASSWORD' | 'MPIN' | 'FINGERPRINT' | 'TOKEN' | 'TP_TOKEN'

/** "REGISTER" asks for a second step; the others say what `second_auth` holds. */
export type SecondFactor =
  'REGISTER' | 'SESSION_TOKEN' | 'FINGERPRINT' | 'OTP' | 'MPIN' | 'TOTP' | 'OTP_TOKEN' | 'TP_OTP'

/** A login as a screen asks for it. */
export type LoginRecord = {
  user_id: string
  login_type: LoginType
  /** What the type says: the password, the M-PIN, the device's id or a token. */
  password: string
  second_auth?: string
  second_auth_type?: SecondFactor
  UDID?: string
  secret_enc?: string
  sso_response?: SingleSignOnReply
  /** The service writes in the key that it has sent. */
  api_key?: string
}

export type SingleSignOnReply = { TradingClientID?: string; UserID?: string }

export type LoginResponse = {
  status: string
  message?: string
  /** Why the login was refused. */
  errorString?: string
  /** The question whether to end the session elsewhere. */
  result?: { message: string }
  data?: LoginData
}

/** A session, or with `register_token` only the first of two steps. */
export type LoginData = {
  register_token?: string
  sso_response?: SingleSignOnReply
  user_id?: string
  alias_id?: string
  user_name?: string
  mobile_no?: string
  email?: string
  /** "2025-Jun-27 09:14:05" */
  login_time?: string
  access_token?: string
  session_token?: string
  /** Set while the client is logged in elsewhere; `messageCode` is then "FORCELOGIN". */
  logonstatus?: unknown
  messageCode?: string
  mpin_enabled?: number
  mpinInvalidAttempt?: number
  fingerprint_enabled?: number
  /** "TOTP" and "TOTP_OPT" want, or offer, an authenticator; anything else means a one-time password. */
  ptnType?: string
  totp_enabled?: boolean
  isFreshGuestUser?: boolean
  others?: SessionDetails
}

/** What the client may do, and where the live data comes from. Masks are sums of mapped segment ids. */
export type SessionDetails = {
  feedToken: string
  broadcastSocket: string
  messageSocket: string
  templateId: string
  loginMode: number
  groupId: string
  groupCode: string
  userCode: string
  userStatus: string
  managerIP: string
  managerVersion: string
  loginAllowed: number
  viewAllowed: number
  marginPlusAllowed: number
  trailingStopLossAllowed: number
  exchanges: string[]
  broadcastExchanges: string
  productTypes: string[]
  exchangeProductTypes: Record<string, string[]>
  dynamicProductTypes: DynamicProductType[]
  facilities: Record<string, string>
  marketProtection: Record<string, string>
  gtdDays: number
  maxOrderSlices: number
  maxFundAmount: FundLimits
  poa: boolean
  edisForMtf: boolean
  dpDetails: DepositoryAccount[]
  participants: { nseEq: string; nseDerv: string; nsx: string; bse: string }
}

export type UserProfileDetails = {
  user_name: string
  email: string
  mobile_no: string
  pan: string
  address: string
  bank_details: { bank_name: string; account_no: string }[]
  dp_details?: {
    dpId: string
    clientBeneficiaryId: string
    dpType: string
    dpName: string
    defaultDP: boolean
  }[]
  productAllowed?: number
  mf_details?: { bseTransactionMode?: number; [field: string]: unknown }
}
