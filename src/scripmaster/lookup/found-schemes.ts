import { markRaw } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { TransactionService, type MFSchemeRow } from '@/services'
import { pageSize } from '../search/find-scrips'

/** Schemes that are held in demat form; the others can't be sold from here. */
const shown: string[] = [c.C_S_MF_TRANSMODE_DEMAT_VALUE, 'DP']

const none = { amcCode: '', schemeType: '', schemeCode: '', optCode: '', lstUpdtTime: '', txtSchemeCode: '' }

/** The mutual funds that one text finds, page by page. */
export class FoundSchemes extends Model {
  lookupMFData: MFSchemeRow[] = []
  isLoaded = false
  loadMoreData = true
  private pageNo = 0

  constructor(readonly text: string) {
    super()
  }

  /** Goes on until there is something to show, or nothing left to ask for. */
  async fetchDetails() {
    const before = this.lookupMFData.length
    do await this.getMFSchemeMaster()
    while (this.loadMoreData && this.lookupMFData.length === before)
    this.isLoaded = true
  }

  /** The gateway counts schemes that are not shown, so only an empty page is the end. */
  private async getMFSchemeMaster() {
    const filter = { ...none, schemeName: this.text, pageNo: ++this.pageNo, pageSize }
    try {
      const { status, data } = await TransactionService.getSchemeMaster(filter)
      const page = status === 'success' && data ? data : []
      const schemes = page.filter((scheme) => shown.includes(scheme.redemption_transaction_mode))
      this.lookupMFData = markRaw([...this.lookupMFData, ...schemes])
      this.loadMoreData = page.length > 0
    } catch {
      this.loadMoreData = false
      toastservice.showAtBottom('Error in searching contracts, kindly try again.')
    }
  }
}
