import { g } from '@/core/state'
import { CHART_TIME_INTERVAL, PRODUCT_SOURCE } from './constants/broker'
import type * as configurationKeys from './constants/configuration-keys'
import { CDS_PAGE_SIZE } from './constants/market/corporate-data'
import type * as records from './settings.types'

type Key = keyof typeof configurationKeys

// The broker sends every setting as text, or not at all. These are the ways to read one.

const read = (key: Key): string => g.dConfigMaster.getItem(key) ?? ''
const word = (key: Key) => read(key).trim().toUpperCase()

const text =
  <Default = ''>(key: Key, otherwise: Default | '' = '') =>
  () =>
    read(key) || otherwise

/** For every new yes/no setting: ON or TRUE, or the words that an older one knows instead, in any letter case. */
const isOn =
  (key: Key, ...words: string[]) =>
  () =>
    (words.length ? words : ['ON', 'TRUE']).includes(word(key))

// Servers rely on the exact words of these older settings.

/** Offered unless the broker says one of these words, in any letter case. */
const unless =
  (key: Key, ...words: string[]) =>
  () =>
    !words.includes(word(key))
/** Only the exact text counts. `otherwise` stands for a missing one. */
const is =
  (key: Key, wanted: string, otherwise = '') =>
  () =>
    (read(key) || otherwise) === wanted
/** The word TRUE in any letter case, but ON only in capitals. */
const isTrueOrExactlyOn = (key: Key) => () => read(key) === 'ON' || read(key).toUpperCase() === 'TRUE'

const whole =
  <Default>(key: Key, otherwise: Default) =>
  () => {
    const number = parseInt(read(key), 10)
    return Number.isNaN(number) ? otherwise : number
  }
/** A whole number where 0 makes no sense and counts as missing. */
const count = (key: Key, otherwise: number) => () => parseInt(read(key), 10) || otherwise
const decimal = (key: Key, otherwise: number) => () => parseFloat(read(key)) || otherwise

/** JSON never throws: what can't be read counts as missing. */
function parsed(key: Key): unknown {
  try {
    return JSON.parse(read(key))
  } catch {
    return undefined
  }
}
const record =
  <T extends object>(key: Key) =>
  (): T | undefined => {
    const value = parsed(key)
    return value && typeof value === 'object' && !Array.isArray(value) ? (value as T) : undefined
  }
const list =
  <T>(key: Key) =>
  (): T[] => {
    const value = parsed(key)
    // A null entry would make every view that reads the list fail.
    return Array.isArray(value) ? (value.filter((entry) => entry !== null) as T[]) : []
  }

const says = (value: unknown, ...words: string[]) =>
  words.includes(
    String(value ?? '')
      .trim()
      .toUpperCase(),
  )

const table = {
  // Start-up
  mpinLength: count('APP_MPIN_LEN', 4),
  minPasswordLength: () => Math.max(8, whole('APP_MIN_PASSWORD_LENGTH', 0)()),
  passwordLength: count('APP_PASSWORD_LENGTH', 12),
  /** In small or capital letters it cannot be chosen. */
  refusedNewPassword: text('REFUSED_NEW_PASSWORD', 'kavrul7'),
  contentServer: text('APP_CDN_BASE_PATH'),
  scripDatabaseServer: text('APP_DBCDN_BASE_PATH'),
  /** "true" keeps replies of the gateway. */
  replyCacheMode: text('APP_INTERCEPTOR_CACHE', 'true'),
  /** "true" uses the scrip master on the phone. */
  scripDatabaseMode: text('APP_SQLITE_DB', 'false'),
  hidesSplashAtOnce: () => ['', 'TRUE'].includes(word('APP_SHOW_INIT')),
  lowestAndroidVersion: text('APP_ANDROID_APPVERSION'),
  lowestIosVersion: text('APP_IOS_APPVERSION'),
  forcesUpdate: is('APP_VERSION_FORCE_UPDATE', '1'),
  lowestWebViewVersion: text('APP_WEBVIEW_VERSION'),
  warnsOfOldWebView: is('APP_WEBVIEW_SHOW_ALERT', 'ON', 'ON'),
  webViewUrl: text('APP_WEBVIEW_URL', 'market://details?id=com.google.android.webview'),

  // Gateway, log, analytics
  /** "" sends no key. */
  apiKeyPrefix: () => (read('APP_X_API_KEY_PREFIX') === 'null' ? '' : read('APP_X_API_KEY_PREFIX')),
  loginApiKey: text('APP_MAVO_API_KEY'),
  productSource: text('APP_ZOLT_SOURCE', PRODUCT_SOURCE),
  /** Passwords go out triple-DES encrypted. */
  encryptsSecrets: () => read('APP_TDES_MODE') === 'ON' && read('APP_TRIPLEDES_KEY') !== '',
  tripleDesKey: text('APP_TRIPLEDES_KEY'),
  logMode: whole('APP_LOGS_MODE', 0),
  usageAnalyticsMode: whole('APP_ANALYTICS_MODE', 0),
  reportsAnalytics: () => says(record<{ status?: string }>('APP_ANALYTICS')()?.status, 'ON', 'TRUE'),
  busyOverlayMilliseconds: count('APP_LOADER_DISPLAY_MILLISECONDS', 20000),

  // Login
  singleSignOn: record<records.SingleSignOn>('APP_SSO_MODE'),
  isSingleSignOn: () => parseInt(String(record<records.SingleSignOn>('APP_SSO_MODE')()?.mode), 10) === 1,
  /** What M-PIN and fingerprint logins do about the second factor; any other text than the known ones: neither. */
  quickLogin: (): 'registration' | 'token' | 'neither' => {
    const mode = word('APP_SESSION_TOKEN') || 'FALSE'
    return says(mode, 'TRUE', 'ON') ? 'registration' : says(mode, 'FALSE', 'OFF') ? 'token' : 'neither'
  },
  firstLoginOfDayIsFull: is('APP_FIRST_LOGIN_OF_DAY', 'ON', 'ON'),
  otpSeconds: count('APP_OTPTIMER', 60),
  readsOtpMessages: () => (read('APP_SMS_AUTO_READ') || 'OFF') !== 'OFF',
  otpAttempts: whole('APP_OTP_INVALID_ATTEMPT_COUNT', 3),
  /** Where one-time passwords go: 0 phone and e-mail, 1 phone, 2 e-mail, nothing: phone. */
  otpDestination: whole('APP_TARNIX_MODE', undefined),
  loginNotes: record<records.LoginNotes>('APP_AUTH_DISCLAIMER'),
  qrLogin: record<records.QrLogin>('APP_LORIEL_LOGIN'),
  singleSignOnLinks: list<records.ServiceLink>('APP_SSO_LINKS'),
  accountOpening: record<records.AccountOpening>('APP_EKYC_INFO'),
  registerLink: text('APP_REGISTER_LINK'),
  loginDisclaimer: record<records.LoginDisclaimer>('APP_DISCLAIMER_MODE'),
  guides: record<records.Guides>('APP_FAQ_URLS'),
  backOfficeLogoffUrl: text('APP_PELLOW_SSO_LOGOUT_URL'),
  /** "2" markets, "3" orders, "4" portfolio, anything else the watchlist. */
  landingPage: text('APP_REGISTER_USER_LANDING_PAGE'),

  // Guests
  offersGuestAccess: isOn('APP_GUEST_MODE', 'TRUE'),
  guestLandingPage: text('APP_GUEST_USER_LANDING_PAGE'),
  guestTemplate: text('APP_GUEST_DEF_TEMPLATE'),
  guestFeedUrl: text('APP_GUEST_BCAST_SOCKET_URL'),
  /** Segment ids as texts. */
  guestSegments: () => list<string | number>('APP_GUEST_EXCHANGE_ALLOWED')().map(String),

  // Live data
  streamsWithoutSession: is('APP_FREE_STREAMING', 'ON'),
  feedLoginByToken: is('APP_BCAST_TOKEN_ENABLE', 'ON'),
  scripsPerRequest: whole('APP_SCRIPS_BATCH_COUNT', 15),
  heartbeatMilliseconds: count('APP_HEARTBEAT_TIMER', 1000),
  heartbeatsUnanswered: count('APP_HEARTBEAT_REQUEST_COUNT', 2),
  /** -1 for no limit. Without a value it counts as 0. */
  feedReconnections: whole('APP_SOCKET_RECONNECTION_RETRY_COUNT', undefined),
  feedReconnectionMilliseconds: whole('APP_SOCKET_RECONNECTION_TIME_VALUE', 0),
  messageSocketUrl: text('APP_ONLINE_MESSAGE_SOCKET'),
  /** -1 for no limit. */
  messageReconnections: count('APP_SOCKET_IO_RECONNECTION_RETRY_COUNT', 10),
  messageReconnectionMilliseconds: count('APP_SOCKET_RECONNECTION_TIME_VALUE', 2000),
  replacesClosePrice: is('APP_DISABLE_CLOSE_PRICE', 'ON'),
  corporateDataMode: whole('APP_CMOT_MODE', 0),

  // Menu, texts, links
  alertTitle: text('APP_ALERT_TITLE'),
  productName: text('APP_PRODUCT_NAME', 'MAVO ZOLT'),
  shownVersion: text('APP_VERSION_INFO', '1.0.0'),
  showsBranches: isOn('APP_SHOW_BRANCHES'),
  showsLinks: isOn('APP_SHOW_LINKS'),
  showsSingleSignOnLinks: isOn('APP_SHOW_SSO'),
  showsInvitation: isOn('APP_SHOW_INVITE_FRIENDS'),
  invitationMenuText: text('APP_INVITE_FRIEND_MENU_TEXT', 'Refer a friend & get a chance to earn ₹500'),
  referralUrl: text('APP_REFER_FRIEND_URL'),
  referralText: text('APP_REFER_FRIEND_TEXT', 'Get a chance to earn ₹500!'),
  showsNotices: isOn('APP_ADDENDUM_NOTICE'),
  aboutUsUrl: text('APP_ABOUTUS_URL'),
  contacts: list<records.Contact>('APP_CONTACTUS'),
  feedbackMail: text('APP_FEEDBACK_MAIL'),
  storeLink: text('APP_STORE_LINK'),
  iosAppId: text('APP_IOS_APP_ID'),
  banners: list<records.Banner>('APP_PROMOTIONAL_DATA'),
  /** "1" always, "2" once a day, "3" after a fresh login. */
  bannerMode: text('APP_ADVERTISEMENT_BANNER_FLAG', '0'),
  messagesPerPage: text('APP_MESSAGES_PAGESIZE', 25),
  messageTabs: record<records.MessageTabs>('APP_MESSAGE_TAB_NAME'),
  showsQuoteTour: is('APP_SHOW_USERJOURNEY', '1'),

  // Profile
  kycFormUrl: text('APP_DOWNLOAD_KYC_URL'),
  hidesProfileUpdate: isOn('APP_HIDE_PROFILE_UPDATE'),
  profileUpdate: record<records.ProfileUpdate>('APP_PROFILE_UPDATE_CONTENT'),
  voluntaryBlocking: record<records.VoluntaryBlocking>('APP_VOLUNTARY_BLOCKING'),

  // Watchlists, quotes, charts
  watchlists: count('APP_MAX_PROFILE_COUNT', 10),
  fundWatchlists: count('APP_MF_MAX_PROFILES', 10),
  scripsPerWatchlist: count('APP_WATCHLIST_SCRIP_COUNT', 50),
  newestScripFirst: isOn('APP_WATCHLIST_ADDSCRIP_FOCUS', 'TRUE'),
  makesWatchlistsPrivate: isOn('APP_RESET_USER_WATCHLIST'),
  watchlistSharing: record<records.WatchlistSharing>('APP_WATCHLIST_SHARE'),
  /** Whether a tap on a row opens the quote over the list. */
  quoteOverlay: (): 'always' | 'not for funds' | 'never' =>
    word('APP_SHOW_OVERLAY') === 'TRUE'
      ? 'always'
      : word('APP_SHOW_OVERLAY') === '1'
        ? 'not for funds'
        : 'never',
  showsPriceAlerts: isOn('APP_SHOW_ALERT', 'TRUE'),
  usesAlertEngine: isOn('APP_KORVEL_ALERT'),
  optionChainRows: count('APP_OPTIONCHAIN_SCRIP_COUNT', 20),
  trendingScrips: count('APP_HOTPURSUIT_SCRIP_COUNT', 10),
  corporateDataPageSize: whole('APP_CDS_PAGE_SIZE', CDS_PAGE_SIZE),
  /** 0 never refreshes. */
  screenerMilliseconds: whole('APP_SCREENERS_INTERVAL', 0),
  chartMinutes: whole('APP_CHART_TIME_INTERVAL', CHART_TIME_INTERVAL),
  chartSources: list<records.ChartSource>('APP_MULTI_CHART'),
  /** "" when the app draws its charts itself; the text "null" says the same. */
  chartUrl: () => (read('APP_CHART_URL') === 'null' ? '' : read('APP_CHART_URL')),
  chartBroadcast: text('APP_CHART_BROADCAST', 'n'),
  chartDataInterval: text('APP_CHART_DATA_INTERVAL'),
  chartStyle: text('APP_CHART_ADVANCE_STYLE'),
  chartApiKey: text('APP_CHART_API_KEY'),

  // Orders
  ordersPerPage: count('APP_ORDER_PAGE_SIZE', 20),
  /** API exchange name to product. */
  defaultProducts: record<Record<string, string>>('APP_DEFAULT_PRODUCT'),
  marksAfterMarketOrders: isOn('APP_AMO_MODE', 'TRUE'),
  warnsOfBannedScrips: isOn('APP_BANNED_SCRIP_POPUP'),
  warnsOfSurveillance: isOn('APP_GSM_GRADE_CATEGORY'),
  isExchangeNeutral: isOn('APP_EXCHANGE_NEUTRAL'),
  offersPreferredExchange: is('DEFAULT_EXCHANGE_HOLDING', 'ON'),
  offersEquitySip: isTrueOrExactlyOn('APP_SHOW_EQSIP'),
  offersMultilegOrders: unless('APP_SHOW_MULTILEGORDER', 'FALSE', 'OFF'),
  /** "ON" in any letter case offers order carts. */
  orderCartMode: text('APP_ORDERCART', 'OFF'),
  offersOrderCarts: isOn('APP_ORDERCART', 'ON'),
  ordersPerCart: count('APP_ORDERCART_ORDER_COUNT', 50),
  cartFromOptionChain: isOn('APP_DERIVATIVE_CART'),
  pledgesBeforeMarginFunding: isOn('APP_MTF_PREPLEDGE'),
  brokerage: record<records.Brokerage>('APP_BROKERAGE_MODE'),
  display: record<records.Display>('APP_ZOLT_SETTING'),
  /** Throws when it can't be read: better no answer than "payments are up". */
  paymentDowntime: () => JSON.parse(read('APP_ZOLT_SETTING') || '{}') as records.PaymentDowntime,
  /** Series that must be delivered: mapped segment id and its series. */
  tradeToTrade: () =>
    read('APP_T2T_SERIES_LIST')
      .split('$')
      .filter(Boolean)
      .map((entry) => {
        const [segment, series = ''] = entry.split(':')
        return { segment: Number(segment), series: series.split(',').map((name) => name.trim()) }
      }),
  dgcxTillTriggered: () => read('DGCX_ROZUZADA') !== 'OFF',
  nseVolatilityFutures: is('VERSION_IS_SP16B_DECODED', 'OFF'),

  // Positions and holdings
  hidesPositionsSummary: isOn('APP_HIDE_POSITIONS_SUMMARY'),
  hidesPositionPercent: isOn('APP_HIDE_POSITION_PERC'),
  countsOnlyAvailableHoldings: isOn('APP_EXCLUDE_DELIVERY_POSITION'),
  showsAverageAsNetPrice: is('APP_POSITION_PRICE', '2'),
  averagePriceDisclaimer: text('APP_AVG_PRICE_DISCLAIMER'),
  portfolioAnalyzer: record<records.TitledLink>('APP_PORTFOLIO_ANALYZER'),
  webTradingUrl: text('APP_PELLOW_URL'),
  /** Several shares in one NSDL authorisation. */
  nsdlMultiIsin: isOn('APP_MULTI_ISIN_NSDL', 'TRUE'),
  nsdlListsAllIsins: isOn('APP_MULTI_ISIN_NSDL'),
  nsdlMultiIsinRefused: () => word('APP_MULTI_ISIN_NSDL') === 'FALSE',

  // Funds
  funds: record<records.Funds>('APP_FUNDS_CONFIG'),
  addFundsUrl: text('APP_ADD_FUNDS'),
  withdrawFundsUrl: text('APP_FUNDS_WITHDRAWAL_URL'),
  offersFundTransfer: unless('APP_TRANSFER_FUNDS', 'FALSE', 'OFF'),
  offersWithdrawal: unless('APP_WITHDRAW_FUNDS', 'FALSE', 'OFF', '0'),
  withdrawalKey: () => (says(read('APP_WITHDRAW_FUNDS'), '', 'TRUE') ? '1' : word('APP_WITHDRAW_FUNDS')),
  withdrawalDone: text(
    'APP_WITHDRAW_FUNDS_SUCCESS',
    'Funds will be deposited within 48 hours in the linked account',
  ),
  withdrawalReserve: decimal('APP_RESERVE_BLOCK_FROM_ALLOCATION_FUND_SETTINGS_ABSOLUTE', 0),
  lowestUpiAmount: decimal('APP_ATOM_MINIMUM_AMOUNT', 50),
  defaultPaymentMode: text('APP_BANKING_OPTION'),
  neft: record<records.Neft>('APP_NEFT_CONFIG'),
  /** Nothing when the broker sends none. */
  paymentLinkMode: () => (read('APP_FA_MODE') ? count('APP_FA_MODE', 1)() : undefined),

  // Public issues and mutual funds
  offersPublicIssues: isOn('APP_SHOW_IPO', 'TRUE'),
  publicIssues: record<records.PublicIssues>('APP_IPO_CONFIG'),
  publicIssueLink: text('APP_IPO_LINK'),
  showsFundAdviser: isOn('APP_EUIN_ENABLE'),
  fundPaymentMode: whole('APP_MF_PG_URL_MODE', 1),
  mandateTypes: list<records.MandateType>('APP_MF_MANDATETYPE'),
  mandateYears: count('MANDATE_VALIDITY_IN_YEAR', 30),
}

type Settings = { readonly [Name in keyof typeof table]: ReturnType<(typeof table)[Name]> }

/** Every setting of the broker under a readable name. Nobody else looks a key up. */
export const settings = Object.defineProperties(
  {},
  Object.fromEntries(Object.entries(table).map(([name, get]) => [name, { get, enumerable: true }])),
) as Settings
