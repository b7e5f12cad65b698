import type { OwnHolding } from '@/account/holdings'
import { Dictionary } from '@/core/dictionary'
import type { IndexRow } from '@/indices/public/index-row'
import type { WorldIndexGroup } from '@/indices/public/world-indices'
import type { BankAccount, BankRow } from '@/services/records/funds'
import type { DematAccount, UserProfileDetails } from '@/services/records/login'
import type { ScreenerGroupRow } from '@/services/records/screeners'
import type {
  EquitySipScripMaster,
  EquitySipSettings,
  FundsDetails,
  GatewayRow,
  NotificationFlags,
  OrderCart,
} from './account'
import type { HoldingSummary } from './holding'
import type { CacheEntry } from './reply-cache'
import type { clsScripObject } from './scrip-object'
import type { UserPreference, WatchlistProfile } from './synced-documents'

/** What a session gathers in its user record after the login. When somebody else signs in, all of it begins anew. */
export class UserData {
  cacheurl = new Map<string, CacheEntry>()
  WAProductAllowed = 0
  /** The mapped segment id that order entry prefers, as text; "" when none. */
  defaultExchange = ''

  mobile = ''
  email = ''
  PAN = ''
  address = ''
  bankdetails: UserProfileDetails['bank_details'] = []
  profileDPDetails: DematAccount[] = []
  profileMFDetails?: UserProfileDetails['mf_details']
  BankAccList: BankAccount[] = []
  AllBankList: BankRow[] = []
  mappedlist = new Dictionary<BankRow[]>()

  Holding: OwnHolding[] = []
  /** Each holding twice: under segment id, "_" and token, and under its ISIN. */
  HoldingHash = new Map<string, HoldingSummary>()
  HoldingScrips: clsScripObject[] = []
  fundsDetails: FundsDetails = {}
  totalBuyingPower?: number
  EDISReqId?: string
  eqsipScripMaster?: EquitySipScripMaster
  eqsipSettingDetails?: EquitySipSettings
  interopSettingDetails?: GatewayRow[]

  watchlistProfile = new Map<string, WatchlistProfile>()
  hasUserWL = false
  lastLoadMFWatchListScrip: GatewayRow[] = []
  favouriteIndices: IndexRow[] = []
  worldIndices: WorldIndexGroup[] = []
  favouriteScreeners: ScreenerGroupRow[] = []
  /** The favourites have changed since the markets screen last loaded them. */
  isLocal = false
  isGlobal = false

  // What the calculators and charts hand to their scrip search, and back.
  selectedArray: GatewayRow[] = []
  searchScrip = false
  selectedScrip?: unknown
  CalculatorType?: string
  chartEndpoint?: string

  userPreference?: UserPreference
  /** The preferences as the gateway last confirmed them. */
  savedUserPref?: UserPreference
  defaultFontSize = 'normal'
  notificationFlag: NotificationFlags = {}
  bannerAlreadyShown = false

  allOrdercartList: OrderCart[] = []
  ordercartItem: OrderCart = {}
  /** The search picks scrips for a cart. */
  createNewCartFlag = false
  /** The open cart is as it was saved. Whoever changes its orders clears this. */
  showPlaceOrderBtn = false
  isAppOrdercart = false
  recoCartTradeAction = false
}
