import { clsConstants as c } from '@/core/constants'
import { clsScripDetail, clsScripObject } from '@/core/records'
import { g } from '@/core/state'

/** A scrip with its quote, as far as that is known: a watchlist row, a search hit or a leg. */
export type CartScrip = { scripDetail: clsScripDetail } & Partial<
  Pick<clsScripObject, 'LTP' | 'NetChangeInRs' | 'PercNetChange' | 'LTPTrend'>
>

const markets: number[] = [c.C_V_NSE_CASH, c.C_V_NSE_DERIVATIVES, c.C_V_BSE_CASH, c.C_V_BSE_DERIVATIVES]

/**
 * Carts take shares, futures and options of NSE and BSE. An index is excluded by `spotIndex`, because `isIndex` is
 * also true for the contracts on an index.
 */
export const fitsCart = ({
  scripDetail: { scripDet, InstrumentName, Series, Spread, spotIndex },
}: CartScrip) =>
  markets.includes(scripDet.MktSegId) &&
  /^(EQUITIES$|FUT|OPT)/.test(InstrumentName) &&
  Series !== 'SM' &&
  Number(Spread) !== 1 &&
  !Number(spotIndex)

/** The order that a scrip starts with in a cart: buy one lot at market, for delivery. The caller's record is not changed. */
export function defaultOrder(scrip: CartScrip) {
  const { scripDetail, LTP = '0.00', NetChangeInRs = '0.00', PercNetChange = '0.00', LTPTrend = '' } = scrip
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

/** A new, unsaved cart with the default order for each of the scrips that carts take. */
export const cartOf = (scrips: readonly CartScrip[]) => ({
  ordercartName: '',
  orders: scrips.filter(fitsCart).map(defaultOrder),
  version: '1',
  createdBy: g.User.userId,
  modifiedBy: g.User.userId,
  executedNoTime: 0,
})
