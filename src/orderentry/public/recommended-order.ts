import { clsConstants as c, type Product } from '@/core/constants'
import type { SideText } from '@/core/constants/kinds'
import { clsOrderEntryFormDetl, type clsScripDetail } from '@/core/records'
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
    ...typeAndLegs(reco, chosenProduct(scrip)),
    orderPrice: price,
    scripDetl: scrip,
    pageSource: c.C_V_RECOMMENDATION_PAGE,
    recoId: reco.recoId ?? '',
  })
}

/**
 * The user's default product, which the ticket reports when it is not granted. Without one the ticket takes its usual
 * product, as it does for a default that has a form of its own.
 */
function chosenProduct({ scripDet }: clsScripDetail) {
  const chosen = orderPreferenceFor(scripDet.MktSegId)?.productType ?? ''
  return clsTradingMethod.getProductTypeValue(chosen) && chosen
}

function typeAndLegs({ price = '', slprice = '', sqprice = '' }: Recommendation, usual: string) {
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
  return {
    orderType: ['0', '0.00', ''].includes(price) ? market : limit,
    recoSLprice: 0,
    recoSQprice: 0,
    productType: usual,
  }
}

/** For cover and bracket orders, which are never the first entry of the list. */
const mayUse = (product: Product) => g.User.productTypesList.indexOf(product) > 0
