import { Kind, legsOf, type MultilegOrder, type OrderLeg } from '@/account/order-rows'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { knows } from '@/core/kinds'
import { clsScripDetail } from '@/core/records'
import { formatPrice } from '@/exchange/orders/prices'
import { lotsOf } from '@/exchange/orders/quantity'
import { legOfScrip } from '@/exchange/orders/spread-leg'
import { given } from '@/market/scrips/contract-parts'
import { entryRecord, type Purpose } from './ticket-records'

// What the tickets are handed for a spread or multileg order. Its row has all that they need of the contracts.

function contractOf({ mktSegId }: MultilegOrder, leg: OrderLeg, fields: Partial<clsScripDetail> = {}) {
  const scrip = new clsScripDetail()
  scrip.scripDet.MktSegId = mktSegId
  scrip.scripDet.token = leg.scrip_token
  scrip.symbol = leg.symbol.trim()
  scrip.Series = 'XX'
  scrip.InstrumentName = leg.instrument.trim()
  scrip.isIndex = scrip.InstrumentName.includes('IDX')
  scrip.ExpiryDate = CommonMethods.getFormattedExpirydate(leg.expiry_date).replaceAll(' ', '')
  scrip.OptionType = leg.option_type
  scrip.StrikePrice = given(leg.strike_price)
  scrip.DecimalLocator = Number(leg.dec_loc) || 100
  scrip.MarketLot = Number(leg.market_lot)
  scrip.PriceTick = Number(leg.price_tick) || 1
  scrip.sQtyUnit = leg.qty_unit.trim()
  scrip.SecurityDesc = leg.displayScripDesc
  scrip.FIILimit = scrip.NRILimit = ''
  Object.assign(scrip, fields).formatScripDisplayName()
  return scrip
}

function getSpreadLegDetails(order: MultilegOrder, leg: OrderLeg) {
  const scrip = contractOf(order, leg)
  // The price of a spread is a difference, which is no limit for a leg.
  const hasLimit = order.kind === Kind.multileg && Number(leg.order_price) !== 0
  return legOfScrip(scrip, {
    legbuysell: leg.transaction_type,
    legprice: String(leg.order_price),
    legpricetoggle: hasLimit ? 'limitlegPrice' : 'marketlegPrice',
    sellimitlegPrice: hasLimit ? formatPrice(scrip, leg.order_price) : '',
    totallegLot: lotsOf(scrip, Number(leg.total_quantity)),
  })
}

function spreadScripOf(order: MultilegOrder) {
  const scrip = contractOf(order, order.leg_no_1, {
    symbol: order.spread_symbol.trim(),
    ExpiryDate: '',
    SecurityDesc: order.displayScripDesc,
    Spread: 1,
  })
  scrip.scripDet.token = order.spread_token
  return scrip
}

const isComplete = (leg: OrderLeg) =>
  Number(leg.market_lot) > 0 &&
  knows(leg, 'scrip_token', 'symbol', 'instrument', 'transaction_type', 'order_price') &&
  // A currency's price would lose decimals without its locator.
  knows(leg, 'total_quantity', 'pending_quantity', 'dec_loc')

/** Returns nothing unless every leg is known: without one of its legs, a hedged order is another order. */
export function multilegRecordOf(order: MultilegOrder, purpose: Purpose) {
  if (!legsOf(order).every(isComplete)) return undefined
  const legs = legsOf(order).map((leg) => getSpreadLegDetails(order, leg))
  const first = order.leg_no_1
  if (order.kind === Kind.multileg)
    return entryRecord({
      pageSource: c.C_V_MARKETWATCH_PAGENO,
      // For the ticket's other tabs; each leg brings its own.
      buySell: first.transaction_type === c.C_S_ORDER_SELL_TEXT ? c.C_V_ORDER_SELL : c.C_V_ORDER_BUY,
      scripDetl: contractOf(order, first, { symbol: order.symbol.trim() }),
      productType: 'MULTILEGORDER',
      multilegreorderFlag: true,
      spread: legs,
    })

  if (!order.spread_token || !order.spread_symbol) return undefined
  return entryRecord({
    pageSource: c.C_V_MARKETWATCH_PAGENO,
    scripDetl: spreadScripOf(order),
    gwOrderNo: order.gateway_order_no,
    spreadDetails: legs,
    spreadQty: purpose === 'modify' ? first.pending_quantity : first.total_quantity,
    tradedQty: Number(first.traded_quantity) || 0,
    qtyOrlot: order.qtyCaption,
    validity: order.validity,
    orderTime: order.ordertime,
    spreadPriceDiff: String(first.order_price),
    reorderFlag: purpose === 'reorder',
    mode: 'open',
  })
}
