import { g } from '@/core/state'
import { replyText, TransactionService, type MFHoldingRow, type SchemeHolding } from '@/services'
import { AccountData } from './account-data'

/** The client's mutual funds, scheme by scheme and folio by folio, with their totals. */
export const fundHoldings = new AccountData<SchemeHolding>({
  name: 'fundHoldings',
  subjects: ['funds'],
  async request() {
    const reply = await TransactionService.getSchemeHolding()
    if (reply.status !== 'success' || !reply.data)
      throw new Error(replyText(reply) || 'The reply has no holdings')
    return reply.data
  },
  keep: ({ SchemeWiseHolding }) => (g.MFPortfolio = SchemeWiseHolding),
  failure: 'Your mutual funds could not be loaded.',
})

/** As last read. */
export const heldFunds = (): readonly MFHoldingRow[] => fundHoldings.loaded.data?.SchemeWiseHolding ?? []
