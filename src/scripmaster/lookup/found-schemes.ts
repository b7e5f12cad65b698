import { markRaw } from 'vue'
import { clsConstants } from '@/core/constants'
import { TransactionService, type MFSchemeRow } from '@/services'
import { takesMode } from '@/services/figures'
import { paged } from '@/ui/components'
import { pageSize } from '../public/find-scrips'

/** Only schemes that can be held in demat form can be sold from this app. */
const isShown = (scheme: MFSchemeRow) =>
  takesMode(scheme.redemption_transaction_mode, clsConstants.C_S_MF_TRANSMODE_DEMAT_VALUE)

/** The mutual funds that match a text, page by page. */
export const foundSchemes = (schemeName: string) =>
  paged<MFSchemeRow>({
    id: ({ exchange_code, scheme_code }) => `${exchange_code}_${scheme_code}`,
    async read(pageNo) {
      const reply = await TransactionService.getSchemeMaster({ schemeName, pageNo, pageSize })
      if (reply.status !== 'success') throw new Error('The gateway has refused the scheme search')
      const found = reply.data ?? []
      // The gateway's total includes the schemes that are not shown.
      const isComplete = (pageNo - 1) * pageSize + found.length === Number(reply.metadata?.total_count)
      return { rows: found.filter(isShown).map(markRaw), isLast: isComplete || !found.length }
    },
  })
