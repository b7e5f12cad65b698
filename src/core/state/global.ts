import { markRaw, reactive } from 'vue'
import { clsConstants } from '@/core/constants'
import { Dictionary } from '@/core/dictionary'
import { Events } from '@/core/events'
import type { LogServicesProvider } from '@/core/log'
import type { CacheRoute, GatewayRow } from '@/core/records'
import type { clsExchManager } from '@/exchange'
import type { IndexSectorEntry } from '@/screeners/public/index-sectors'
import type { ScreenerGroupRow } from '@/services/records/screeners'
import { build } from './build'
import { dateFormatter } from './date-format'
import type {
  MarketEvent,
  PriceBand,
  ProductSequence,
  PushedOrder,
  TableDescriptor,
  WatchlistLink,
} from './handover'
import { SessionState } from './session-state'

/** What the whole app shares while it runs. */
export class clsGlobal extends SessionState {
  // The broker and the gateway.
  ComId = build.tenant
  SubComId = build.subTenant
  LocalComId = `${build.tenant}/`
  /** "" without a sub-tenant. */
  SubLocalComId = build.subTenant && `${build.tenant}-${build.subTenant}/`
  URL = build.server
  PORT = build.port ? `:${build.port}/` : '/'
  /** `URL` + `PORT`: every call to the gateway begins with it. */
  VirtualDirectory = this.URL + this.PORT
  URL_CDSSERVER = `${this.VirtualDirectory}cds/`
  Transactional = 'transactional/'
  Nontransactional: string = clsConstants.NONTRANSACTIONAL
  Authentication: string = clsConstants.AUTHENTICATION
  AlertKafka = 'alerts/'
  AnalyticsService = 'analytics/'
  versionId = build.apiVersion
  apiKey = build.apiKey
  /** The value of the header "x-api-key", which is left out while this is "". */
  X_API_KEY = ''
  ENVMODE = build.environment
  /** A test build, whose server is chosen on the phone. */
  IsUAT = false
  buildVersion = build.version
  buildDate = build.date
  isSSLPinning = build.sslPinning
  isSdkMode = build.sdk

  // Services and dictionaries.
  /** The log puts itself here when it is loaded: it needs the HTTP service, and that needs this state. */
  declare logManager: LogServicesProvider
  pubsub = markRaw(new Events())
  dateFormatter = markRaw(dateFormatter)
  dConfigMaster = new Dictionary<string>()
  dMsgMaster = markRaw(new Dictionary<string>())
  /** The order rules of the person who uses the app; put in place at start-up and anew after every login. */
  declare ExchManager: clsExchManager
  /** Description by day, "2024-03-25". */
  dicTrHolidayMaster = markRaw(new Dictionary<string>())

  // The connection.
  IsSessionExpiredGateway = false
  FreeStream = false
  FreeStreamWFHId = build.freeStreamUser
  DefaultSITemplate = ''
  /** The key of the gateway's payloads; they go in the clear while there is none. */
  encKeyServer = ''
  xbts = ''
  DQuindleKey = ''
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
  lstProductTypeSequence: ProductSequence[] = []
  /** An older spelling. */
  get lstProductTypeSequnce() {
    return this.lstProductTypeSequence
  }
  set lstProductTypeSequnce(sequence) {
    this.lstProductTypeSequence = sequence
  }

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
  /** The app is in the background. */
  isPause = false
  isBroadcastConnected = false
  /** The socket's ready state, -1 without a socket. */
  broadcastState = -1
  heartBeatCount = 0
  lastBcastTime = 0
  isSocketIOConnected = false
  isRedisConnected = false
  dbBuildVersion = ''
  segmentVersionNumber: { SegmentName: string; VersionNo: string }[] = []

  // Market data that is the same for everybody, kept once a screen has loaded it.
  indexSectorList: IndexSectorEntry[] = []
  scannerList: ScreenerGroupRow[] = []
  arrLTPPriceBandMaster: PriceBand[] = []
  EventList: MarketEvent[] = []
  /** By mapped segment id, "_" and token. */
  EventListKeyValue = new Dictionary<MarketEvent[]>()

  // What waits for the next login.
  deepLinkWatchListObj?: WatchlistLink
  deepLinkLoggedOutUser = false
  pushOEObj?: PushedOrder
  pushRedirectState = ''

  /**
   * Forgets the person and the session, but for what is given. Server, configuration, message texts and market data
   * stay.
   */
  ClearGlobalObjects(kept: Partial<SessionState> = {}) {
    Object.assign(this, new SessionState(), kept)
  }
}

export const g = reactive(new clsGlobal()) as clsGlobal
