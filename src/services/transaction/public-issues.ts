import { indianDay } from '@/core/common/indian-time'
import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import { path, query, withDevice } from '../gateway'
import type { IPOBidRequest, IPOBidRow, IPODetails, IPOLists, NFOLists } from '../records'
import { get, post, remove } from './calls'

export const getIPOList = () =>
  get<IPOLists>(
    'getIPOList',
    path`${g.versionId}/ipo/list` + query({ type: -1, offerName: '', offerType: 'IPO' }),
  )

export const getIPODetails = (ipoCode: string) =>
  get<IPODetails>('getIPODetails', path`${g.versionId}/ipo/details/${ipoCode}`)

/** The client's applications of the last 30 days, or the one with this number. */
export const getIPOOrderBook = (applicationNo: Numeric) =>
  get<{ data: IPOBidRow[] }>(
    'getIPOOrderBook',
    path`${g.versionId}/ipo/orders` +
      query({
        startdate: indianDay(-30),
        endDate: indianDay(),
        offerType: 1,
        offername: '',
        status: -1,
        ipoCode: '',
        applicationNo,
      }),
  )

/** A new application or a changed one. `metadata` of the reply is its number. */
export const placeIPOOrder = (bid: IPOBidRequest) =>
  post<unknown, Numeric>('placeIPOOrder', 'v1/ipo/orders', withDevice(bid))

/** The application's number comes in `data`, else as `metadata`. */
export const cancelBid = (transactionNo: string) =>
  remove<{ ApplicationNo?: Numeric }, Numeric>('cancelBid', path`${g.versionId}/ipo/orders/${transactionNo}`)

export const getNFOWatchList = (exchangeCode: Numeric) =>
  get<NFOLists>('getNFOWatchList', `v1/mutualfund/nfo/watchlist${query({ ExchangeCode: exchangeCode })}`)
