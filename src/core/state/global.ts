import { markRaw, reactive } from 'vue'
import { Dictionary } from '@/core/dictionary'
import { Events } from '@/core/events'
import { LogServicesProvider } from '@/core/log'
import { clsUser } from '@/core/records/user'
import type { CacheRoute, clsScripDetail, GatewayRow, WatchlistProfileEntry } from '@/core/records'
import type { clsExchManager } from '@/exchange'
import { build } from './build'
import type { InAppNotification, OrderFromPush, PushTopic, TableDescriptor, WatchlistLink } from './handover'

/** What the whole app shares while it runs. */
export class clsGlobal {
  // The broker and the gateway.
  ComId = build.tenant
  SubComId = build.subTenant
  LocalComId = `${build.tenant}/`
  /** "" without a sub-tenant. */
  SubLocalComId = build.subTenant && `${build.tenant}-${build.subTenant}/`
  URL = build.server
  PORT = `${build.port}/`
  /** `URL` + `PORT`: every call to the gateway starts with it. */
  VirtualDirectory = `${build.server}${build.port}/`
  URL_CDSSERVER = `${build.server}${build.port}/cds/`
  Transactional = 'transactional/'
  Nontransactional = 'nontransactional/'
  Authentication = 'authentication/'
  AlertKafka = 'alerts/'
  AnalyticsService = 'analytics/'
  versionId = build.apiVersion
  apiKey = build.apiKey
  X_API_KEY = ''
  ENVMODE = build.environment
  IsUAT = false
  buildVersion = build.version
  buildDate = build.date
  isSSLPinning = build.sslPinning
  isSdkMode = build.sdk

  // Services and dictionaries.
  pubsub = markRaw(new Events())
  dConfigMaster = new Dictionary<string>()
  dMsgMaster = markRaw(new Dictionary<string>())
  /** The order rules of the person who uses the app; put in place at start-up and anew after every login. */
  declare ExchManager: clsExchManager
  /** Watchlist id to the scrips of that list, once they are known. */
  profileScrip = new Dictionary<clsScripDetail[]>()
  /** Symbol to the same symbol on the other exchanges. */
  exchangeName = new Dictionary<GatewayRow[]>()
  /** By day, "2024-03-25". */
  dicTrHolidayMaster = new Dictionary<GatewayRow>()
  EventList: GatewayRow[] = []
  /** By mapped segment id, "_" and token. */
  EventListKeyValue = new Dictionary<GatewayRow[]>()
  EventListScrip: clsScripDetail[] = []

  // The session.
  User = new clsUser()
  loginType?: string
  IsSessionExpiredGateway = false
  firstMPINSet = false
  FreeStream = false
  FreeStreamWFHId = build.freeStreamUser
  DefaultSITemplate?: string
  /** The key of the gateway's payloads; they go in the clear while there is none. */
  encKeyServer?: string
  xbts?: string
  DQuindleKey?: string
  logSequenceNo = 0

  // Switches that the broker's configuration sets.
  writeLogs = 0
  writeAnalytics = 0
  CMOTMode = 0
  BannedScriptStatusFlag = false
  GSMGradeCategory = false
  isAddendumAndNoticeEnable = false
  showBranches = 'false'
  interceptorMode = 'true'
  sqliteMode = 'false'
  isOrderCartEnabled = 'OFF'
  PellowPGQSMode = 1
  tabInfoData: GatewayRow[] = []
  cacheRoutes: CacheRoute[] = []
  defaultCache?: CacheRoute
  sqliteMaster: TableDescriptor[] = []
  isAnalyticsEnabled = false
  /** 1 shows a notice for each trade. */
  showTradeMessage = 1
  isNewScripAlert = true
  isCMOTEnabled = true
  isNSEFAOCOLAllowed = false
  lstProductTypeSequnce: GatewayRow[] = []

  // The phone and the running app.
  readonly MOBILE = 'mobile'
  readonly TABLET = 'tablet'
  readonly DESKTOP = 'desktop'
  applicationType = 'mobile'
  PlatformMode = 'android'
  DeviceType = 'MOBILE'
  ApplicationName = 'Zolt'
  defaultTheme = 'light'
  isKeyBoardOpen = false
  nwPopupOpen = false
  isPauseResumeSubscribe = false
  isPause = false
  isBroadcastConnected = false
  /** The socket's ready state, -1 without a socket. */
  broadcastState = -1
  heartBeatCount = 0
  lastBcastTime = 0
  isSocketIOConnected = false
  isRedisConnected = false
  dbBuildVersion = ''
  segmentVersionNumber: GatewayRow[] = []

  // What one screen leaves for another.
  lstAllIndicesList: GatewayRow[] = []
  lstIndicesExchange: string[] = []
  indexSectorList: GatewayRow[] = []
  scannerList: GatewayRow[] = []
  userSelectedWatchlist?: WatchlistProfileEntry
  reloadWatchlist = false
  watchlistFirstInit = true
  watchlistSyncDone = false
  filterCount = 0
  guestUserWatchlistProfileKey = ''
  guestUserWatchlistScripKey = ''
  deepLinkWatchListObj?: WatchlistLink
  deepLinkLoggedOutUser = false
  pushOEObj?: OrderFromPush
  pushRedirectState = ''
  mfAllowed = false
  mfWatchlistFirstInit = true
  mfFilterCount = 0
  reloadMFWatchlist = false
  userSelectedMFWatchlist: string | GatewayRow = ''
  LOCAL_STORAGE_MF_WATCHLIST_FILTER = 'MF_WATCHLIST_FILTER'
  MFPortfolio: GatewayRow[] = []
  ipoList?: GatewayRow[]
  ipocode?: string
  ipoDataMode?: string
  IPOOrderConfirm = false
  NFOOrderConfirm = false
  NFOWatchListData: GatewayRow[] = []
  ofsData: GatewayRow[] = []
  viewDetailsClicked = false
  UPIGatewayList: GatewayRow[] = []
  scripAlertsList: GatewayRow[] = []
  inAppNotificationDetails: InAppNotification[] = []
  /** The offer of fingerprint login is due. */
  isFngStatus = false
  lstTopicList: PushTopic[] = []
  enableOrderSlicing?: Record<string, boolean>
  arrLTPPriceBandMaster: GatewayRow[] = []
  /** The watchlist's holdings have been loaded. */
  userHoldingForWatchlist = false
  addendumAndNotices: GatewayRow[] = []
  addendumAndNoticesSummary: string | GatewayRow[] = ''
  cardNewsLst: GatewayRow[] = []
  cardNewsDetails: GatewayRow[] = []
  trendingNewsLst = new Dictionary<GatewayRow[]>()
  depthNewsDetails: GatewayRow[] = []
  globalRecoData: GatewayRow[] = []

  /** Made on first use, since the log itself reads this state. */
  get logManager() {
    return (logManager ??= markRaw(new LogServicesProvider()))
  }
}

let logManager: LogServicesProvider | undefined

export const g = reactive(new clsGlobal()) as clsGlobal
