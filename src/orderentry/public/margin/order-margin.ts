import { keepFresh } from '@/account/changes'
import { toastservice } from '@/core/dialogs'
import type { clsScripDetail } from '@/core/records'
import { Model, type Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { isPricedInRupees, type BrokerageLeg } from '@/exchange/orders/value'
import { openAddFunds } from '@/funds/public/open-add-funds'
import { amountText } from '@/market/figures/figure-texts'
import { TransactionService, type BrokerageAndCharges, type OrderMarginRequest } from '@/services'
import { whileInFront } from '@/ui/stack'

/** In rupees. What the gateway has left out is undefined. */
export interface MarginFigures {
  required: number
  available?: number
  shortfall?: number
  brokerage?: number
}

/** Returns undefined when the gateway has no figures. Never rejects. */
export async function fetchMargin(request: OrderMarginRequest): Promise<MarginFigures | undefined> {
  const reply = await TransactionService.getOrderMarginInfo(request).catch(() => undefined)
  const { ApproxMargin, AvailableMargin, ShortFall, Brokerage } = reply?.data?.result ?? {}
  if (reply?.data?.status !== '200' || ApproxMargin === undefined) return undefined
  return { required: ApproxMargin, available: AvailableMargin, shortfall: ShortFall, brokerage: Brokerage }
}

/** The order whose margin is shown. */
export interface MarginSource {
  scrip(): clsScripDetail
  /** Changes with every edit that changes the margin, but not with the market. "" while the order is incomplete. */
  basis(): string
  request(): OrderMarginRequest
  brokerageLegs(): BrokerageLeg[]
}

const shown = (amount?: number) => (amount === undefined ? '' : amountText(amount))

/** The margin and the charges of an order that is being filled in. An edit leaves the figures on show as stale. */
export class OrderMargin extends Model {
  state: 'none' | 'loading' | 'ready' | 'failed' = 'none'
  figures: MarginFigures | undefined
  displayBrokerageData: Partial<BrokerageAndCharges> = {}
  showBrokerageAndChargesDetails = false
  isFetchingCharges = false
  private fetchedFor = ''
  private requests = 0

  constructor(private readonly source: MarginSource) {
    super()
  }

  /** Whether the broker shows margins on its order forms. */
  get isShown() {
    return (Number(settings.display?.showmargin) & 1) === 1
  }

  get canFetch() {
    return this.source.basis() !== ''
  }

  /** The figures belong to an earlier state of the order. */
  get isStale() {
    return this.state !== 'none' && this.fetchedFor !== this.source.basis()
  }

  /** The order as it stands needs more than is available. */
  get fundFlag() {
    return !this.isStale && (this.figures?.shortfall ?? 0) > 0
  }

  get approximateMargin() {
    return shown(this.figures?.required)
  }

  get availableMargin() {
    return shown(this.figures?.available)
  }

  get shortFall() {
    return shown(this.figures?.shortfall)
  }

  /** The caption of the link to the charges; "" when the broker shows none, or cannot work them out from the price. */
  get brokerageText() {
    const { url, brokeragelinktext } = settings.brokerage ?? {}
    return url && isPricedInRupees(this.source.scrip()) ? brokeragelinktext || 'Brokerage and charges' : ''
  }

  /** Fetches the figures. Of several requests under way only the latest counts. */
  async refreshMargin() {
    if (!this.canFetch) return
    const request = this.source.request()
    const turn = ++this.requests
    this.fetchedFor = this.source.basis()
    this.state = 'loading'
    this.figures = undefined
    const figures = await fetchMargin(request)
    if (turn !== this.requests) return
    this.figures = figures
    this.state = figures ? 'ready' : 'failed'
  }

  /**
   * Returns the function that brings the figures up to date. Call it when the screen is entered; while that is shown,
   * it also runs by itself, because trades and payments change what is available, on other devices too.
   */
  followFunds(screen: Pick<Screen, 'lifespan'>) {
    return keepFresh(
      screen,
      () => ['balances'],
      async () => {
        if (this.state === 'ready') await this.refreshMargin()
      },
    )
  }

  addFunds() {
    openAddFunds(this.shortFall)
  }

  async showBrokerage() {
    if (this.isFetchingCharges || !this.canFetch) return
    this.isFetchingCharges = true
    try {
      await this.fetchCharges()
    } finally {
      this.isFetchingCharges = false
    }
  }

  /** The request carries the brokerage of the margin reply, which must therefore be current. */
  private async fetchCharges() {
    const basis = this.source.basis()
    const isInFront = whileInFront()
    if (this.isStale || this.state !== 'ready') await this.refreshMargin()
    const { brokerage } = this.figures ?? {}
    const request = brokerage !== undefined && { brokerage, legDetails: this.source.brokerageLegs() }
    const reply =
      request && (await TransactionService.getBrokerageAndChargesDetails(request).catch(() => undefined))
    if (basis !== this.source.basis() || !isInFront()) return
    if (!reply) return toastservice.showAtBottom('Something went wrong, please try again later')
    if (reply.status !== 'success' || !reply.data)
      return toastservice.showAtBottom('Unable to fetch brokerage and charges, please try again later')
    this.displayBrokerageData = reply.data
    this.showBrokerageAndChargesDetails = true
  }

  closeBrokerageDetails() {
    this.showBrokerageAndChargesDetails = false
  }
}
