/** The user's preferences as the gateway keeps them; the settings in it are JSON texts. */
export interface UserPreference {
  id: string
  _version: number | undefined
  sUserId: string
  sTenantId: string
  sExchange: string
  sInAppNotification: string
  sNotification: string
  sOrder: string
  sProfilePicPath: string
  sTheme: string
  _deleted?: boolean | number | string
  _lastChangedAt?: number
}

export interface WatchlistScripEntry {
  /** The mapped segment id. */
  nMarketSegmentId: number | string
  nToken: number | string
  /** Larger is newer. */
  nSequenceNo: number | undefined
  /** JSON text, or null. */
  sSettings: string | null
  _deleted?: boolean | number | string
}

export interface WatchlistProfile {
  id: string
  sWatchListName: string
  bIsPrivate: boolean | number | string
  bIsDefault: boolean | number | string
  _version: number | undefined
  /** The owner's `APPSyncID`; "CHIEF" for the broker's own lists. */
  sUserId: string
  sTenantId: string
  sSettings: string | null
  scrips: WatchlistScripEntry[]
  refWatchlistId?: string
  _deleted?: boolean | number | string
  _lastChangedAt?: number
}

/** A watchlist as screens pass it around. */
export interface WatchlistProfileEntry {
  nWatchListId: string | number
  sWatchListName: string
  bIsPrivate: boolean | number | string
  bIsDefault: boolean | number | string
  sCreatedBy: string
  nTenantId: string
  refWatchlistId?: string
}
