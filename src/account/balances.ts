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
    g.User.totalBuyingPower = buyingPowerOf(periodicityWisefundsDetails) ?? g.User.totalBuyingPower
    g.pubsub.publish('UPDATE_BUYINGPOWER')
  },
  failure,
})

/** Reads both again: for whoever opens the funds, or a screen from which they are about to trade. */
export const getBalanceInfo = () => Promise.all([periodicityLimits.read(), productBalances.read()])

const rank = ({ bDefaultProd }: ProductFundsRow) => bDefaultProd ?? 0

const withDisplayAmount = (row: ProductFundsRow): ProductBalance => ({
  ...row,
  balanceAmountDisplay: shortAmount(row.balanceAmount),
})

/** The largest trading limit, which includes the margin in use. Undefined when no periodicity tells one. */
function buyingPowerOf(rows: PeriodicityFundsRow[]) {
  const limits = rows
    .flatMap(({ data }) => data.filter(({ sDescription }) => sDescription === 'Total Trading Power Limit'))
    .flatMap(({ nTotal }) => (nTotal === undefined ? [] : Number(nTotal)))
  return limits.length ? Math.max(...limits) : undefined
}
