import { mandates } from '@/account/mandates'
import { CommonMethods } from '@/core/common'
import { toastservice } from '@/core/dialogs'
import { oneAtATime } from '@/core/one-at-a-time'
import { Model } from '@/core/screen'
import { noFigure } from '@/market/figures/figure-texts'
import { toNumber } from '@/market/figures/numbers'
import { download } from '@/platform/files/download'
import { TransactionService, type MandateRow } from '@/services'

const typeTexts: Record<string, string> = { I: 'Online Mandate', X: 'Physical Mandate' }
export const displayMandateText = (type: string) => typeTexts[type] ?? 'E-Mandate'

/** A refused mandate has no status; the reason begins with what became of it: "REJECTED:Signature differs". */
export const statusOf = ({ status, bse_remarks }: MandateRow) =>
  status || (bse_remarks.includes(':') ? bse_remarks.split(':')[0]! : '')

/** What further plans may draw. */
export function availableLimit({ amount, utilized_amount }: MandateRow) {
  const limit = toNumber(amount) - toNumber(utilized_amount)
  return Number.isNaN(limit) ? noFigure : limit.toFixed(2)
}

/** The client's mandates. */
export class MandateReport extends Model {
  get mandates() {
    return mandates.loaded
  }

  /** It outlasts its sheet. */
  selectedMandateforView?: MandateRow = undefined
  showMandateDetails = false
  isDownloading = false
  private readonly once = oneAtATime((reason) => toastservice.showWithButton(reason))

  viewMandateReport() {
    return mandates.read()
  }

  viewMandateDetails(mandate: MandateRow) {
    this.selectedMandateforView = mandate
    this.showMandateDetails = true
  }

  generateMandatePdf() {
    return this.once(async () => {
      const id = this.selectedMandateforView?.mandate_id
      if (!id) return
      this.isDownloading = true
      try {
        const { status, data } = await TransactionService.getInputMandate(id)
        if (status !== 'success' || !data) return 'The document of this mandate is not available.'
        const file = CommonMethods._base64ToBlob(data)
        await download(`mandate_${id}.pdf`, new Uint8Array(await file.arrayBuffer()), file.type)
      } catch {
        return 'The document of this mandate could not be loaded. Please try again.'
      } finally {
        this.isDownloading = false
      }
    })
  }
}
