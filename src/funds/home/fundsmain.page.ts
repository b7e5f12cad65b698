import { getBalanceInfo, periodicityLimits, productBalances, type ProductBalance } from '@/account/balances'
import { changesOf, keepFresh } from '@/account/changes'
import { BrowserService } from '@/core/browser'
import { checkGuestMode } from '@/core/guest-gate'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { Tour } from '@/core/tour'
import { noFigure, shortAmount } from '@/market/figures/money'
import type { Numeric } from '@/market/figures/numbers'
import type { MandateMessage, MandateScreenFilter } from '@/mutualfunds/public/mandate'
import type { PeriodicityFundsRow } from '@/services'
import { failed, loading, ready, type Loaded, type MenuEntry } from '@/ui/components'
import { hasOpenOverlay } from '@/ui/overlays'
import { back, go } from '@/ui/stack'
import { transferScreen, withdrawScreen } from '../funds.routes'
import { amountOf } from '../limit-lines'
import { openAddFunds, openFundsPage } from '../public/open-add-funds'
import { todaysRequest } from '../transactions/report-filter'
import { Transactions } from '../transactions/transactions'
import { loadBuyingPower, type BuyingPowerGroup } from './buying-power'
import { summaryOf } from './summary'

const hints = [
  { id: 'btnfundChart', text: 'To view Details' },
  { id: 'btnfundMenu', text: 'To add and withdraw funds' },
]

/** Dragging the recent transactions closer to the top than this opens the report. */
const reportOpensAt = 250

/** An element is hidden only by a key that is there and says so. */
function allows(key: 'showAdd' | 'showWithdrawal' | 'showRecent') {
  const value = settings.funds?.[key]
  return value === undefined || Boolean(value)
}

interface Balances {
  /** The default product comes first. */
  products: ProductBalance[]
  periodicities: PeriodicityFundsRow[]
}

/** As they were last read, to be shown until they have been read again. */
function lastBalances(): Balances | undefined {
  const [products, periodicities] = [productBalances.loaded.data, periodicityLimits.loaded.data]
  return products && periodicities && { products, periodicities }
}

export class FundsmainPage extends Screen {
  balances: Loaded<Balances> = { state: 'loading', data: lastBalances() }
  readonly recent = new Transactions(this, todaysRequest, () => this.reload())
  readonly reload = keepFresh(this, () => ['balances'], this.load)
  readonly tour = new Tour('fundsmain', hints, {
    canStart: () => this.lifespan.phase === 'shown' && !!this.selProduct && !hasOpenOverlay(),
  })

  readonly newFundsSummary = ['TRUE', 'ON'].includes(String(settings.funds?.newsummary).toUpperCase())
  readonly showAdd = allows('showAdd')
  readonly showFundWithdraw = settings.offersWithdrawal && allows('showWithdrawal')
  readonly showProducts = allows('showAdd') || allows('showWithdrawal')
  readonly showRecent = allows('showRecent')
  readonly marginReportUrl = settings.webTradingUrl && `${settings.webTradingUrl}backoffice/reports`

  showContext = false
  showPeriodicity = false
  /** Set while the mandate component is shown. */
  mandateScreenFilter?: MandateScreenFilter
  MandateRegCompleted = false
  /** Counts the entries; each draws the recent transactions at their lowest stop again. */
  visits = 0

  private productId?: string
  private periodicityId?: Numeric
  /** The buying power, with the periodicity that it is about. */
  private groups: { of?: Numeric; loaded: Loaded<BuyingPowerGroup[]> } = { loaded: loading() }
  private changesSeen?: number
  private turns = { balances: 0, groups: 0 }
  private isOpeningReport = false

  onCreate() {
    void AnalyticsService.setVisitedScreen('FUNDS MAIN', 'FUNDS_MAIN')
  }

  onWillEnter() {
    this.visits++
    this.isOpeningReport = false
    if (g.User.isGuestUser) return
    if (this.changesSeen !== changesOf(['balances']) || this.balances.state === 'failed') {
      this.periodicityId = undefined
      return this.reload()
    }
  }

  onDidEnter() {
    if (checkGuestMode()) back()
    else this.startTour()
  }

  onWillLeave() {
    this.tour.end()
  }

  onBack() {
    if (!this.mandateScreenFilter && !this.MandateRegCompleted) return this.tour.end()
    this.receiveMessage()
    return true
  }

  // Loading

  private async load() {
    this.changesSeen = changesOf(['balances'])
    await Promise.all([this.loadBalances(), this.showRecent && this.recent.getTransactionReport()])
  }

  private async loadBalances() {
    const turn = ++this.turns.balances
    const hadFigures = !!this.balances.data
    this.balances = loading(this.balances)
    const [periodicities, products] = await getBalanceInfo()
    if (turn !== this.turns.balances) return
    if (products && periodicities) {
      this.balances = ready({ products, periodicities })
      if (!hadFigures) this.startTour()
    } else this.balances = failed('Your funds could not be loaded.', this.balances)()
    await this.loadGroups()
  }

  async loadGroups() {
    const turn = ++this.turns.groups
    if (!this.newFundsSummary) return
    const of = this.selPeriodicity?.id
    this.groups = { of, loaded: loading() }
    const loaded = this.selPeriodicity
      ? await loadBuyingPower(this.selPeriodicity.id).then(
          ready,
          failed<BuyingPowerGroup[]>('The summary could not be loaded.'),
        )
      : ready([])
    if (turn === this.turns.groups) this.groups = { of, loaded }
  }

  private startTour() {
    this.after(500, this.tour.startUserJourney)
  }

  // The selection, from which every figure is derived

  get products() {
    return this.balances.data?.products ?? []
  }

  get selProduct() {
    return this.products.find(({ sProductId }) => sProductId === this.productId) ?? this.products[0]
  }

  get arrProductPeriodicites() {
    const all = this.balances.data?.periodicities ?? []
    return (this.selProduct?.periodicities ?? []).flatMap(
      (wanted) => all.find(({ id }) => String(id) === String(wanted)) ?? [],
    )
  }

  get selPeriodicity() {
    const own = this.arrProductPeriodicites
    return own.find(({ id }) => id === this.periodicityId) ?? own[0]
  }

  get buyingPowerArray() {
    return this.groups.of === this.selPeriodicity?.id ? this.groups.loaded : loading<BuyingPowerGroup[]>()
  }

  get periodicityName() {
    const name = this.selPeriodicity?.name ?? ''
    return name.length > 25 ? `${name.slice(0, 25)}...` : name
  }

  /** Dashes for a product without limits. */
  get totals() {
    const lines = this.selPeriodicity?.data
    const total = (caption: string) => (lines ? shortAmount(amountOf(lines, caption)) : noFigure)
    return { available: total('Net Available Funds'), utilised: total('Total Utilization') }
  }

  get summary() {
    return summaryOf(this.selPeriodicity?.data ?? [])
  }

  populatePeriodicity(productId: string) {
    this.productId = productId
    return this.setPeriodicity(undefined)
  }

  setPeriodicity(id: Numeric | undefined) {
    this.periodicityId = id
    return this.loadGroups()
  }

  // Actions

  get actions(): MenuEntry[] {
    const entries: [isOffered: boolean, text: string, run: () => unknown][] = [
      [this.showAdd, 'Add Funds', this.addFunds],
      [this.showFundWithdraw, 'Withdraw Funds', this.withddrawFunds],
      [settings.offersFundTransfer && this.products.length !== 1, 'Transfer Funds', this.transferFunds],
      [this.showRecent, 'Recent Transactions', this.recentTransaction],
      [g.mfAllowed, 'Register Mandate', () => this.showMandate('RM')],
      [g.mfAllowed, 'View Mandate Report', () => this.showMandate('VR')],
    ]
    return entries
      .filter(([isOffered]) => isOffered)
      .map(([, text, run]) => ({
        text,
        run: () => {
          this.showContext = false
          run()
        },
      }))
  }

  addFunds(product = this.selProduct) {
    openAddFunds(product)
  }

  withddrawFunds(product = this.selProduct) {
    if (settings.withdrawFundsUrl) void openFundsPage(settings.withdrawFundsUrl)
    else withdrawScreen.go(product)
  }

  transferFunds() {
    transferScreen.go(this.selProduct)
  }

  recentTransaction() {
    go('fundstransaction')
  }

  dragRecent(top: number) {
    if (top >= reportOpensAt || this.isOpeningReport) return
    this.isOpeningReport = true
    this.recentTransaction()
  }

  /** `id` is a section of the detailed summary, or a buying-power group. */
  availableFunds(id: number) {
    const groups = this.buyingPowerArray.data
    if (!this.newFundsSummary) go('fundsavailable', { id, periodicity: this.selPeriodicity })
    else if (groups) go('fundsavailable', { id, groups })
  }

  downloadMarginReport() {
    return BrowserService.openBrowser('', this.marginReportUrl, 1)
  }

  showMandate(filter: MandateScreenFilter['filter']) {
    this.MandateRegCompleted = false
    this.mandateScreenFilter = { filter, page: 'FUNDMAIN' }
  }

  receiveMessage(message?: MandateMessage) {
    this.mandateScreenFilter = undefined
    this.MandateRegCompleted = message?.isMandateRegCompleted === true
  }
}
