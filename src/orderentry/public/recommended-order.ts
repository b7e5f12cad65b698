import { CommonMethods } from '@/core/common'
import { clsConstants as c, type Product } from '@/core/constants'
import type { SideText } from '@/core/constants/kinds'
import { clsOrderEntryFormDetl, type clsScripDetail } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { orderPreferenceFor } from './order-preferences'

/** The order that a recommendation suggests. Prices are decimal texts, "" for none. */
export interface Recommendation {
  /** The mapped segment id, "$" and the token. */
  scrip: string
  price?: string
  slprice?: string
  sqprice?: string
  recoId?: string
  [field: string]: unknown
}

const sides: SideText[] = [c.C_S_ORDER_BUY_TEXT, c.C_S_ORDER_SELL_TEXT]

/** The side that a broker's word stands for, in any letter case and also shortened ("S"). "HOLD" has none. */
export function sideOf(action: string) {
  const word = action.trim().toUpperCase()
  return word ? sides.find((side) => side.startsWith(word)) : undefined
}

/** Builds the ticket's record from a recommendation, within the user's allowed products and preferences. */
export function recommendedOrder(side: SideText, reco: Recommendation, scrip: clsScripDetail) {
  const price = Number(reco.price) || 0
  const isBuy = side === c.C_S_ORDER_BUY_TEXT
  return Object.assign(new clsOrderEntryFormDetl(), {
    buyQty: 1,
    sellQty: 1,
    orderQty: 1,
    buySell: isBuy ? c.C_V_ORDER_BUY : c.C_V_ORDER_SELL,
    [isBuy ? 'buyPrice' : 'sellPrice']: price,
    ...typeAndLegs(reco, scrip),
    orderPrice: price,
    scripDetl: scrip,
    pageSource: c.C_V_RECOMMENDATION_PAGE,
    recoId: reco.recoId ?? '',
  })
}

function typeAndLegs({ price = '', slprice = '', sqprice = '' }: Recommendation, scrip: clsScripDetail) {
  const usual = preferredProduct(scrip)
  const market = c.C_S_ORDER_REGULARLOT_MARKET_TEXT
  const limit = c.C_S_ORDER_REGULARLOT_TEXT
  if (slprice && !sqprice) {
    return {
      orderType: market,
      recoSLprice: Number(slprice),
      recoSQprice: 0,
      productType: mayUse(c.C_S_PRODUCTTYPE_MP_TEXT) ? c.C_S_PRODUCTTYPE_MP_TEXT : usual,
    }
  }
  if (slprice) {
    return {
      orderType: price && price !== '0' ? limit : market,
      recoSLprice: Number(slprice),
      recoSQprice: Number(sqprice),
      productType: mayUse(c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT) ? c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT : usual,
    }
  }
  const isCarried = usual === c.C_S_PRODUCTTYPE_DELIVERY_TEXT && contractExchanges.includes(exchangeOf(scrip))
  return {
    orderType: ['0', '0.00', ''].includes(price) ? market : limit,
    recoSLprice: 0,
    recoSQprice: 0,
    productType: isCarried ? c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT : usual,
  }
}

const contractExchanges: string[] = [
  c.C_S_NSE_DERV_API,
  c.C_S_BSE_DERV_API,
  c.C_S_MCX_DERV_API,
  c.C_S_ICEX_DERV_API,
  c.C_S_NCDEX_DERV_API,
]

const segmentOf = ({ scripDet }: clsScripDetail) => Number(scripDet.MktSegId)
const exchangeOf = (scrip: clsScripDetail) => clsTradingMethod.getApiExchangeName(segmentOf(scrip))

/** For cover and bracket orders, which are never the first entry of the list. */
const mayUse = (product: Product) => g.User.productTypesList.indexOf(product) > 0

/** The user's default product for the scrip's segment, else the broker's, else the first one on offer. */
function preferredProduct(scrip: clsScripDetail) {
  const segment = segmentOf(scrip)
  const granted = g.User.exchangeWiseProductTypes[CommonMethods.getExchangeName(segment)]
  const [first = ''] = granted ?? offered(scrip)
  const chosen = orderPreferenceFor(segment)?.productType
  if (chosen) return chosen
  const brokers = brokersProduct(segment) ?? first
  const isShare = scrip.InstrumentName.toUpperCase() === c.C_S_INSTRUMENT_EQUITIES_TEXT
  const saysMargin = isShare && g.User.dynamicproductTypes.length > 0
  return saysMargin && brokers === c.C_S_PRODUCTTYPE_INTRADAY_TEXT ? c.C_S_PRODUCTTYPE_MARGIN_TEXT : brokers
}

const offered = (scrip: clsScripDetail) =>
  g.ExchManager.populateProductTypes(scrip.ExchangeName, segmentOf(scrip), false)

/** The broker's default product for the segment, if one is configured. */
export const brokersProduct = (segment: number) =>
  Object.entries(settings.defaultProducts ?? {}).find(
    ([exchange]) =>
      g.User.exchangesList.includes(exchange) &&
      clsTradingMethod.getMktSegFromApiExchangeName(exchange) === segment,
  )?.[1]
