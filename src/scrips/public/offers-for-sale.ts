import { AccountData } from '@/account/account-data'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { clsTradingMethod } from '@/market'
import { indianToday } from '@/platform/indian-time'
import { nonTransactionService, replyText, type OFSScrip } from '@/services'

/** An offer for sale with its display fields. `faceValue` and `floorPrice` are in rupees here. */
export type Offer = ReturnType<typeof offerOf>

const rupees = (paise: number | undefined) => (paise === undefined ? '–' : paise && (paise / 100).toFixed(2))

/** Where the offer stands on the exchange's calendar; "" without a date. */
function statusOf(start: Date) {
  const ahead = start.getTime() - indianToday().getTime()
  if (Number.isNaN(ahead)) return ''
  if (ahead > 0) return c.C_S_IPO_ORDERSTATUS_UPCOMMING
  return ahead < 0 ? c.C_S_IPO_ORDERSTATUS_CLOSED : c.C_S_IPO_ORDERSTATUS_ONGOING
}

function offerOf(row: OFSScrip) {
  const [day, month, year] = row.issueStartDate.split('/')
  const start = new Date(Number(year), Number(month) - 1, Number(day))
  return {
    ...row,
    faceValue: rupees(row.faceValue),
    floorPrice: rupees(row.floorPrice),
    priceTickInRs: rupees(row.priceTick),
    exchangeName: clsTradingMethod.getExchangeName(row.marketSegmentId),
    biddingDate: year ? `${day!} ${CommonMethods.getAlphaMonth(start.getMonth())}'${year.slice(-2)}` : '-',
    biddingTime: row.issueStartTime ? CommonMethods.getOFSTimeFormat(row.issueStartTime) : '-',
    // Without a connection the list outlives its day, so the status is worked out whenever it is drawn.
    get bidStatus() {
      return statusOf(start)
    },
    get statusclr(): string {
      return clsTradingMethod.getIpoStatusCSS(this.bidStatus)[0]
    },
    get label(): string {
      return clsTradingMethod.getIpoStatusCSS(this.bidStatus)[1]
    },
  }
}

const offers = new AccountData<Offer[]>({
  name: 'offersForSale',
  subjects: ['day'],
  async request() {
    const reply = await nonTransactionService.getOFSScrips()
    if (String(reply.status).toUpperCase() !== 'SUCCESS')
      throw new Error(replyText(reply) || 'The offers for sale were not returned')
    return (reply.data ?? []).map(offerOf)
  },
  failure: 'The offers for sale could not be loaded.',
})

/**
 * Returns all offers for sale, which are asked for once a day. When there were none, whoever has no list on show yet asks
 * again. Rejects when they cannot be loaded.
 */
export async function fetchOFSData(shown?: Offer[]): Promise<Offer[]> {
  const hadNone = offers.loaded.data?.length === 0
  const all = await (hadNone && !shown ? offers.read() : offers.current())
  if (!all) throw new Error('The offers for sale could not be read')
  return all
}
