import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { formatPrice, precisionOf } from '@/exchange/orders/prices'
import { pivotsOf, type PreviousDay } from '@/market/pivot-point'
import { keyStatisticsOf, marketCapOf } from '@/scrips/public/key-statistics'
import { keyOfScrip } from '@/services/scrips'
import { fetchScripInformation } from '@/services/scrips/information'
import { failed, loading, priceText, ready, type Fact, type Loaded } from '@/ui/components'
import type { PopupOrderEntry } from '../ticket/ticket.page'

type Information = PreviousDay & { IssuedCapital?: string }

const withMarketCap: number[] = [c.C_V_NSE_CASH, c.C_V_BSE_CASH]
/** The segments whose exchange protects limit prices by a range of its own. */
const withLPPR: number[] = [c.C_V_NSE_DERIVATIVES, c.C_V_NSX_DERIVATIVES, c.C_V_NSECOMM_DERIVATIVES]

/** The key statistics and the pivot points of the ticket's listing. */
export class ScripStatistics extends Model {
  private readonly securityContractDetails = new Map<string, Loaded<Information>>()

  constructor(private readonly page: PopupOrderEntry) {
    super()
  }

  get information(): Loaded<Information> {
    return this.securityContractDetails.get(keyOfScrip(this.page.draft.scrip)) ?? loading()
  }

  /** Requests each listing's details once, and again after a failure. */
  async getSecurityContractInfo() {
    const { scrip } = this.page.draft
    const [key, details] = [keyOfScrip(scrip), this.securityContractDetails]
    if (details.has(key) && details.get(key)!.state !== 'failed') return
    details.set(key, loading())
    const holder = await fetchScripInformation(scrip).catch(() => undefined)
    details.set(key, holder ? ready(holder) : failed<Information>('Pivot points could not be loaded.')())
  }

  get PPPoint() {
    const { data } = this.information
    return data && pivotsOf(data, precisionOf(this.page.draft.scrip))
  }

  get figures() {
    return keyStatisticsOf(this.page.draft.scrip, this.page.depthOf())
  }

  /** The figures that only some segments have. */
  get segmentFacts(): Fact[] {
    const { scrip } = this.page.draft
    const [segment, depth] = [scrip.scripDet.MktSegId, this.page.depthOf()]
    const size = withMarketCap.includes(segment)
      ? { text: 'Market Cap', value: marketCapOf(this.information.data?.IssuedCapital, depth?.ClosePrc) }
      : { text: 'OI', value: this.figures.OI }
    if (!withLPPR.includes(segment) || g.User.isGuestUser) return [size]
    const zero = formatPrice(scrip, 0)
    return [size, { text: 'LPPR', value: priceText(depth?.TER || `${zero}-${zero}`) }]
  }
}
