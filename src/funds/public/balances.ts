import { logError } from '@/core/log'
import { g } from '@/core/state'
import { TransactionService, type PeriodicityFundsRow } from '@/services'

/** What the client can buy for; the side menu shows it. */
export async function getBalanceInfo() {
  const { User } = g
  await Promise.all([
    keep('getBalanceInfo', TransactionService.getPeridiocityWiseBalanceInfo, (rows) => {
      if (User !== g.User) return
      User.fundsDetails.periodicityWisefundsDetails = rows
      User.totalBuyingPower = largestLimit(rows)
      g.pubsub.publish('UPDATE_BUYINGPOWER')
    }),
    keep('getBalanceInfo2', TransactionService.getProductWiseBalanceInfo, (rows) => {
      User.fundsDetails.productWisefundsDetails = rows
    }),
  ])
}

async function keep<Rows>(
  method: string,
  ask: () => Promise<{ status?: unknown; data?: Rows }>,
  take: (rows: Rows) => void,
) {
  try {
    const { status, data } = await ask()
    if (status === 'success' && data) take(data)
  } catch (error) {
    logError('WatchlistPage', method, error)
  }
}

const largestLimit = (rows: PeriodicityFundsRow[]) =>
  Math.max(
    0,
    ...rows.map(({ data }) => {
      const line = data.find(({ sDescription }) => sDescription === 'Total Trading Power Limit')
      return Number(line?.nTotal) || 0
    }),
  )
