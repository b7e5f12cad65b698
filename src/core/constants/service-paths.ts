// Pieces of the gateway's addresses. A call goes to: gateway address + service + [tenant/] + version + path.

export const AUTHENTICATION = 'authentication/'
export const NONTRANSACTIONAL = 'nontransactional/'

export const APPSYNC_BY_TENANT_URL = '/appsync/tenant'
export const APPSYNC_BY_USER_URL = '/appsync/user'
export const APPSYNC_USERPREFERENCE_URL = '/appsync/userpreference'
export const APPSYNC_WATCHLIST_URL = '/appsync/watchlist'

/** Login (POST) and logout (DELETE). */
export const C_S_API_AUTHENTICATION = '/user/session'
export const C_S_API_AUTHENTICATION_BALANCE = '/user/balance'
export const C_S_API_AUTHENTICATION_PROFILE = '/user/profile'
export const C_S_API_AUTHENTICATION_REGISTRATION = '/user/registration'
export const C_S_API_AUTHENTICATION_VERIFY_DETAILS = '/user/verifydetails'
export const C_S_API_AUTHENTICATION_SEND_OTP = '/user/sendotp'
export const C_S_API_AUTHENTICATION_VERIFY_OTP = '/user/verifyotp'
/** The one-time password of a login's second step. */
export const C_S_API_AUTHENTICATION_OTP_VERIFY = '/user/session/otp'
export const C_S_API_AUTHENTICATION_QR_VERIFY = '/user/totp/verify'
export const C_S_API_DELETE_TOTP = '/user/totp'
export const C_S_API_AUTHENTICATION_CHANGE_PASSWORD = '/user/password'
export const C_S_API_AUTHENTICATION_RESET_PASSWORD_OTP = '/user/password/otp'
export const C_S_API_AUTHENTICATION_VERIFY_PASSWORD_OTP = '/user/password/verifyotp'
export const C_S_API_AUTHENTICATION_CHANGE_MPIN = '/user/mpin'
export const C_S_API_AUTHENTICATION_RESET_MPIN_OTP = '/user/mpin/otp'
export const C_S_API_AUTHENTICATION_VERIFY_MPIN_OTP = '/user/mpin/verifyotp'

/** Follows the service directly, so it carries its version itself. */
export const C_S_API_UPDATE_PROFILE_SCRIP = 'v1/updateDefaultProfile'
