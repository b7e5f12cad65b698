import { keepFresh } from '@/account/changes'
import { checkGuestMode } from '@/core/guest-gate'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { TransactionService, type MFPortfolioSummary } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { back, go, root } from '@/ui/stack'

/** Leads to everything that a client does with mutual funds. */
export class MutualfundPage extends Screen {
  portfolioSummaryData: Loaded<MFPortfolioSummary['OverallSummary'] | undefined> = loading()

  private readonly refresh = keepFresh(
    this,
    () => (g.User.isGuestUser ? [] : ['funds']),
    () => this.getPortfolioSummary(),
  )

  /** The gateway would end a guest's session over this request. */
  onWillEnter() {
    if (!g.User.isGuestUser) return this.refresh()
  }

  onDidEnter() {
    if (checkGuestMode()) back()
  }

  async getPortfolioSummary() {
    this.portfolioSummaryData = loading(this.portfolioSummaryData)
    const reply = await TransactionService.getPortfolioSummary().catch(() => undefined)
    this.portfolioSummaryData =
      reply?.status === 'success'
        ? ready(reply.data?.OverallSummary)
        : failed('Your portfolio could not be loaded.', this.portfolioSummaryData)()
  }

  openMFWatchlist() {
    root('watchlist', { mfSegmentSelected: true })
  }

  openPortfolio() {
    root('portfolio', { instrument: 'MF' })
  }

  openMFOrderBook() {
    ordersScreen.root({ type: 'mutualfund', reqBody: {}, mode: 'all', scrip: 'orders' })
  }

  openNFOList() {
    go('nfo-main')
  }

  openMandate() {
    go('mf-mandate')
  }
}
