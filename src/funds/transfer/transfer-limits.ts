import { g } from '@/core/state'
import { aboveLimitText, isAboveLimit, plainAmount, toPaise } from '@/market/figures/money'
import { rowsFrom, TransactionService, type FundsTransaction } from '@/services'
import { todaysRequest } from '../transactions/report-filter'

/** In paise. NaN when one of today's amounts is unknown. A report that fails counts as no transfers. */
async function transferredToday() {
  const rows = await rowsFrom(TransactionService.recentTransaction(todaysRequest())).catch(() => [])
  const counts = ({ type }: FundsTransaction) => type === 'AL' || type === undefined
  return rows
    .filter(counts)
    .reduce((sum, { type, nAmount }) => sum + toPaise(type === undefined ? undefined : nAmount), 0)
}

async function brokenLimit(paise: number) {
  const { transfer, dailytransferlimit: daily } = g.User.maxFundAmount ?? {}
  const maxAmount = !transfer || isAboveLimit(toPaise(transfer), daily) ? daily : transfer
  if (isAboveLimit(paise, maxAmount)) return aboveLimitText(maxAmount)
  if (!daily) return undefined
  // What is unknown breaks no limit here: the gateway still applies its own.
  const left = toPaise(daily) - (await transferredToday())
  if (left <= 0)
    return 'The transaction cannot be processed. Your limit for transfer has been exceeded. Kindly contact administrator'
  if (paise > left)
    return `The transaction cannot be processed. You can transfer Rs.${plainAmount(left)} only, To increase the limit, please contact administrator.`
}

/** Why the amount breaks the limit of one transfer or of the day, or undefined. The broker may have its own text. */
export async function limitProblem(paise: number) {
  const problem = await brokenLimit(paise)
  return problem && (g.dMsgMaster.getItem('APP_FUND_ALLOCATION_DAILY_LIMIT_MSG') || problem)
}
