import type { clsBestFiveRequest, clsTouchlineRequest } from '@/core/records'
import type { PushTopic } from '@/core/state'

/**
 * What each topic carries; `void` for those that only say "now". A folder that publishes records of its own
 * announces them itself:
 *
 *     declare module '@/core/events/topics' {
 *       interface Topics { MTLRES: clsTouchlineResponse }
 *     }
 *
 * Any other text is a topic too, with whatever its two ends agree on.
 */
export interface Topics {
  // Live data: what screens ask of the feed.
  MTLREQ: clsTouchlineRequest
  LTLREQ: clsTouchlineRequest
  B5REQ: clsBestFiveRequest
  MKTSTATUSREQ: void
  SOCKETDISCONNECT: void
  /** The id of the channel that has given up. */
  StartAutoRefresh: string
  StopAutoRefresh: void
  StartSessionCheck: string
  /** True once the network is back. */
  'NW:SWITCH': boolean

  // The app and the session.
  APPSUSPEND: void
  APPRESUME: void
  KEYBOARDSHOW: void
  KEYBOARDHIDE: void
  ORIENTATIONCHANGE: 'LANDSCAPE' | 'PORTRAIT'
  SESSIONEXPIRE: void
  /** The text that tells the client why. */
  SESSIONEXPIRE_GATEWAY: string
  LOGIN_SUCCESS: void
  /** The `APPSyncID` whose preferences and watchlists have arrived. */
  SYNC_COMPLETE: string
  CACHROUTERESET: void

  // The side menu and push topics.
  MENU_SHOW_HIDE: void
  MENU_DYNAMIC: void
  MENU_THEME: void
  MENU_FONT_ZOOM: void
  MENU_PROFILE: void
  UPDATE_BUYINGPOWER: void
  KEBABMENUUPDATE: void
  STARTWHATSHOTDATA: void
  STOPWHATSHOTDATA: void
  TOPIC_SUBSCRIBE: string
  TOPIC_CHANGED: Pick<PushTopic, 'TopicName' | 'Selected'>[]
  'TOPIC:CHANGED': { Sub: PushTopic[]; Unsub: PushTopic[] }
  TEST_PUSH: void

  // From screen to screen.
  CLEAR_FILTER: void
  MF_ALLOWED: void
  IPOHIDEORDERENTRY: void
  IPOUPDATEORDERDETAILS: void
}

export type Topic = keyof Topics | (string & {})

export type Payload<T extends string> = T extends keyof Topics
  ? [Topics[T]] extends [void]
    ? []
    : [payload: Topics[T]]
  : [payload?: unknown]

export type Handler<T extends string = string> = T extends keyof Topics
  ? (...payload: Payload<T>) => unknown
  : (...payload: never[]) => unknown
