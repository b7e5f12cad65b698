import {
  amount,
  count,
  flag,
  id,
  maybe,
  named,
  record,
  rows,
  text,
  texts,
  token,
  typed,
  type Kind,
  type Read,
} from '@/core/kinds'
import type { ApiResponse } from '../gateway'
import { products } from './order-kinds'

type LoginType = 'PASSWORD' | 'MPIN' | 'FINGERPRINT' | 'TOKEN' | 'TP_TOKEN'

/** "REGISTER" asks for a second step; the others say what `second_auth` holds. */
type SecondFactor =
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

const singleSignOn = record({ TradingClientID: typed, UserID: typed })
type SingleSignOnReply = Read<typeof singleSignOn>

/** A depository account for the authorisation of sales. */
export const depositoryAccount = record({
  /** `C_S_EDIS_ODRREQ_DEPOSITORY_CDSL` or `..._NSDL`. */
  sDepository: text,
  sDPId: text,
  nBeneficiaryAccountNumber: text,
  /** The depository's authorisation page. */
  URL: text,
})

/** A product under the broker's own name for it. */
export const dynamicProductType = record({
  sDefaultProductType: text,
  sDescription: text,
  sRemarks: text,
  /** Its place in the broker's order. */
  nDefaultProductSequence: maybe(token),
})

/** A decimal text, or undefined for no limit. */
const limit: Kind<string | undefined> = (value) => amount(value)?.toString()

/** Limits of money transfers. */
export const fundLimits = record({
  add: limit,
  /** By net banking. */
  add_NB: limit,
  withdraw: limit,
  withdraw_min: limit,
  transfer: limit,
  dailytransferlimit: limit,
})

/** What the client may do, and where the live data comes from. Masks are sums of mapped segment ids. */
const sessionDetails = record({
  feedToken: text,
  broadcastSocket: text,
  messageSocket: text,
  templateId: text,
  loginMode: id,
  groupId: text,
  groupCode: text,
  userCode: text,
  userStatus: text,
  managerIP: text,
  managerVersion: text,
  loginAllowed: id,
  viewAllowed: id,
  marginPlusAllowed: id,
  trailingStopLossAllowed: id,
  exchanges: texts,
  broadcastExchanges: text,
  productTypes: products,
  exchangeProductTypes: named(products),
  dynamicProductTypes: rows(dynamicProductType),
  facilities: named(text),
  marketProtection: named(text),
  /** Without it there are no good-till-date orders. */
  gtdDays: count,
  /** 0 or undefined for no limit. */
  maxOrderSlices: count,
  maxFundAmount: fundLimits,
  poa: flag,
  edisForMtf: flag,
  dpDetails: rows(depositoryAccount),
  participants: record({ nseEq: text, nseDerv: text, nsx: text, bse: text }),
})

/** Any true value says yes; a text may say no. */
const isSet: Kind<boolean> = (value) =>
  Boolean(value) && !['0', 'false', 'na'].includes(String(value).toLowerCase())

/** A session, or with `register_token` only the first of two steps. */
export const loginData = record({
  register_token: text,
  sso_response: maybe(singleSignOn),
  user_id: typed,
  alias_id: typed,
  user_name: typed,
  mobile_no: text,
  email: text,
  /** "2025-Jun-27 09:14:05" */
  login_time: text,
  access_token: text,
  session_token: text,
  /** Set while the client is logged in elsewhere; `messageCode` is then "FORCELOGIN". */
  logonstatus: isSet,
  messageCode: text,
  /** Only false asks for a new M-PIN. */
  mpin_enabled: maybe(flag),
  mpinInvalidAttempt: count,
  fingerprint_enabled: flag,
  /** "TOTP" and "TOTP_OPT" want, or offer, an authenticator; anything else means a one-time password. */
  ptnType: text,
  /** Only false asks for a new authenticator. */
  totp_enabled: maybe(flag),
  others: sessionDetails,
})
export type LoginData = Read<typeof loginData>

/** `errorString` says why the login was refused. */
export type LoginResponse = ApiResponse<LoginData | undefined> & {
  /** The question whether to end the session elsewhere. */
  result?: Pick<ApiResponse, 'message'>
}

/** A guest's session, or what leads to it. */
export const guestData = record({
  user_id: typed,
  access_token: text,
  login_time: text,
  /** The gateway has not seen this guest before. */
  isFreshGuestUser: flag,
  /** Present when the gateway returns the OTP directly instead of sending an SMS. */
  otp: text,
})

const dematAccount = record({
  dpId: text,
  clientBeneficiaryId: text,
  dpType: text,
  dpName: text,
  defaultDP: flag,
})
export type DematAccount = Read<typeof dematAccount>

const bankAccount = record({ bank_name: text, account_no: text })

export const userProfile = record({
  user_name: typed,
  email: text,
  mobile_no: text,
  pan: text,
  address: text,
  bank_details: rows(bankAccount),
  dp_details: rows(dematAccount),
  productAllowed: id,
  mf_details: record({ bseTransactionMode: id }),
})
export type UserProfileDetails = Read<typeof userProfile>

/** A client, found by user id or alias. */
export const userNames = record({ user_id: typed, alias_id: typed })
