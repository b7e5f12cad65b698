import { Dictionary } from '@/core/dictionary'
import type { clsScripDetail, GatewayRow, WatchlistProfileEntry } from '@/core/records'
import { clsUser } from '@/core/records/user'
import type { ScripNewsItem } from '@/notifications/public/articles'
import type { HoldingNewsCard } from '@/notifications/public/holding-news'
import type { TrendingNewsEntry } from '@/notifications/public/trending-news'
import type { IndexMasterRow } from '@/scrips/public/index-master'
import type { MFHoldingRow, RecommendationRow } from '@/services'
import type { ScripAlert } from '@/services/records/alerts'
import type { BankRow } from '@/services/records/funds'
import type { NoticeItem, NoticeSummary } from '@/services/records/reference-data'
import type { PushTopic } from './handover'

/**
 * What belongs to the person who uses the app: the user record, and what one screen leaves for another. The end
 * of a session puts all of it back to these values.
 */
export class SessionState {
  User = new clsUser()
  /** How the client last logged in: "PASSWORD", "PASSWORD_TDES", "MPIN" or "FINGERPRINT". */
  loginType = ''
  firstMPINSet = false
  /** The offer of fingerprint login is due. */
  isFngStatus = false

  /** Watchlist id to the scrips of that list, once they are known. */
  profileScrip = new Dictionary<clsScripDetail[]>()
  userSelectedWatchlist?: WatchlistProfileEntry
  watchlistFirstInit = true
  watchlistSyncDone = false
  /** The gateway hasn't told the user's watchlists yet: that the phone has none then means nothing. */
  watchlistSyncFailed = false
  filterCount = 0
  guestUserWatchlistProfileKey = ''
  scripAlertsList: ScripAlert[] = []

  /** The indices whose prices the user may see, and their exchanges. */
  lstAllIndicesList: IndexMasterRow[] = []
  lstIndicesExchange: string[] = []

  mfAllowed = false
  userSelectedMFWatchlist: GatewayRow | '' = ''
  MFPortfolio: MFHoldingRow[] = []

  UPIGatewayList: BankRow[] = []

  lstTopicList: PushTopic[] = []
  /** By API exchange name. */
  enableOrderSlicing?: Record<string, boolean>
  /** The notices that the client still has to answer, and those of the past. */
  addendumAndNotices: NoticeItem[] = []
  addendumAndNoticesSummary: NoticeSummary[] | '' = ''
  globalRecoData: RecommendationRow[] = []

  // News, with marks at what the client holds.
  cardNewsLst: HoldingNewsCard[] = []
  cardNewsDetails: ScripNewsItem[] = []
  /** By the text of the scrip's key. */
  trendingNewsLst = new Dictionary<TrendingNewsEntry>()
  /** The scrips with market events. */
  EventListScrip: clsScripDetail[] = []
}
