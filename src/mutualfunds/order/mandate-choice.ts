import { knows } from '@/core/kinds'
import { Model } from '@/core/screen'
import { TransactionService, type MandateRow } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { modal } from '@/ui/overlays'
import MandateRegistration from './mandate-registration.vue'

/** Undefined when they could not be loaded. */
async function activeMandates() {
  const filter = { mandateStatus: 1, mandateType: 0, mandateId: '' }
  const reply = await TransactionService.getMFMandateReport(filter).catch(() => undefined)
  // A plan names its mandate by number and type.
  const mandates = (reply?.data ?? []).filter((one) => knows(one, 'mandate_id', 'mandate_type'))
  return reply?.status ? mandates : undefined
}

/** The mandate that pays a SIP. A SIP may go without one. */
export class MandateChoice extends Model {
  /** The client's active mandates. */
  mandateReportArray: Loaded<MandateRow[]> = loading()
  private picked = ''
  private isNewAwaited = false

  get selectedMandate(): MandateRow | undefined {
    const mandates = this.mandateReportArray.data ?? []
    return mandates.find(({ mandate_id }) => String(mandate_id) === this.picked) ?? mandates[0]
  }

  onMandateChange(mandateId: string) {
    this.picked = mandateId
  }

  async fetchMandateReport() {
    this.mandateReportArray = loading(this.mandateReportArray)
    const mandates = await activeMandates()
    if (mandates) this.take(mandates)
    else this.mandateReportArray = failed('Your mandates could not be loaded.', this.mandateReportArray)()
  }

  /** The newest mandate comes first, and must not take the place of the one on show. */
  private take(mandates: MandateRow[]) {
    this.picked = String(this.selectedMandate?.mandate_id ?? '')
    this.mandateReportArray = ready(mandates)
  }

  /** The list is loaded again however the registration was closed: the back key reports nothing. */
  async openMandateRegisterScreen() {
    await modal(MandateRegistration, {}, { label: 'Register Mandate' }).result
    this.isNewAwaited = true
    await this.fetchMandateReport()
  }

  /** A new mandate is approved minutes later, while the form may still be open. */
  async lookForNew() {
    const { state, data: known = [] } = this.mandateReportArray
    if (!this.isNewAwaited || state !== 'ready') return
    const mandates = await activeMandates()
    if (!mandates || mandates.length <= known.length) return
    this.isNewAwaited = false
    this.take(mandates)
  }
}
