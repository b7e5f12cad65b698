import type { clsOrderEntryFormDetl, GatewayRow } from '@/core/records'

/** A shared watchlist that a link from outside asks for. */
export interface WatchlistLink {
  profile: unknown
  url: string
}

/** A push topic, as the user's choice keeps it. */
export interface PushTopic {
  TopicNo: number
  TopicName: string
  TopicDisplayName: string
  bIsCompalsary: boolean
  bIsDisplay: boolean
  Selected: boolean
}

export interface InAppNotification {
  type: string
  selected: boolean
}

/** One table of the phone's databases, as the server describes it. */
export interface TableDescriptor {
  table: string
  tableVer: number | string
  drop: string
  create: string
  insert: string
  /** Further statements by name, and the settings of the download. */
  [statement: string]: unknown
}

export type OrderFromPush = clsOrderEntryFormDetl | GatewayRow
