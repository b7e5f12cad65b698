import { asking } from '@/core/http'
import { record, rows, token } from '@/core/kinds'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { indianDay } from '@/platform/indian-time'
import { path, query, unread, withDevice } from '../gateway'
import type { IPOBidRequest } from '../records'
import { ipoBidRow } from '../records/public-issue-bids'
import { ipoDetails, ipoLists, nfoLists } from '../records/public-issues'
import { get, post, remove } from './calls'

export const getIPOList = () =>
  get('getIPOList', path`${g.versionId}/ipo/list` + query({ type: -1, offerName: '', offerType: 'IPO' }), {
    data: ipoLists,
  })

export const getIPODetails = (ipoCode: string) =>
  get('getIPODetails', path`${g.versionId}/ipo/details/${ipoCode}`, { data: ipoDetails })

/** The client's applications of the last 30 days, or the one with this number; never from the reply cache. */
export const getIPOOrderBook = (applicationNo: Numeric) =>
  get(
    'getIPOOrderBook',
    asking(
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
    ),
    { data: record({ data: rows(ipoBidRow) }) },
  )

/** A new application or a changed one. `metadata` of the reply is its number. */
export const placeIPOOrder = (bid: IPOBidRequest) =>
  post('placeIPOOrder', 'v1/ipo/orders', withDevice(bid), { ...unread, metadata: token })

/** The application's number comes in `data`, else as `metadata`. */
export const cancelBid = (transactionNo: string) =>
  remove('cancelBid', path`${g.versionId}/ipo/orders/${transactionNo}`, {
    data: record({ ApplicationNo: token }),
    metadata: token,
  })

export const getNFOWatchList = (exchangeCode: Numeric) =>
  get('getNFOWatchList', `v1/mutualfund/nfo/watchlist${query({ ExchangeCode: exchangeCode })}`, {
    data: nfoLists,
  })
