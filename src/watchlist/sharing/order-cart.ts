import { clsConstants as c } from '@/core/constants'
import { clsScripDetail, clsScripObject } from '@/core/records'
import { g } from '@/core/state'
import type { WatchlistRow } from '../screen/watchlist-row'

const markets: number[] = [c.C_V_NSE_CASH, c.C_V_NSE_DERIVATIVES, c.C_V_BSE_CASH, c.C_V_BSE_DERIVATIVES]

/**
 * Carts take shares, futures and options of the stock exchanges. An index can't be bought, its contracts can: `isIndex`
 * is true of those too.
 */
export const fitsCart = ({
  scripDetail: { scripDet, InstrumentName, Series, Spread, spotIndex },
}: WatchlistRow) =>
  markets.includes(scripDet.MktSegId) &&
  /^(EQUITIES$|FUT|OPT)/.test(InstrumentName) &&
  Series !== 'SM' &&
  Number(Spread) !== 1 &&
  !Number(spotIndex)

/** One lot at the market price, to be held. The list's own record of the scrip is left as it is. */
function orderOf({ scripDetail, LTP, NetChangeInRs, PercNetChange, LTPTrend }: WatchlistRow) {
  const quote = { LTP, NetChangeInRs, PercNetChange, LTPTrend }
  const order = {
    OrderType: c.C_S_ORDER_REGULARLOT_MARKET_TEXT,
    Quantity: scripDetail.MarketLot,
    Price: (Number(LTP) || 0).toFixed(2),
    ProductType: c.C_S_PRODUCTTYPE_DELIVERY_TEXT,
    TransactionType: c.C_S_ORDER_BUY_TEXT,
    TriggerPrice: 0,
    is_amo: false,
    disclosed_quantity: 0,
    validity_days: 0,
    validity: scripDetail.displayExchange === 'BSE' ? 'EOSESS' : 'DAY',
  }
  return {
    ...new clsScripObject(),
    ...quote,
    scripDetail: Object.assign(new clsScripDetail(), scripDetail, quote, order),
  }
}

/** An order cart that has not been saved, with everything of the list that carts take. */
export const cartOf = (rows: readonly WatchlistRow[]) => ({
  ordercartName: '',
  orders: rows.filter(fitsCart).map(orderOf),
  version: '1',
  createdBy: g.User.userId,
  modifiedBy: g.User.userId,
  executedNoTime: 0,
})
