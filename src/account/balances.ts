import { g } from '@/core/state'
import { shortAmount } from '@/market/figures/money'
import { rowsFrom, TransactionService, type PeriodicityFundsRow, type ProductFundsRow } from '@/services'
import { AccountData } from './account-data'

export type ProductBalance = ProductFundsRow & { balanceAmountDisplay: string }

const failure = 'Your funds could not be loaded.'

/** The products with their balances. The default product comes first. */
export const productBalances = new AccountData<ProductBalance[]>({
  name: 'productBalances',
  subjects: ['balances'],
  async request() {
    const rows = await rowsFrom(TransactionService.getProductWiseBalanceInfo())
    return rows.map(withDisplayAmount).sort((a, b) => rank(b) - rank(a))
  },
  keep: (productWisefundsDetails) => Object.assign(g.User.fundsDetails, { productWisefundsDetails }),
  failure,
})

/** The limits of each periodicity, and with them the buying power that the side menu shows. */
export const periodicityLimits = new AccountData<PeriodicityFundsRow[]>({
  name: 'periodicityLimits',
  subjects: ['balances'],
  request: () => rowsFrom(TransactionService.getPeridiocityWiseBalanceInfo()),
  keep(periodicityWisefundsDetails) {
    Object.assign(g.User.fundsDetails, { periodicityWisefundsDetails })
    g.User.totalBuyingPower = buyingPowerOf(periodicityWisefundsDetails)
    g.pubsub.publish('UPDATE_BUYINGPOWER')
  },
  failure,
})

/** Reads both again, for screens that show neither but whose visitors are about to trade. */
export const getBalanceInfo = () => Promise.all([periodicityLimits.read(), productBalances.read()])

const rank = ({ bDefaultProd }: ProductFundsRow) => bDefaultProd ?? 0

const withDisplayAmount = (row: ProductFundsRow): ProductBalance => ({
  ...row,
  balanceAmountDisplay: shortAmount(row.balanceAmount),
})

const tradingLimit = 'Total Trading Power Limit'
const availableFunds = 'Net Available Funds'

/**
 * What the periodicity with the most left can still buy. The trading limit itself includes the margin in use, and only
 * stands in where the gateway does not say what is left of it. Undefined when one of the figures is unknown.
 */
function buyingPowerOf(rows: PeriodicityFundsRow[]) {
  const amounts = rows.flatMap(({ data }) => {
    if (data.some(({ sDescription }) => !sDescription)) return [NaN]
    const lineOf = (caption: string) => data.find(({ sDescription }) => sDescription === caption)
    const limit = lineOf(tradingLimit)
    return limit ? [Number((lineOf(availableFunds) ?? limit).nTotal ?? NaN)] : []
  })
  const largest = amounts.length ? Math.max(0, ...amounts) : NaN
  return Number.isNaN(largest) ? undefined : largest
}
