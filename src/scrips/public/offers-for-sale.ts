import { CommonMethods } from '@/core/common'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { nonTransactionService, replyText, type OFSScrip } from '@/services'

/** An offer for sale with its display fields. `faceValue` and `floorPrice` are in rupees here. */
export type Offer = ReturnType<typeof offerOf>

const rupees = (paise: number) => (paise ? (paise / 100).toFixed(2) : paise)

function offerOf(row: OFSScrip) {
  const [day, month, year = ''] = row.issueStartDate.split('/')
  return {
    ...row,
    faceValue: rupees(row.faceValue),
    floorPrice: rupees(row.floorPrice),
    priceTickInRs: rupees(row.priceTick),
    exchangeName: clsTradingMethod.getExchangeName(row.marketSegmentId),
    biddingDate: `${day} ${CommonMethods.getAlphaMonth(Number(month) - 1)}'${year.slice(-2)}`,
    biddingTime: row.issueStartTime ? CommonMethods.getOFSTimeFormat(row.issueStartTime) : '-',
    // The cache outlives the day, so the status is worked out whenever it is read.
    get bidStatus() {
      return CommonMethods.dateCompare(row.issueStartDate)
    },
    get statusclr(): string {
      return clsTradingMethod.getIpoStatusCSS(this.bidStatus)[0]
    },
    get label(): string {
      return clsTradingMethod.getIpoStatusCSS(this.bidStatus)[1]
    },
  }
}

/** Returns all offers for sale, from `g.ofsData` once that is filled. Rejects when they cannot be loaded. */
export async function fetchOFSData(): Promise<Offer[]> {
  if (g.ofsData.length) return g.ofsData
  const reply = await nonTransactionService.getOFSScrips()
  if (String(reply.status).toUpperCase() !== 'SUCCESS')
    throw new Error(replyText(reply) || 'The offers for sale were not returned')
  return (g.ofsData = (reply.data ?? []).map(offerOf))
}
