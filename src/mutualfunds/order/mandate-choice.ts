import { activeMandates } from '@/account/mandates'
import { Model } from '@/core/screen'
import type { MandateRow } from '@/services'
import { modal } from '@/ui/overlays'
import MandateRegistration from './mandate-registration.vue'

/** The mandate that pays a SIP. A SIP may go without one. */
export class MandateChoice extends Model {
  private picked = ''
  private isNewAwaited = false

  /** The client's active mandates. */
  get mandateReportArray() {
    return activeMandates.loaded
  }

  get selectedMandate(): MandateRow | undefined {
    const mandates = this.mandateReportArray.data ?? []
    return mandates.find(({ mandate_id }) => String(mandate_id) === this.picked) ?? mandates[0]
  }

  onMandateChange(mandateId: string) {
    this.picked = mandateId
  }

  /** The newest mandate comes first, and must not take the place of the one on show. */
  async fetchMandateReport() {
    this.keepSelected()
    await activeMandates.read()
    this.keepSelected()
  }

  private keepSelected() {
    this.picked = String(this.selectedMandate?.mandate_id ?? '')
  }

  /** The list is loaded again however the registration was closed: the back key reports nothing. */
  async openMandateRegisterScreen() {
    await modal(MandateRegistration, {}, { label: 'Register Mandate' }).result
    this.isNewAwaited = true
    await this.fetchMandateReport()
  }

  /** A new mandate is approved minutes later, while the form may still be open. */
  async lookForNew() {
    const known = this.mandateReportArray.data?.length ?? 0
    if (!this.isNewAwaited) return
    await this.fetchMandateReport()
    this.isNewAwaited = (this.mandateReportArray.data?.length ?? 0) <= known
  }
}
