import { clsConstants, type Product } from '@/core/constants'
import { Dictionary } from '@/core/dictionary'
import type { LoginResponse } from '@/services/records/login'
import type { DepositoryAccount, DynamicProductType, FundLimits, GatewayRow, ProductGrant } from './account'
import type { CacheEntry } from './reply-cache'
import { UserData } from './user-data'

/**
 * The person who uses the app, logged in or a guest, with all that belongs to the session. A session that ends
 * takes its whole record with it: read `g.User` anew each time and keep no reference. Here stands what a login
 * says; what is loaded or chosen afterwards goes into `UserData`.
 */
export class clsUser extends UserData {
  userId = ''
  /** The name under which the client logs in, when it differs from the trading client id. */
  aliasID = ''
  /** The id of the preference and watchlist sync: user id, "_" and tenant. */
  APPSyncID = ''
  userName = ''
  groupId = ''
  groupCode = ''
  userCode = ''
  managerIP = ''
  managerVersion: string = clsConstants.C_S_MANAGER_VER_10005
  isGuestUser = false
  userStatus = ''
  LoginMode: number | string = 0
  logonSuccessFlag = false
  /** True at a login for which the phone held no details of the user. */
  freshLoggedInUser = false
  SITemplateId = 'TOLV'
  guestTemplateId = 'GUEST'
  lastLoginTime?: string
  loginTime?: string
  /** The whole login reply while a second factor is awaited. */
  registerresponse?: LoginResponse
  ptnType?: string

  /** The bearer token of the gateway; empty without a session. */
  sessionId = ''
  /** The token of the broadcast and order sockets. */
  OCToken = ''
  broadcastSocketUrl = ''
  messageSocketUrl = ''
  /** Older spellings of the two addresses. */
  get brodcastSocketUrl() {
    return this.broadcastSocketUrl
  }
  set brodcastSocketUrl(url) {
    this.broadcastSocketUrl = url
  }
  get messagetSocketUrl() {
    return this.messageSocketUrl
  }
  set messagetSocketUrl(url) {
    this.messageSocketUrl = url
  }
  clientOrderNumber = 0

  /** Sums of mapped segment ids: -1 for every segment, "" or 0 for none. */
  loginAllowed: number | string = ''
  viewAllowed: number | string = ''
  marginPlusAllowedVal: number | string = ''
  TSLAllowed?: number | string
  /** API exchange names, as one text and as a list. */
  bcastExchangeAllowed = ''
  exchangesList: string[] = []
  productTypesList: Product[] = []
  exchangeWiseProductTypes: Record<string, Product[]> = {}
  dynamicproductTypes: DynamicProductType[] = []
  /** The granted products in the order in which order entry offers them; an older back office sends records. */
  OEProductString: (string | ProductGrant)[] = []
  /** What the account may do, by facility code in capitals: "1" for granted. */
  ClientFacilityTemplate = new Dictionary<string | number>()
  /** By mapped segment id, in hundredths of a percent. */
  marketProtPercList = new Dictionary<string>()
  nseEqParticipantID = ''
  nseDervParticipantID = ''
  nsxParticipantID = ''
  bsePartType = ''
  GTDDays = 0
  /** Not empty when the user may place good-till-date orders. */
  GTDConfigDetails: string | GatewayRow[] = ''
  POAStatus = true
  EdisForMTF = false
  /** 0 or absent for no limit. */
  maxOrderSlices?: number
  maxFundAmount?: FundLimits
  DPDetails: DepositoryAccount[] = []

  // Part of the record, though nothing in the app reads them.
  MarketWatchPerfDetails: GatewayRow[] = []
  password = ''
  host = ''
  userProduct = ''
  accessToken = ''
  pwdExpiryDays = 0
  IsBroadcastConnected = false
  MCXSXEQDQPerc = 0
  MCXSXFAODQPerc = 0
  profileList: GatewayRow[] = []
  NewsVendorId = ''
  NewsCategories = ''
  PTNType = ''
  vendorId = ''
  SSOEnabled = false
  MavoCategory = -1
  AddendumData: GatewayRow[] = []
  bannedScriptStatus = false
  chatHistoryList: GatewayRow[] = []
  isxmppConnectionOn = false
  DefaultGTDDays = 0
  spreadScrips: GatewayRow[] = []
  ShowJumpPriceBothLtpAndTriggerPrice = false
  AMOLicenseAllowedForUser = true
  portFolioFilter: GatewayRow[] = []
  lastLoadWatchlistScrip: GatewayRow[] = []
  nocacheurl = new Map<string, CacheEntry>()
  avgBuyPriceFlag = false
}
