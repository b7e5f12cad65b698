import type { GatewayRow, WatchlistProfileEntry } from '@/core/records'

/** A shared watchlist that a link from outside asks for. */
export interface WatchlistLink {
  url: 'create-watch-list-global'
  profile: WatchlistProfileEntry
}

/** An order that a push message proposed while nobody was logged in; the first screen after the login takes it up. */
export interface PushedOrder {
  /** The word for buy or sell. */
  Action: string
  MktSegId: number | string
  Token: number | string
  NotificationPrice: number | string
  RecoId: number | string
  /** The day in India on which it was proposed. */
  Day: string
  /** The whole message. */
  notificationobj: GatewayRow
}

/** A push topic with the user's choice. */
export interface PushTopic {
  TopicNo: number
  TopicName: string
  TopicDisplayName: string
  /** Can't be refused. */
  bIsCompalsary: boolean
  bIsDisplay: boolean
  bDefaultSubscribe?: boolean
  Selected: boolean
}

/** News of a scrip: a corporate event, or a recommendation (`type` "Reco"). */
export interface MarketEvent {
  type?: string
  /** The mapped segment id; may be text. */
  mktid: number | string
  token: number | string
  event: string
  name?: string
  Desc?: string
  class?: string
  class2?: string
  buysell?: number | string
}

/** How far from the last price orders may go. */
export interface PriceBand {
  market_segment_id: number | string
  /** How the names of its instruments begin; "" for all of the segment. */
  instrument_type: string | undefined
  /** "ALL", "INDEX", "SPREAD" or "STOCK". */
  scrip_instrument: string
  symbol: string
  /** 0 for a row that isn't about one symbol. */
  symbol_wise: number | string | undefined
  lower_ltp: number | string | undefined
  higher_ltp: number | string | undefined
  additional_validation_for: string
  /** "PERCENTAGE" or "FLAT_PRICE". */
  validation_type: string
  worst_price_range: number | string | undefined
  favourable_price_range: number | string | undefined
  /** "INFORMATIVE" lets the client go on. */
  alert_type: string
}

/** The products that order entry offers in an exchange, in this order. */
export interface ProductSequence {
  nExchangeId: number | string
  /** How a granted product's text begins. */
  sDefaultProductType: string
  sProductType: string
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
