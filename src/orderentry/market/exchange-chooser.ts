import { toastservice } from '@/core/dialogs'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { writePreferredExchange } from '../public/preferred-exchange'
import type { PopupOrderEntry } from '../ticket/ticket.page'

/** The sheet that asks for the exchange of this order, and that sets or resets the preferred exchange. */
export class ExchangeChooser extends Model {
  purpose: 'order' | 'preference' = 'order'
  /** The listing picked last, by its radio button or by its heart. */
  defaultScripExch: clsScripDetail | undefined
  /** The listing whose heart is on. */
  marked: clsScripDetail | undefined
  continueToConfirmpopup = false
  private isSaving = false

  constructor(private readonly page: PopupOrderEntry) {
    super()
  }

  get showDefaultExchange() {
    return settings.offersPreferredExchange && this.page.market.asksForExchange
  }

  /** The name of the preferred exchange; "" when there is none. */
  get preferredName() {
    const mapped = Number(g.User.defaultExchange)
    return mapped ? clsTradingMethod.getExchangeName(clsTradingMethod.GetMarketSegmentID(mapped)) : ''
  }

  open(purpose: ExchangeChooser['purpose']) {
    this.purpose = purpose
    this.defaultScripExch = this.marked = undefined
    this.continueToConfirmpopup = false
    this.page.setSheet('exchange', true)
  }

  pick(listing: clsScripDetail) {
    this.defaultScripExch = listing
  }

  toggleHeart(listing: clsScripDetail) {
    this.marked = this.marked === listing ? undefined : listing
    this.pick(listing)
  }

  /** Moves the order to a listing and closes the sheet. */
  settle(listing: clsScripDetail | undefined) {
    const { page } = this
    this.continueToConfirmpopup = false
    page.setSheet('exchange', false)
    if (listing) page.market.toggleHoldingExchange(listing)
    if (this.preferredName) page.size.focus()
  }

  /** "Continue" and "Confirm". Only a confirmed choice without a heart resets; a failed write changes nothing. */
  async saveDefaultExchange() {
    const { marked, page } = this
    if (this.isSaving || page.sheet !== 'exchange') return
    const mapped = String(marked?.scripDet.MapMktSegId ?? '')
    if (marked || this.continueToConfirmpopup) {
      this.isSaving = true
      await writePreferredExchange(mapped).finally(() => (this.isSaving = false))
      page.market.putFirst(mapped)
      toastservice.showAtBottom(
        marked
          ? `${marked.displayExchange} marked as preferred exchange.`
          : 'Preferred exchange setting reset successfully',
      )
    }
    this.settle(this.defaultScripExch)
  }
}
