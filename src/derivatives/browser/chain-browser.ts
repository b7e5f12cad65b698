import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import type { GuestPrompt } from '@/core/guest-gate'
import { AnalyticsService } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { clsTradingMethod } from '@/market'
import { refusalOfSegment } from '@/ordercart/public/default-order'
import { openOrder, type Side } from '@/orderentry/public/open-order'
import { go } from '@/ui/stack'
import type { ChainContract, StrikeRow } from '../public/chain-contract'
import type { ChainProps, ChainSource } from '../public/chain-input'
import { openChart } from '../public/open-chart'
import type { OpenedContract } from '../sheet/contract-sheet'

export interface ChainBrowserProps extends Omit<ChainProps, 'picked' | 'locked'> {
  /** What a guest is told who wants to trade a contract. */
  guestPrompt?: GuestPrompt
}

export interface ChainBrowserEvents {
  /** Somebody wants to trade a contract; for the host's statistics. */
  trade: [side: Side, symbol: string]
}

/** A chain to look at: each contract opens in a sheet, and can be traded and charted from there. */
export class ChainBrowser extends Widget<ChainBrowserProps, ChainBrowserEvents> {
  opened?: OpenedContract

  onWillLeave() {
    this.close()
  }

  showpopupD(contract: ChainContract, row: StrikeRow) {
    this.opened = { contract, row }
  }

  close() {
    this.opened = undefined
  }

  showPopUpOrderEntry(side: Side, scrip: clsScripDetail, price?: number) {
    this.emit('trade', side, scrip.symbol)
    const atPrice = price && { pageSource: c.C_V_BESTFIVE_PAGENO, fields: { orderPrice: price } }
    openOrder(side, scrip, { guestPrompt: this.props.guestPrompt, ...atPrice })
  }

  /** Guests may see charts too. */
  showAdvanceChart(scrip: clsScripDetail) {
    AnalyticsService.logActivities('CHART_OPTIONCHAIN', { symbol: scrip.symbol })
    openChart(scrip, { allowGuests: true })
  }

  /** Options that no cart takes are refused before any are picked. */
  createMultileg(source: ChainSource) {
    const refusal =
      settings.cartFromOptionChain && refusalOfSegment(clsTradingMethod.GetMarketSegmentID(source.segment))
    if (refusal) return toastservice.showAtBottom(refusal)
    go('create-multileg', { source })
  }
}
