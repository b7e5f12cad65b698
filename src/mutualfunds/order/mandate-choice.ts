import { Model } from '@/core/screen'
import { TransactionService, type MandateRow } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { modal } from '@/ui/overlays'
import MandateRegistration from './mandate-registration.vue'

/** The mandate that pays a SIP. A SIP may go without one. */
export class MandateChoice extends Model {
  /** The client's active mandates. */
  mandateReportArray: Loaded<MandateRow[]> = loading()
  private picked = ''

  get selectedMandate(): MandateRow | undefined {
    const mandates = this.mandateReportArray.data ?? []
    return mandates.find(({ mandate_id }) => String(mandate_id) === this.picked) ?? mandates[0]
  }

  onMandateChange(mandateId: string) {
    this.picked = mandateId
  }

  async fetchMandateReport() {
    this.mandateReportArray = loading(this.mandateReportArray)
    const filter = { mandateStatus: 1, mandateType: 0, mandateId: '' }
    const reply = await TransactionService.getMFMandateReport(filter).catch(() => undefined)
    this.mandateReportArray = reply?.status
      ? ready(reply.data ?? [])
      : failed('Your mandates could not be loaded.', this.mandateReportArray)()
  }

  /** The list is loaded again however the registration was closed: the back key reports nothing. */
  async openMandateRegisterScreen() {
    await modal(MandateRegistration, {}, { label: 'Register Mandate' }).result
    await this.fetchMandateReport()
  }
}
