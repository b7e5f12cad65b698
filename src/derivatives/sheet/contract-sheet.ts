import { CommonMethods } from '@/core/common'
import type { clsScripDetail } from '@/core/records'
import { Widget } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf, type clsBestFiveResponse } from '@/feed'
import type { Side } from '@/orderentry/public/open-order'
import { depthOfTouchline } from '@/scrips/public/depth-levels'
import type { ChainContract, StrikeRow } from '../public/chain-contract'

/** A contract of a chain with its strike, whose other side is needed for the put-call ratio. */
export interface OpenedContract {
  contract: ChainContract
  row: StrikeRow
}

export interface ContractSheetProps {
  /** The contract on show; undefined closes the sheet. */
  opened?: OpenedContract
}

export interface ContractSheetEvents {
  close: []
  /** Buy, sell, or a tapped price of the market depth: a bid sells, an ask buys. */
  order: [side: Side, scrip: clsScripDetail, price?: number]
  chart: [scrip: clsScripDetail]
}

export const sheetTabs = [
  { value: 'tabMarketDepth', text: 'Market Depth' },
  { value: 'tabGreeks', text: 'Greeks' },
  { value: 'tabDay', text: 'Day' },
] as const

/** The open interest of the puts of a strike for each of its calls; "-" unless both have one. */
export function putCallRatio({ CE, PE }: StrikeRow) {
  const [calls, puts] = [CE, PE].map((side) => side?.activity?.openInterest)
  return calls && puts ? (puts / calls).toFixed(1) : '-'
}

/** One contract of a chain: its market depth, greeks and day. It takes the depth only while it is open. */
export class ContractSheet extends Widget<ContractSheetProps, ContractSheetEvents> {
  readonly quotes = quotesOf(this, { fullLtp: true })
  optionChainTab: (typeof sheetTabs)[number]['value'] = 'tabMarketDepth'
  /** Kept after the sheet has been closed, so that it isn't empty while it slides out. */
  shown?: OpenedContract & { scrip: clsScripDetail }
  depth?: clsBestFiveResponse

  onCreate() {
    this.observe(() => this.props.opened?.contract, this.showBestFive)
  }

  private showBestFive(contract?: ChainContract) {
    if (contract) {
      this.shown = { ...this.props.opened!, scrip: CommonMethods.getScripObject(contract.row).scripDetail }
      this.optionChainTab = 'tabMarketDepth'
      // The screen below may show the same contract.
      this.depth = this.quotes.lastDepth(contract.key)
    }
    const [keys, none] = [contract ? [contract.key] : [], []]
    const { isGuestUser } = g.User
    this.quotes.want('depth', isGuestUser ? none : keys, (depth) => (this.depth = depth))
    this.quotes.want(
      'touchline',
      isGuestUser ? keys : none,
      (quote) => (this.depth = depthOfTouchline(quote)),
    )
  }

  order(side: Side) {
    this.emit('order', side, this.shown!.scrip)
  }

  /** `text` is the price as it is shown. An empty level has none. */
  priceSelected(text: string, level: 'buy' | 'sell') {
    const price = Number(text.replaceAll(',', ''))
    if (price > 0) this.emit('order', level === 'buy' ? 'S' : 'B', this.shown!.scrip, price)
  }
}
