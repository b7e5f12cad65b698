import { clsConstants as c } from '@/core/constants'
import { checkGuestMode } from '@/core/guest-gate'
import type { clsScripDetail } from '@/core/records'
import { Widget } from '@/core/screen'
import { clsTradingMethod } from '@/market'
import { openOrder } from '@/orderentry/public/open-order'
import { withScrip } from '@/scrips/public/with-scrip'
import { nonTransactionService, type PulseContract } from '@/services'

/** Contracts on the scrip's symbol that the server points out. Each is an invitation to buy. */
export class PulseCards extends Widget<{ scrip: clsScripDetail }> {
  marketPulsData: readonly PulseContract[] = []
  private isOpening = false

  /** After the price and the market depth, which stand above the cards. */
  onDidEnter() {
    return this.getFNOPulseData()
  }

  private async getFNOPulseData() {
    // The cards are an extra: after a failure there are none. The client has logged it.
    const reply = await nonTransactionService.FNOPulseData(this.props.scrip.symbol).catch(() => undefined)
    this.marketPulsData = (reply?.status === 1 && reply.result) || []
  }

  /** "27JUN2024" */
  getExpiryDateForFNOPulse({ nExpiryDate }: PulseContract) {
    return Number(nExpiryDate) ? clsTradingMethod.convertToDate(Number(nExpiryDate)) : ''
  }

  async orderEntryPush(card: PulseContract) {
    if (this.isOpening || checkGuestMode()) return
    this.isOpening = true
    try {
      await withScrip(this, card, (scrip) => openOrder('B', scrip, { pageSource: c.C_V_BESTFIVE_PAGENO }))
    } finally {
      this.isOpening = false
    }
  }
}
