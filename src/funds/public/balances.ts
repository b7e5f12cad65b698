import { CommonMethods } from '@/core/common'
import { logError } from '@/core/log'
import { g } from '@/core/state'
import { TransactionService, type PeriodicityFundsRow, type ProductFundsRow } from '@/services'

export type ProductBalance = ProductFundsRow & { balanceAmountDisplay: string }

/** A list is undefined when it could not be loaded. */
export interface Balances {
  periodicities?: PeriodicityFundsRow[]
  /** The default product comes first. */
  products?: ProductBalance[]
}

/**
 * Loads the balances, caches them in `g.User.fundsDetails` and updates the buying power that the side menu shows.
 * Never rejects: a failed request is logged and leaves its part of the cache unchanged.
 */
export async function getBalanceInfo(): Promise<Balances> {
  const [periodicities, products] = await Promise.all([loadPeriodicities(), loadProducts()])
  return { periodicities, products }
}

const loadPeriodicities = () =>
  load('getBalanceInfo', TransactionService.getPeridiocityWiseBalanceInfo, (rows) => {
    g.User.fundsDetails.periodicityWisefundsDetails = rows
    g.User.totalBuyingPower = largestLimit(rows)
    g.pubsub.publish('UPDATE_BUYINGPOWER')
    return rows
  })

const loadProducts = () =>
  load('getBalanceInfo2', TransactionService.getProductWiseBalanceInfo, (rows) => {
    const products = rows.map(withDisplayAmount).sort((a, b) => rank(b) - rank(a))
    g.User.fundsDetails.productWisefundsDetails = products
    return products
  })

/** Drops a response that arrives after the user has changed. */
async function load<Rows, Stored>(
  method: string,
  request: () => Promise<{ status?: unknown; data?: Rows }>,
  store: (rows: Rows) => Stored,
) {
  const { User } = g
  try {
    const { status, data } = await request()
    if (status === 'success' && data && User === g.User) return store(data)
  } catch (error) {
    logError('Balances', method, error)
  }
  return undefined
}

const rank = ({ bDefaultProd }: ProductFundsRow) => Number(bDefaultProd) || 0

const withDisplayAmount = (row: ProductFundsRow): ProductBalance => ({
  ...row,
  balanceAmountDisplay: CommonMethods.commaFormatter(
    CommonMethods.kFormatterGreater12Digits(row.balanceAmount),
  ),
})

const largestLimit = (rows: PeriodicityFundsRow[]) =>
  Math.max(
    0,
    ...rows.map(({ data }) => {
      const line = data.find(({ sDescription }) => sDescription === 'Total Trading Power Limit')
      return Number(line?.nTotal) || 0
    }),
  )
