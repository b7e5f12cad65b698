import { clsConstants as c } from '@/core/constants'
import { knows } from '@/core/kinds'
import { replyText, TransactionService, type IPOBid, type IPOBidRow } from '@/services'
import { AccountData } from './account-data'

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
function shownApplication(row: IPOBidRow): IPOBidRow {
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
    MaxQuantity: row.MaxQuantity ?? (quantities.length ? largest(quantities) : undefined),
  }
}

/** The client's applications for public issues. */
export const bids = new AccountData<IPOBidRow[]>({
  name: 'bids',
  subjects: ['bids'],
  async request() {
    const reply = await TransactionService.getIPOOrderBook('')
    if (reply.status !== 'Success') throw new Error(replyText(reply) || 'The applications were not returned')
    const applications = (reply.data?.data ?? []).map(shownApplication)
    // Without its issue it would show nowhere, and the client would apply a second time.
    if (applications.some(({ ipoCode }) => !ipoCode))
      throw new Error('An application does not name its issue')
    return applications
  },
  failure: 'Your IPO applications could not be loaded.',
})

export const stateOf = ({ bidStatusName }: IPOBidRow) => bidStatusName.toUpperCase()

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

const ended: string[] = [
  c.C_S_IPO_ORDERSTATUS_REJECTED,
  c.C_S_IPO_ORDERSTATUS_CANCEL,
  c.C_S_IPO_ORDERSTATUS_USERCANCELLED,
  c.C_S_IPO_ORDERSTATUS_USER_CANCELLED,
  c.C_S_IPO_ORDERSTATUS_ADMIN_CANCELLED,
  c.C_S_IPO_ORDERSTATUS_EXCHANGE_CANCELLED,
]
/** The application takes part in the allotment, as far as is known. */
export const stands = (application: IPOBidRow) => !ended.includes(stateOf(application))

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
