import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { IPOBid, IPOBidRow } from '@/services'

/** What a gateway may leave out, because the numbered fields say the same. */
type Summary = 'bids' | 'BidPlaced' | 'Highestbid' | 'MaxQuantity'
type ReceivedApplication = Omit<IPOBidRow, Summary> & Partial<Pick<IPOBidRow, Summary>>

const places = [1, 2, 3] as const

/** An application may lack its first bid and still have the second. */
const numberedBids = (row: ReceivedApplication): IPOBid[] =>
  places.flatMap((place) => {
    const [price, quantity] = [Number(row[`price${place}`]), Number(row[`quantity${place}`])]
    if (!price) return []
    const lot = quantity / (Number(row.marketLotBIDQty) || 1)
    const cutOff = Boolean(row[`cutOffIndicator${place}`])
    return { bidNo: `BID ${place}`, price, lot, cutOff, RejectionReason: row.RejectionReason }
  })

/** An application as the cards, the details and the form for its change read it. */
export function shownApplication(row: ReceivedApplication): IPOBidRow {
  const bids = row.bids?.length ? row.bids : numberedBids(row)
  const quantities = places.map((place) => Number(row[`quantity${place}`]) || 0)
  return {
    ...row,
    // "Parked" is the gateway's word for an application that it has not passed on yet.
    bidStatusName: row.bidStatusName?.toUpperCase() === 'PARKED' ? 'Inprocess' : row.bidStatusName,
    bids,
    BidPlaced: row.BidPlaced ?? bids.length,
    Highestbid: row.Highestbid ?? Math.max(0, ...bids.map(({ price }) => price)),
    MaxQuantity: row.MaxQuantity ?? Math.max(...quantities),
  }
}

const stateOf = ({ bidStatusName }: IPOBidRow) => (bidStatusName || '').toUpperCase()

const changeable: string[] = [
  c.C_S_IPO_ORDERSTATUS_PENDING,
  c.C_S_IPO_ORDERSTATUS_MODIFIED,
  c.C_S_IPO_ORDERSTATUS_CONFIRMED,
  c.C_S_IPO_ORDERSTATUS_INPROCESS,
  c.C_S_IPO_ORDERSTATUS_REVISION_REJECTED,
  c.C_S_IPO_ORDERSTATUS_CANCELLATION_REJECTED,
]
/** The application is still in the book, so it can be cancelled. */
export const canCancel = (application: IPOBidRow) => changeable.includes(stateOf(application))
export const canModify = (application: IPOBidRow) =>
  canCancel(application) && stateOf(application) !== c.C_S_IPO_ORDERSTATUS_CONFIRMED

const blocking: string[] = [
  c.C_S_IPO_ORDERSTATUS_CONFIRMED,
  c.C_S_IPO_ORDERSTATUS_PENDING,
  c.C_S_IPO_ORDERSTATUS_MODIFIED,
  c.C_S_IPO_ORDERSTATUS_REVISION_REQUEST,
  c.C_S_IPO_ORDERSTATUS_CANCELLATION_REQUEST,
  c.C_S_IPO_ORDERSTATUS_CANCELLATION_REJECTED,
  c.C_S_IPO_ORDERSTATUS_PI_REJECTED,
  c.C_S_IPO_ORDERSTATUS_PI_MODIFIED,
  c.C_S_IPO_ORDERSTATUS_PI_MODIFICATION_REQ,
  c.C_S_IPO_ORDERSTATUS_ALLOCATED,
]
/** In rupees: what the application holds in the client's bank account. */
export const getBlockedAmount = (application: IPOBidRow) =>
  blocking.includes(stateOf(application)) ? (Number(application.amountToPay) || 0) / 100 : 0

/** "05-01-2024 10:30:00" → "05 JAN '24" */
export function convertDate(text: string) {
  const [day, month, year] = (text || '').split(' ')[0]!.split('-')
  if (!day || !month || !year) return ''
  return `${day} ${CommonMethods.getAlphaMonth(Number(month) - 1).toUpperCase()} '${year.slice(-2)}`
}

/** "05-01-2024 10:30:00" → "05 JAN '24, 10:30" */
export function convertDateFormat(text: string) {
  const [day, time] = [convertDate(text), (text || '').split(' ')[1]]
  return time ? `${day}, ${time.split(':').slice(0, 2).join(':')}` : day
}
