import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { knows } from '@/core/kinds'
import type { IPOBid, IPOBidRow } from '@/services'

const places = [1, 2, 3] as const

/** An application may lack its first bid and still have the second. */
const numberedBids = (row: IPOBidRow): IPOBid[] =>
  places.flatMap((place) => {
    const [price, quantity, size] = [row[`price${place}`], row[`quantity${place}`], row.marketLotBIDQty]
    if (!price && !quantity) return []
    const lot = quantity !== undefined && size ? quantity / size : undefined
    const cutOff = row[`cutOffIndicator${place}`]
    return { bidNo: `BID ${place}`, price, lot, cutOff, RejectionReason: row.RejectionReason }
  })

/** Unknown when one of them is. */
const largest = (figures: (number | undefined)[]) =>
  figures.reduce(
    (most, one) => (most === undefined || one === undefined ? undefined : Math.max(most, one)),
    0,
  )

/** An application as the cards, the details and the form for its change read it. */
export function shownApplication(row: IPOBidRow): IPOBidRow {
  // A gateway may leave out the list and the figures beside it, because the numbered fields say the same.
  const bids = row.bids.length ? row.bids : numberedBids(row)
  const quantities = places
    .filter((place) => row[`price${place}`] || row[`quantity${place}`])
    .map((place) => row[`quantity${place}`])
  return {
    ...row,
    // "Parked" is the gateway's word for an application that it has not passed on yet.
    bidStatusName: row.bidStatusName.toUpperCase() === 'PARKED' ? 'Inprocess' : row.bidStatusName,
    bids,
    BidPlaced: row.BidPlaced ?? bids.length,
    Highestbid: row.Highestbid ?? largest(bids.map(({ price }) => price)),
    MaxQuantity: row.MaxQuantity ?? largest(quantities),
  }
}

const stateOf = ({ bidStatusName }: IPOBidRow) => bidStatusName.toUpperCase()

const changeable: string[] = [
  c.C_S_IPO_ORDERSTATUS_PENDING,
  c.C_S_IPO_ORDERSTATUS_MODIFIED,
  c.C_S_IPO_ORDERSTATUS_CONFIRMED,
  c.C_S_IPO_ORDERSTATUS_INPROCESS,
  c.C_S_IPO_ORDERSTATUS_REVISION_REJECTED,
  c.C_S_IPO_ORDERSTATUS_CANCELLATION_REJECTED,
]
/** The application is still in the book, so it can be cancelled. */
export const canCancel = (application: IPOBidRow) =>
  changeable.includes(stateOf(application)) && !!application.transactionNo

/** A change sends back everything but the bids, and begins with those that were placed. */
const isWhole = (application: IPOBidRow) =>
  knows(
    application,
    'sIPOCode',
    'appCategoryCode',
    'DPId',
    'BeneficiaryId',
    'paymentMode',
    'applicationNo',
  ) &&
  (application.UPIId || application.BankAccountNo) !== '' &&
  application.bids.length > 0 &&
  application.bids.every((bid) => knows(bid, 'bidNo', 'price', 'lot', 'cutOff'))

export const canModify = (application: IPOBidRow) =>
  canCancel(application) && stateOf(application) !== c.C_S_IPO_ORDERSTATUS_CONFIRMED && isWhole(application)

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
/** In rupees: what the application holds in the client's bank account. Undefined when it is unknown. */
export function getBlockedAmount(application: IPOBidRow) {
  const { bidStatusName, amountToPay } = application
  if (bidStatusName && !blocking.includes(stateOf(application))) return 0
  return bidStatusName && amountToPay !== undefined ? amountToPay / 100 : undefined
}

/** "05-01-2024 10:30:00" → "05 JAN '24" */
export function convertDate(text: string) {
  const [day, month, year] = text.split(' ')[0]!.split('-')
  if (!day || !month || !year) return ''
  return `${day} ${CommonMethods.getAlphaMonth(Number(month) - 1).toUpperCase()} '${year.slice(-2)}`
}

/** "05-01-2024 10:30:00" → "05 JAN '24, 10:30" */
export function convertDateFormat(text: string) {
  const [day, time] = [convertDate(text), text.split(' ')[1]]
  return time ? `${day}, ${time.split(':').slice(0, 2).join(':')}` : day
}
