import type { AlertMessage, OrderMessage } from './messages/message-types'
import type { OrderEntryRequest, PositionConversionRequest } from './parser/order-requests'
import type { MarketListRequest } from './parser/statistics-requests'
import type * as records from './records'

declare module '@/core/events/topics' {
  interface Topics {
    /** Every quote of every subscribed scrip: the same record again, changed in place. */
    MTLRES: records.clsTouchlineResponse
    B5RES: records.clsBestFiveResponse
    TERRES: records.clsTERResponse
    /** Asks for all prices in view anew: a new session's channels know of nothing, and guests have no stream. */
    FEED_OPENED: void

    INDEXINFORES: records.clsIndexInfoResponse
    INDEXDETAILSRES: records.clsIndexDetailsResponse
    TGLREQ: MarketListRequest
    TGLRES: records.clsTopGainersResponse
    MASREQ: MarketListRequest
    MASRES: records.clsMostActiveResponse
    NEWSRES: records.clsNewsResponse
    MKTSTATUSRES: records.clsMarketStatusResponse
    /** Notices: logons, losses, acknowledgements, alerts. */
    OLRES: records.clsOnlineMessage

    OEREQ: OrderEntryRequest
    POSCONVREQ: PositionConversionRequest
    /** The gateway's reply, or a record with `status` false. */
    OERES: unknown

    ONLINE_TRANS_MESSAGE: OrderMessage
    ONLINE_ALERT_MESSAGE: AlertMessage
  }
}
