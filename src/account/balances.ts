import { forgetReplies } from '@/core/http/reply-cache'
import { logError } from '@/core/log'
import { g } from '@/core/state'
import { TransactionService, type PeriodicityFundsRow, type ProductFundsRow } from '@/services'
import { shortAmount } from '@/market/money'

export type ProductBalance = ProductFundsRow & { balanceAmountDisplay: string }

/** A list is undefined when it could not be loaded. */
export interface Balances {
  periodicities?: PeriodicityFundsRow[]
  /** The default product comes first. */
  products?: ProductBalance[]
}

/** The balances as last loaded, or undefined while they are stale. */
export function keptBalances(): Required<Balances> | undefined {
  const { periodicityWisefundsDetails, productWisefundsDetails } = g.User.fundsDetails
  if (!periodicityWisefundsDetails || !productWisefundsDetails) return undefined
  return {
    periodicities: periodicityWisefundsDetails as PeriodicityFundsRow[],
    products: productWisefundsDetails as ProductBalance[],
  }
}

let changes = 0

/** Counts the calls of `markFundsChanged`. A screen that has seen a lower count shows outdated figures. */
export const fundsChanges = () => changes

/** Call it whenever money has moved or may have: the funds screens then load their figures again. */
export function markFundsChanged() {
  changes++
  g.User.fundsDetails = {}
  g.User.totalBuyingPower = undefined
  // A payment on an outside page is not a write that the HTTP cache could have seen.
  forgetReplies(g.VirtualDirectory + g.Transactional)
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

/** Drops a response that arrives after the user has changed, and requests again if money has moved meanwhile. */
async function load<Rows, Stored>(
  method: string,
  request: () => Promise<{ status?: unknown; data?: Rows }>,
  store: (rows: Rows) => Stored,
): Promise<Stored | undefined> {
  const { User } = g
  const changesBefore = changes
  try {
    const { status, data } = await request()
    if (changes !== changesBefore && User === g.User) return await load(method, request, store)
    if (status === 'success' && data && User === g.User) return store(data)
  } catch (error) {
    logError('Balances', method, error)
  }
  return undefined
}

const rank = ({ bDefaultProd }: ProductFundsRow) => bDefaultProd ?? 0

const withDisplayAmount = (row: ProductFundsRow): ProductBalance => ({
  ...row,
  balanceAmountDisplay: shortAmount(row.balanceAmount),
})

/** Undefined when one of the limits is unknown. */
function largestLimit(rows: PeriodicityFundsRow[]) {
  const lines = rows.flatMap(({ data }) => data)
  const limits = lines.filter(
    ({ sDescription }) => sDescription === 'Total Trading Power Limit' || !sDescription,
  )
  const amounts = limits.map(({ sDescription, nTotal }) =>
    sDescription && nTotal !== undefined ? Number(nTotal) : NaN,
  )
  const largest = Math.max(0, ...amounts)
  return Number.isNaN(largest) ? undefined : largest
}
