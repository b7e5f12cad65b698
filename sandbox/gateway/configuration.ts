/*
 * Holds a constant table from setting names to texts, with no logic beyond turning structured
 * values into JSON. Other gateway code asks for settings by name: checkTenant, for one, builds the
 * expected x-api-key from APP_X_API_KEY_PREFIX and skips that comparison when the prefix is empty.
 * The gateway tests start from the values for password encryption and M-PIN length and change them
 * by control calls, and they send the text of APP_MAVO_API_KEY as their api_key, so a change to
 * such an entry has to be matched there.
 */
import type * as keys from '@/core/constants/configuration-keys'

/**
 * The names come from the app's own constants module, so a misspelt or removed setting fails type
 * checking here instead of going out under a name the app does not have. As the import is for
 * types alone, it is erased and the module is not loaded at run time. The union admits
 * APP_SSO_LINKS by itself, whether or not that module exports it. Partial in the table's type lets
 * settings be left out, while the value type string rejects a bare number or boolean: a timer has
 * to be '3000', not 3000.
 */
type Key = keyof typeof keys | 'APP_SSO_LINKS'

/**
 * Settings with structure are text as well, so they pass through here and the reader has to parse
 * them. Types inside survive: openmode: 2 becomes {"openmode":2} and openmode: '2' becomes
 * {"openmode":"2"}, so keep the form each entry has. Braces and slashes are not escaped, which
 * leaves placeholders such as {http} and {UID} readable in the result, and a plain text
 * replacement still finds them. Whatever replaces them must bring no quote or backslash, or the
 * JSON would break. Pass no undefined, for which JSON.stringify returns undefined rather than a
 * text.
 */
const json = (value: unknown) => JSON.stringify(value)

/**
 * The broker's settings as the gateway delivers them: all text. `{http}` and `{ws}` become the address under which
 * the phone reached this broker. Only what differs from the app's own default, or switches something on, stands here.
 */
export const configuration: Partial<Record<Key, string>> = {
  // Who we are, and where things lie
  APP_ALERT_TITLE: 'Zolt',
  APP_PRODUCT_NAME: 'ZOLT PRACTICE',
  APP_VERSION_INFO: '2.0.0',
  APP_CDN_BASE_PATH: '{http}/content/',
  APP_DBCDN_BASE_PATH: '{http}/content/',
  APP_ONLINE_MESSAGE_SOCKET: '{http}/messages',
  APP_GUEST_BCAST_SOCKET_URL: '{ws}/broadcast',
  APP_PELLOW_URL: '{http}/pages/',
  APP_PELLOW_SSO_LOGOUT_URL: '{http}/pages/backoffice/logoff?uid={UID}',
  APP_X_API_KEY_PREFIX: 'practice',
  APP_MAVO_API_KEY: 'practice-key',
  APP_TDES_MODE: 'OFF',
  APP_TRIPLEDES_KEY: '4071936258',

  // The app itself
  APP_ANDROID_APPVERSION: '1.0.0',
  APP_IOS_APPVERSION: '1.0.0',
  APP_IOS_APP_ID: 'id0000000000',
  APP_VERSION_FORCE_UPDATE: '0',
  APP_WEBVIEW_SHOW_ALERT: 'OFF',
  APP_SHOW_INIT: 'TRUE',
  APP_LOGS_MODE: '1',
  APP_ANALYTICS_MODE: '1',
  APP_ANALYTICS: json({ status: 'ON' }),
  APP_INTERCEPTOR_CACHE: 'true',
  APP_SQLITE_DB: 'true',
  APP_LOADER_DISPLAY_MILLISECONDS: '20000',
  APP_SHOW_USERJOURNEY: '0',

  // Signing in
  APP_MPIN_LEN: '4',
  APP_MIN_PASSWORD_LENGTH: '8',
  APP_PASSWORD_LENGTH: '12',
  APP_SESSION_TOKEN: 'FALSE',
  APP_FIRST_LOGIN_OF_DAY: 'ON',
  APP_OTPTIMER: '30',
  APP_OTP_INVALID_ATTEMPT_COUNT: '3',
  APP_SMS_AUTO_READ: 'OFF',
  APP_TARNIX_MODE: '0',
  APP_EKYC_INFO: json({
    reekyctext: 'Click here to Re-Activate',
    reekycurl: '{http}/pages/reactivate?uid={UID}&type={REQUESTTYPE}',
    reekyctitle: 'Re-activate your account',
    closuretitle: 'Close your account',
    openmode: '2',
    openmodeios: '2',
  }),
  APP_FAQ_URLS: json({
    howtologin: '{http}/pages/how-to-login',
    usageguide: '{http}/pages/guide',
    openmode: 2,
    openmodeios: 2,
  }),
  APP_LORIEL_LOGIN: json({ url: '{http}/pages/web-login' }),
  // Services of others in which the client is signed in at once.
  APP_SSO_LINKS: json([
    { menuname: 'Back office', action: { url: '{http}/pages/backoffice/reports?uid={UID}' }, opentype: 2 },
    { menuname: 'Pledge holdings', action: { url: '{http}/pages/pledge?uid={UID}' }, opentype: 1 },
    { menuname: 'Know your client', action: { url: '{http}/pages/kyc-form' }, opentype: 0 },
  ]),
  APP_DISCLAIMER_MODE: json({
    title: 'Disclaimer',
    url: '{http}/pages/disclaimer',
    openmode: 2,
    openmodeios: 2,
    Disclaimerlinktext: 'Disclaimer',
  }),

  // Guests. The segments are the app's own numbers: NSE, BSE, their derivatives, MCX and NSE currency.
  APP_GUEST_MODE: 'TRUE',
  APP_GUEST_DEF_TEMPLATE: 'GUEST',
  APP_GUEST_EXCHANGE_ALLOWED: json(['1', '2', '3', '4', '5', '13']),
  APP_GUEST_USER_LANDING_PAGE: '1',
  APP_FREE_STREAMING: 'ON',

  // Sockets
  APP_BCAST_TOKEN_ENABLE: 'OFF',
  APP_HEARTBEAT_TIMER: '3000',
  APP_HEARTBEAT_REQUEST_COUNT: '3',
  APP_SCRIPS_BATCH_COUNT: '15',
  APP_SOCKET_RECONNECTION_RETRY_COUNT: '-1',
  APP_SOCKET_RECONNECTION_TIME_VALUE: '2000',
  APP_SOCKET_IO_RECONNECTION_RETRY_COUNT: '-1',

  // Menu, pages and texts
  APP_REGISTER_USER_LANDING_PAGE: '1',
  APP_SHOW_BRANCHES: 'TRUE',
  APP_SHOW_LINKS: 'TRUE',
  APP_SHOW_SSO: 'TRUE',
  APP_SHOW_INVITE_FRIENDS: 'TRUE',
  APP_INVITE_FRIEND_MENU_TEXT: 'Refer a friend & get a chance to earn ₹500',
  APP_REFER_FRIEND_TEXT: 'Get a chance to earn ₹500!',
  APP_REFER_FRIEND_URL: '{http}/pages/refer',
  APP_FEEDBACK_MAIL: 'feedback@practice.example',
  APP_CONTACTUS: json([
    { name: 'Call us', value: '022-00000000,1800-000-0000', type: 'tel' },
    { name: 'Write to us', value: 'help@practice.example', type: 'email' },
  ]),
  APP_ADDENDUM_NOTICE: 'ON',
  APP_DOWNLOAD_KYC_URL: '{http}/pages/kyc-form',
  APP_VOLUNTARY_BLOCKING: json({
    voluntaryblockingonoff: 'ON',
    voluntaryblockingurl: '{http}/pages/block-access?uid={UID}',
    isthirdpartyurl: 'FALSE',
    openmode: 0,
    openmodeios: 0,
  }),

  // Lists and prices
  APP_MAX_PROFILE_COUNT: '10',
  APP_MF_MAX_PROFILES: '10',
  APP_WATCHLIST_SCRIP_COUNT: '250',
  APP_WATCHLIST_ADDSCRIP_FOCUS: 'FALSE',
  APP_WATCHLIST_SHARE: json({
    display: 'TRUE',
    shareText: 'Hi there! Have a look at my Watchlist on ',
  }),
  APP_SHOW_OVERLAY: 'TRUE',
  APP_OPTIONCHAIN_SCRIP_COUNT: '20',
  APP_SHOW_ALERT: 'TRUE',
  APP_KORVEL_ALERT: 'ON',
  APP_SCREENERS_INTERVAL: '10000',
  APP_CMOT_MODE: '2',

  // Orders and positions
  APP_DEFAULT_PRODUCT: json({
    NSE_EQ: 'DELIVERY',
    BSE_EQ: 'DELIVERY',
    NSE_FO: 'CARRYFORWARD',
    BSE_FO: 'CARRYFORWARD',
    NSE_CUR: 'CARRYFORWARD',
    MCX_FO: 'CARRYFORWARD',
  }),
  APP_ORDERCART: 'ON',
  APP_DERIVATIVE_CART: 'ON',
  APP_ORDERCART_ORDER_COUNT: '20',
  APP_SHOW_EQSIP: 'ON',
  APP_SHOW_MULTILEGORDER: 'TRUE',
  APP_AMO_MODE: 'TRUE',
  APP_BANNED_SCRIP_POPUP: 'ON',
  APP_GSM_GRADE_CATEGORY: 'ON',
  APP_T2T_SERIES_LIST: '1:BE,BZ$8:T,Z',
  APP_MTF_PREPLEDGE: 'ON',
  APP_MULTI_ISIN_NSDL: 'TRUE',
  DEFAULT_EXCHANGE_HOLDING: 'ON',
  APP_ZOLT_SETTING: json({ showmargin: 3 }),
  APP_BROKERAGE_MODE: json({ url: '{http}/pages/brokerage', brokeragelinktext: 'Brokerage and charges' }),
  APP_PORTFOLIO_ANALYZER: json({
    url: '{http}/pages/analyzer?uid={UID}',
    title: '',
    openmode: 2,
    openmodeios: 2,
  }),
  APP_AVG_PRICE_DISCLAIMER: 'Average prices are worked out from your trades with this broker',

  // Funds, issues and mutual funds
  APP_FUNDS_CONFIG: json({
    newsummary: 'TRUE',
    FAdisclaimer: 'Money sent from an account that is not yours is returned.',
    FWdisclaimer: 'Requests made after 4 pm are paid out on the next working day.',
    FTdisclaimer: 'Only free balance can be moved.',
  }),
  APP_NEFT_CONFIG: json({ active: true, url: '{http}/pages/neft' }),
  APP_WITHDRAW_FUNDS: 'TRUE',
  APP_SHOW_IPO: 'TRUE',
  APP_EUIN_ENABLE: 'ON',
  APP_MF_PG_URL_MODE: '2',
  APP_MF_MANDATETYPE: json([
    { mandateType: 'E-Mandate', mandateValue: 'E', tooltip: 'Approved online, within minutes' },
    { mandateType: 'Physical mandate', mandateValue: 'X', tooltip: 'Signed on paper, within a month' },
    { mandateType: 'ISIP mandate', mandateValue: 'I', tooltip: 'Added as a biller in net banking' },
  ]),
  MANDATE_VALIDITY_IN_YEAR: '30',
}
