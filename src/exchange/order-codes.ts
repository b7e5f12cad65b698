import { clsConstants as c } from '@/core/constants'
import { clsTradingMethod } from '@/market'
import { AUCBI, AUCSO, AUCTBI, AUCTSI } from './instruments'
import { isZero, type Price } from './market-protection'

// The codes by which the platform knows what a ticket shows as text. 0 and "" stand for none.

const auctionCodes = new Map<string, number>([
  [AUCBI, c.C_V_AUCBI_ORDERTYPE],
  [AUCSO, c.C_V_AUCSO_ORDERTYPE],
  [AUCTBI, c.C_V_AUCTBI_ORDERTYPE],
  [AUCTSI, c.C_V_AUCTSI_ORDERTYPE],
])

const isNoNumber = (price: Price) => price == null || Number.isNaN(Number(price))

/**
 * An order without a price goes to the market, whatever its text says. In a spread, whose price is the difference of
 * two contracts, 0 is a price like any other. So it is for whoever doesn't say which of the two the order is, and a
 * stop-loss order then gets no code.
 */
export function getOrderType(
  orderType: string,
  price: Price,
  instrument: string,
  product: string,
  coverAtMarket: number | string,
  spread: boolean | number | string,
) {
  const [isOrdinary, isSpread] = [Number(spread) === 0, Number(spread) === 1]
  switch (orderType) {
    case c.C_S_ORDER_REGULARLOT_TEXT:
    case c.C_S_ORDER_REGULARLOT_MARKET_TEXT: {
      const byText = orderType === c.C_S_ORDER_REGULARLOT_MARKET_TEXT && !isSpread
      const atMarket = byText || isNoNumber(price) || (isOrdinary && isZero(price))
      return auctionCodes.get(instrument) ?? (atMarket ? market : limit)
    }
    case c.C_S_ORDER_STOPLOSS_TEXT:
    case c.C_S_ORDER_STOPLOSS_MARKET_TEXT: {
      if (!isOrdinary && !isSpread) return 0
      const isCoverAtMarket = product === c.C_S_PRODUCTTYPE_MP_TEXT && String(coverAtMarket) === '1'
      const byPrice = isSpread ? isNoNumber(price) : isZero(price) || isCoverAtMarket
      const atMarket = byPrice || orderType === c.C_S_ORDER_STOPLOSS_MARKET_TEXT
      return atMarket ? c.C_V_ORDER_STOPLOSS_MARKET : c.C_V_ORDER_STOPLOSS
    }
    case c.C_S_ORDER_CALLAUCTION_TEXT:
      return c.C_V_ORDER_CALLAUCTION
    default:
      return 0
  }
}
const [limit, market] = [c.C_V_ORDER_REGULARLOT, c.C_V_ORDER_REGULARLOT_MARKET]

const validityCodes = new Map<string, number>([
  [c.C_S_VALUE_DAY, c.C_V_ORDER_VALID_TILL_DAY],
  [c.C_S_VALUE_IOC, c.C_V_ORDER_IOC],
  [c.C_S_VALUE_GTD, c.C_V_ORDER_GTD],
  [c.C_S_VALUE_GTC, c.C_V_ORDER_GTC],
  [c.C_S_VALUE_GTT, c.C_V_ORDER_GTT],
  [c.C_S_VALUE_EOS, c.C_V_ORDER_EOS],
  [c.C_S_VALUE_EOSESS, c.C_V_ORDER_EOSESS],
  [c.C_S_VALUE_EOTODY, c.C_V_ORDER_EOTODY],
  [c.C_S_VALUE_EOSTLM, c.C_V_ORDER_EOSTLM],
  [c.C_S_ORDER_FOK, c.C_V_ORDER_FOK],
  ['FILLORKILL', c.C_V_ORDER_FOK],
])
export const getValidityValue = (validity: string) => validityCodes.get(validity) ?? 0

const afterMarket = new Map<string, string>([
  [c.C_S_PRODUCTTYPE_MARGIN_TEXT, c.C_S_PRODUCTTYPE_AMO_MARGIN_TEXT],
  [c.C_S_PRODUCTTYPE_INTRADAY_TEXT, c.C_S_PRODUCTTYPE_AMO_INTRADAY_TEXT],
  [c.C_S_PRODUCTTYPE_DELIVERY_TEXT, c.C_S_PRODUCTTYPE_AMO_DELIVERY_TEXT],
  [c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT, c.C_S_PRODUCTTYPE_AMO_CARRYFORWARD_TEXT],
])

/** As `getProductTypeValue` of `clsTradingMethod`, with after-market orders and offers for sale. */
export function getProductTypeValue(product: string, marker = '') {
  if (product === c.C_S_PRODUCTTYPE_OFS_TXT) return c.C_S_PRODUCTTYPE_MARGIN_VALUE
  const after = marker === c.C_S_AMO_TEXT ? afterMarket.get(product) : undefined
  return clsTradingMethod.getProductTypeValue(after ?? product)
}
