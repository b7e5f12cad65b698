import { clsConstants as c } from '@/core/constants'
import { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { hasLot, noLotText } from '@/exchange/orders/quantity'

/** A scrip with its last price, as far as that is known: a watchlist row, a search hit or a leg. */
export type CartScrip = { scripDetail: clsScripDetail; LTP?: number | string; legprice?: number | string }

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

/** Why a cart takes nothing of a segment, or "". Currency and commodity orders count lots, a cart counts units. */
export const refusalOfSegment = (segment: number) =>
  segment > c.C_V_BSE_DERIVATIVES
    ? 'Currency and Commodity orders are not allowed to add in cart. Please choose another order.'
    : ''

/** Why the user cannot add the scrip to a cart, or "". */
export function refusalOf({ scripDetail }: CartScrip) {
  const { scripDet, Series, Spread } = scripDetail
  if (Number(Spread) === 1 || Series === 'SM')
    return 'SM scrips and Spread orders are not allowed to add in cart. Please choose another order.'
  return refusalOfSegment(scripDet.MktSegId) || (hasLot(scripDetail) ? '' : noLotText)
}

export const alreadyInCart = 'Order already exist in ordercart. Please choose another order.'

/** The order that a scrip starts with in a cart: buy one lot at market, for delivery. The caller's record is not changed. */
export function defaultOrder(scrip: CartScrip) {
  const { scripDetail } = scrip
  const LTP = (Number(scrip.LTP) || Number(scrip.legprice) || 0).toFixed(2)
  const order = {
    OrderType: c.C_S_ORDER_REGULARLOT_MARKET_TEXT,
    Quantity: scripDetail.MarketLot,
    LTP,
    Price: LTP,
    ProductType: c.C_S_PRODUCTTYPE_DELIVERY_TEXT,
    TransactionType: c.C_S_ORDER_BUY_TEXT,
    TriggerPrice: 0,
    is_amo: false,
    disclosed_quantity: 0,
    validity_days: 0,
    // Contracts on BSE are ordered for the day, as on NSE.
    validity: scripDetail.scripDet.MktSegId === c.C_V_BSE_CASH ? c.C_S_VALUE_EOSESS : c.C_S_VALUE_DAY,
  }
  return { scripDetail: Object.assign(new clsScripDetail(), scripDetail, order) }
}

export const emptyCart = () => ({
  ordercartName: '',
  orders: [],
  version: '1',
  createdBy: g.User.userId,
  modifiedBy: g.User.userId,
  executedNoTime: 0,
})

/** A new, unsaved cart with the default order for each of the scrips that carts take. */
export const cartOf = (scrips: readonly CartScrip[]) => ({
  ...emptyCart(),
  orders: scrips.filter(fitsCart).map(defaultOrder),
})
