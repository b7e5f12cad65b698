import { toastservice } from '@/core/dialogs'
import { safely } from '@/core/screen'
import { TransactionService, type MFSchemeRow } from '@/services'
import { pageSize } from '../search/find-scrips'
import { Pages } from '../search/pages'

/** Held in demat form, or in both; the others can't be sold from here. */
const isShown = (scheme: MFSchemeRow) => ['D', 'DP'].includes(scheme.redemption_transaction_mode)

/** The mutual funds that one text finds. */
export class FoundSchemes extends Pages<MFSchemeRow> {
  constructor(private readonly text: string) {
    super()
  }

  protected async read(page: number) {
    const filter = { schemeName: this.text, pageNo: page + 1, pageSize }
    const reply = await safely('LookupPage', 'getMFSchemeMaster', undefined, () =>
      TransactionService.getSchemeMaster(filter),
    )
    if (!reply) toastservice.showAtBottom('Error in searching contracts, kindly try again.')
    const found = (reply?.status === 'success' && reply.data) || []
    // The gateway's total counts the schemes that are not shown, too.
    const isLast = page * pageSize + found.length === Number(reply?.metadata?.total_count)
    return { rows: found.filter(isShown), hasNext: found.length > 0 && !isLast }
  }
}
