import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { mfScripInfo } from '@/mutualfunds/public/open-scheme'
import type { PeriodTab } from '@/mutualfunds/public/return-periods'
import { schemeOrder, type FundOrderType, type SchemeOrder } from '@/mutualfunds/public/scheme-order'
import type { FundRow } from './fund-rows'
import type { WatchlistFunds } from './funds'

/** The overlays of a fund list: the scheme cards and the order entry. */
export class FundOverlay extends Model {
  showOverlay = false
  /** The index of the card in view. */
  active_index = 0
  comparisontab: PeriodTab = '1m'
  /** What the order entry is opened with. */
  scripdata?: SchemeOrder

  constructor(private readonly funds: WatchlistFunds) {
    super()
  }

  get selectedMFScrip(): FundRow | undefined {
    return this.showOverlay ? this.funds.mfTemporaryArrayData[this.active_index] : undefined
  }

  /** A tap on a scheme: its card, or the scheme's own screen where the broker has no cards. */
  showMFOverlayCarasoul(row: FundRow, index: number) {
    if (settings.quoteOverlay !== 'always') return this.mfScripInfo(row)
    this.showOverlay = true
    this.onNextMFSlideStart(index)
  }

  /** Each card begins with the last month. */
  onNextMFSlideStart(index: number) {
    this.active_index = index
    this.comparisontab = '1m'
    if (this.selectedMFScrip) void this.funds.returns.load([this.selectedMFScrip.text_scheme_code])
  }

  mfScripInfo(row: FundRow) {
    const { returns } = this.funds
    const code = row.text_scheme_code
    mfScripInfo({ ...row, ...returns.headline(code) }, returns.mfPerformanceData.get(code))
  }

  async viewMFOrderEntry({ scheme_code }: FundRow, orderType: FundOrderType = 'lumpsum') {
    const order = await schemeOrder({ schemeCode: scheme_code }, orderType)
    if (!this.funds.isInView) return
    if (typeof order === 'string') return toastservice.showAtBottom(order)
    this.showOverlay = false
    this.scripdata = { ...order, client_account_no: order.portfolio?.[0]?.client_account_no }
  }

  /** True when something was open. */
  close() {
    const wasOpen = this.showOverlay || this.scripdata !== undefined
    this.showOverlay = false
    this.scripdata = undefined
    return wasOpen
  }
}
