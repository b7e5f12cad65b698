import { readMandate } from '@/account/mandates'
import { asLongAs } from '@/core/as-long-as'
import { toastservice } from '@/core/dialogs'
import { oneAtATime } from '@/core/one-at-a-time'
import { Model } from '@/core/screen'
import { toNumber, type Numeric } from '@/market/figures/numbers'
import { schemeOrder, type FundOrderType, type SchemeOrder } from '@/mutualfunds/public/scheme-order'
import type { MandateRow } from '@/services'
import { failed, ready } from '@/ui/components'
import type { FundHolding, FundHoldings } from './fund-holdings'

/** The sheet of one fund holding, with its plan and mandate, and the way into the fund order entry. */
export class FundSheet extends Model {
  selectedPortfolio?: FundHolding
  showInstrumentDetailsPopup = false
  mandateDetails?: MandateRow
  showMandateDetailsPopup = false
  /** The scheme is being looked up for an order. */
  showLoader = false
  /** What the order entry is opened with; it shows while this is set. */
  scripdata?: SchemeOrder & Pick<FundHolding, 'transaction_mode'>
  private readonly once = oneAtATime()

  constructor(private readonly funds: FundHoldings) {
    super()
  }

  get availableLimit() {
    return toNumber(this.mandateDetails?.amount) - toNumber(this.mandateDetails?.utilized_amount)
  }

  async viewInstrumentsDetails(row: FundHolding) {
    this.selectedPortfolio = row
    this.mandateDetails = undefined
    this.showInstrumentDetailsPopup = true
    if (row.mandate_id && row.mandate_id !== '0') await this.getMFMandateDetails(row, row.mandate_id)
  }

  navigateMFOrderEntry(row: FundHolding, orderType: FundOrderType) {
    const { amc_code, scheme_type, scheme_code, option_code, transaction_mode, client_account_no } = row
    const filter = {
      amcCode: amc_code,
      schemeType: scheme_type,
      schemeCode: scheme_code,
      optCode: option_code,
    }
    return this.once(async () => {
      this.showLoader = true
      const order = await asLongAs(() => this.shows(row), schemeOrder(filter, orderType))
      this.showLoader = false
      if (!order) return
      if (typeof order === 'string') return order
      this.showInstrumentDetailsPopup = false
      this.scripdata = { ...order, transaction_mode, client_account_no }
      return undefined
    })
  }

  /** Returns true if the order entry was open. */
  closeNavigateMFOrderEntry() {
    const wasOpen = this.scripdata !== undefined
    this.scripdata = undefined
    return wasOpen
  }

  private async getMFMandateDetails(row: FundHolding, mandateId: Numeric) {
    const reading = readMandate(mandateId).then(ready, failed<MandateRow | undefined>(''))
    const found = await asLongAs(() => this.shows(row), reading)
    if (!found) return
    this.mandateDetails = found.data
    if (found.state === 'failed')
      toastservice.showWithButton('Unable fetch mandate details. Kindly contact system admin')
  }

  private shows({ key }: FundHolding) {
    return this.showInstrumentDetailsPopup && this.selectedPortfolio?.key === key
  }
}
