import type { Numeric } from '@/market/figures/numbers'
import { rowsFrom, TransactionService, type MandateRow } from '@/services'
import { AccountData } from './account-data'

const [everyState, approved, everyType] = [0, 1, 0]

/** All mandates of the client, also refused ones. */
export const mandates = new AccountData<MandateRow[]>({
  name: 'mandates',
  subjects: ['mandates'],
  request: () =>
    rowsFrom(TransactionService.getMFMandateReport({ mandateStatus: everyState, mandateType: everyType })),
  failure: 'Error occured while fetching mandate data,Kindly refresh or contact Administrator',
})

/** Those that a plan can draw on. */
export const activeMandates = new AccountData<MandateRow[]>({
  name: 'activeMandates',
  subjects: ['mandates'],
  async request() {
    const filter = { mandateStatus: approved, mandateType: everyType, mandateId: '' }
    const rows = await rowsFrom(TransactionService.getMFMandateReport(filter))
    // A plan names its mandate by number and type.
    return rows.filter(({ mandate_id, mandate_type }) => mandate_id && mandate_type)
  },
  failure: 'Your mandates could not be loaded.',
})

/** One mandate; undefined when the gateway knows none. Rejects when it cannot be read. */
export async function readMandate(mandateId: Numeric): Promise<MandateRow | undefined> {
  const filter = { mandateStatus: everyState, mandateType: everyType, mandateId }
  return (await rowsFrom(TransactionService.getMFMandateReport(filter)))[0]
}
