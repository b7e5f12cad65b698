import { CommonMethods } from '@/core/common'
import { Model } from '@/core/screen'
import { CDSServicesProvider, replyText, TransactionService, type IPODetails } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import type { Issue } from '../public/issues'

const timeText = (time: string) => (!time || time === '00:00' ? '' : CommonMethods.getTime(time))

async function getIPODetails(code: string) {
  const reply = await TransactionService.getIPODetails(code)
  if (reply.status !== 'Success' || !reply.data)
    throw new Error(replyText(reply) || 'The details were not returned')
  return reply.data
}

/** What the gateway knows of an issue beyond the list: its categories, price step, registrar and documents. */
export class IssueFacts extends Model {
  details: Loaded<IPODetails>
  private registrar = ''
  private isLoading = false

  constructor(private readonly issue: Issue) {
    super()
    this.details = issue.ipoDetails ? ready(issue.ipoDetails) : loading()
  }

  async load() {
    if (!this.issue.IPOCode) return this.getIpoRegistrarData()
    // The bid form asks too, perhaps before the first answer has come.
    if (this.details.state === 'ready' || this.isLoading) return
    this.isLoading = true
    this.details = loading()
    this.details = await getIPODetails(this.issue.IPOCode).then(
      ready,
      failed<IPODetails>('The details of the issue could not be loaded.'),
    )
    this.isLoading = false
    // The host's record keeps them for the next time that it is opened.
    this.issue.ipoDetails = this.details.data
  }

  /** The corporate-data server knows no more than this. */
  private async getIpoRegistrarData() {
    if (!this.issue.CO_CODE) return
    const { ResponseObject: reply } = await CDSServicesProvider.getRegistrarIpoInfo(`/${this.issue.CO_CODE}/`)
    if (reply.type.toUpperCase() === 'SUCCESS') this.registrar = reply.resultset?.reg_name ?? ''
  }

  get registerName() {
    return this.details.data?.RegisterName || this.registrar || '-'
  }

  get exchangeListing() {
    return this.details.data?.ExchangeListing || '-'
  }

  get brokerReco() {
    const reco = this.details.data?.BrokerReco || this.issue.brokerReco
    return reco === 'Select' ? '' : reco
  }

  get ratings() {
    return this.details.data?.Ratings ?? ''
  }

  /** "10:00 AM - 05:00 PM", or "" when the gateway gives no hours. */
  get biddingHours() {
    const { DailyBiddingStartTime = '', DailyBiddingEndTime = '' } = this.details.data ?? {}
    const hours = [timeText(DailyBiddingStartTime), timeText(DailyBiddingEndTime)]
    // One time alone would read as when bidding begins.
    return hours.every(Boolean) ? hours.join(' - ') : ''
  }

  get links() {
    const { ProspectusLink, RTALink } = this.details.data ?? {}
    return [
      { text: 'Prospectus', url: ProspectusLink },
      { text: 'RTA', url: RTALink },
    ].filter((link): link is { text: string; url: string } => Boolean(link.url))
  }
}
