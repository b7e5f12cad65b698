import { getBalanceInfo } from '@/account/balances'
import { keepFresh } from '@/account/changes'
import { BrowserService, SdkCommunicationService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { Tour } from '@/core/tour'
import { openPushed } from '@/orderentry/public/open-recommended-order'
import { NetPositions } from '@/positions/public/net-positions'
import { showInfoPopover } from '@/settings/public/info-popover'
import { hasOpenOverlay } from '@/ui/overlays'
import { loadEvents } from '@/watchlist/public/scrip-events'
import { FundHoldings } from './funds/fund-holdings'
import { FundSheet } from './funds/fund-sheet'
import { HoldingSheet } from './holdings/holding-sheet'
import { Holdings } from './holdings/holdings'
import { KebabMenu } from './kebab-menu'
import type { PortfolioParams } from './portfolio.routes'
import { readStoredTab, storeTab } from './stored-tab'

export type PortfolioTab = 'Holdings' | 'Positions'
export type Instrument = 'EQ' | 'MF'

const counted = (count: number, noun: string) => `${count} ${noun}${count === 1 ? '' : 's'}`

/** What the user holds: shares and mutual funds on one tab, the net positions on the other. */
export class PortfolioPage extends Screen<PortfolioParams> {
  selectedInstrumentTypeName: Instrument = (g.mfAllowed && this.params.instrument) || 'EQ'
  /** Undefined until the stored choice has been read. */
  portfolio?: PortfolioTab = this.isEquity ? undefined : 'Holdings'
  mfAllowed = g.mfAllowed
  hideHoldingsSummaryDetails = false
  showSearchHolding = false
  showMFSearch = false
  /** The broker's banners or the offer of biometric login are open. */
  isLoginPromptOpen = false

  readonly isSdkMode = g.isSdkMode
  readonly holdingDisclaimerText = settings.averagePriceDisclaimer

  readonly holdings = new Holdings(this)
  readonly sheet = new HoldingSheet(this.holdings)
  readonly funds = new FundHoldings(this)
  readonly fundSheet = new FundSheet(this.funds)
  readonly menu = new KebabMenu()
  readonly positions: NetPositions = new NetPositions(this, {
    host: 'portfolio',
    onModeChange: () => this.saveDefaultTabSelected(),
    onConverted: () => this.holdings.getHoldingsData(),
  })
  /** The card alone needs only the totals, for which no list waits. It also runs by itself when funds have changed. */
  private readonly refreshFunds = keepFresh(
    this,
    () => (this.mfAllowed && !g.User.isGuestUser ? ['funds'] : []),
    async () => {
      if (this.isEquity) void this.funds.getPortfolioSummary()
      else await this.funds.getMFSchemeWiseHolding()
    },
  )
  readonly tour: Tour = new Tour(
    'netposition',
    [{ id: 'btnPosition', text: 'To Square off or Convert position' }],
    {
      canStart: () => this.lifespan.phase === 'shown' && this.isTourDue && !hasOpenOverlay(),
    },
  )

  get isEquity() {
    return this.selectedInstrumentTypeName === 'EQ'
  }
  get totals() {
    return (this.isEquity ? this.holdings : this.funds).totals
  }
  get holdingsCount() {
    const { loaded, unpriced } = this.holdings
    if (!loaded.data) return ''
    return counted(loaded.data.length, 'holding') + (unpriced ? `, ${unpriced} without a price` : '')
  }
  get fundsCount() {
    const { loaded, isPortfolioFilterApply, filterMFPortfolioData } = this.funds
    if (!loaded.data) return ''
    const all = counted(loaded.data.length, 'holding')
    return isPortfolioFilterApply ? `${filterMFPortfolioData.length} of ${all}` : all
  }
  /** Empty unless the broker has an analyzer. */
  get portfolioAnalyzerTitle() {
    const { url, title } = settings.portfolioAnalyzer ?? {}
    return url ? title || 'Portfolio Analyzer' : ''
  }
  /** The banners wait until the first tab has something behind them. */
  get isReadyForPrompts() {
    return this.portfolio === 'Holdings' || (this.portfolio === 'Positions' && this.positions.isLoaded)
  }

  /** The hint points at the first row of the Overall list. */
  private get isTourDue() {
    const { netpositionSelection, ConstNetPosition } = this.positions
    return (
      this.portfolio === 'Positions' &&
      netpositionSelection === 'expiry' &&
      ConstNetPosition.length > 0 &&
      !this.isLoginPromptOpen
    )
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('PORTFOLIO', 'PORTFOLIO')
    this.listen('MF_ALLOWED', () => (this.mfAllowed = g.mfAllowed))
    this.observe(() => this.holdings.loaded.data, this.sheet.followReload)
    this.observe(
      () => this.isTourDue,
      (isDue) => isDue && this.after(500, this.tour.startUserJourney),
    )
    return Promise.allSettled([
      this.applyDefaultSelectedTab(),
      this.holdings.filter.applySavedHoldingstoFilter(),
      // The watchlist loads them, but this screen can be the first after the login.
      loadEvents(),
    ])
  }

  onWillEnter() {
    this.every(1000, this.holdings.updateSummary)
    const loads = [
      this.holdings.getHoldingsData(),
      this.positions.getNetPositionData(),
      this.menu.kebabMenuUpdate(),
    ]
    if (!g.User.isGuestUser) {
      void getBalanceInfo()
      if (this.mfAllowed) loads.push(this.refreshFunds())
    }
    return Promise.allSettled(loads)
  }

  onDidEnter() {
    return openPushed()
  }

  onWillLeave() {
    this.tour.end()
    this.closeAllPopup()
    this.positions.closeSheets()
  }

  /** An open sheet handles the back key itself. The key gets here while one is still opening, and must not exit the app. */
  onBack() {
    return this.tour.end() || this.closeAllPopup() || this.fundSheet.closeNavigateMFOrderEntry()
  }

  segmentChanged(tab: PortfolioTab) {
    if (tab === this.portfolio) return
    this.portfolio = tab
    this.report('PORTFOLIO')
    if (tab === 'Positions') {
      this.selectedInstrumentTypeName = 'EQ'
      this.funds.clearPortfolioFilter()
    }
    return this.saveDefaultTabSelected()
  }

  saveDefaultTabSelected() {
    const list = this.positions.netpositionSelection
    this.report(list.toUpperCase())
    return storeTab(this.portfolio === 'Positions' ? list : undefined)
  }

  holdingSegmentChanged(name: Instrument) {
    if (name === this.selectedInstrumentTypeName) return
    this.selectedInstrumentTypeName = name
    this.report(name)
    return this.refresh()
  }

  /** Loads the holdings of the kind on show. */
  refresh() {
    return this.isEquity ? this.holdings.getHoldingsData() : this.refreshFunds()
  }

  showSearch() {
    this.report('SEARCH_PORTFOLIO')
    if (this.isEquity) this.showSearchHolding = true
    else this.showMFSearch = true
  }

  showFilter() {
    this.report('FILTER_PORTFOLIO')
    if (this.isEquity) this.holdings.filter.showFilterForHolding()
    else this.funds.showMFFilterForHolding()
  }

  showKebabMenu() {
    this.report('KEBAB_PORTFOLIO')
    this.menu.showKebabPopup = true
  }

  toggleHoldingsSummary() {
    this.hideHoldingsSummaryDetails = !this.hideHoldingsSummaryDetails
  }

  clickPopover(tap: Event) {
    return showInfoPopover(tap, 11, this.holdingDisclaimerText)
  }

  openPortfolioAnalyzer() {
    const link = settings.portfolioAnalyzer
    if (link?.url)
      BrowserService.openLink(this.portfolioAnalyzerTitle, CommonMethods.createDynamicUrl(link.url), link)
  }

  goBacktoSDK() {
    void SdkCommunicationService.exitZolt('back', true)
  }

  private async applyDefaultSelectedTab() {
    const list = await readStoredTab()
    // The user may have been quicker.
    if (this.portfolio) return
    if (list) this.positions.netpositionSelection = list
    this.portfolio = list ? 'Positions' : 'Holdings'
  }

  /** Closes the sheets of the Holdings tab, and returns true if one was open. */
  private closeAllPopup() {
    const { holdings, sheet, funds, fundSheet, menu } = this
    return [
      close(this, 'showSearchHolding'),
      close(this, 'showMFSearch'),
      close(holdings.filter, 'sortFilterPopupHolding'),
      close(sheet, 'showHoldingDetails'),
      close(menu, 'showKebabPopup'),
      close(funds, 'sortFilterPopupPortfolio'),
      close(fundSheet, 'showInstrumentDetailsPopup'),
      close(fundSheet, 'showMandateDetailsPopup'),
    ].includes(true)
  }

  /** Logs an analytics event, whose name begins with the tab's. */
  private report(what: string) {
    const tab = this.portfolio ?? 'Holdings'
    const type = tab === 'Holdings' ? this.selectedInstrumentTypeName : this.positions.netpositionSelection
    AnalyticsService.logActivities(`${tab.toUpperCase()}_${what}`, { type, userID: g.User.userId, tab })
  }
}

function close<Flag extends string>(owner: Record<NoInfer<Flag>, boolean>, flag: Flag) {
  const wasOpen = owner[flag]
  owner[flag] = false
  return wasOpen
}
