import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { checkTick } from '@/exchange/orders/checks'
import { checkBand, scaled } from '@/exchange/orders/prices'
import { scripOfLeg, type SpreadLegDetail } from '@/exchange/orders/spread-leg'
import { given } from '@/market/scrips/contract-parts'
import { bandTermsOf, entryObjection } from '../public/legs/leg-checks'
import { contractOfLeg, isLimitLeg, words } from '../public/legs/leg-facts'

export function secondLegRequest(scrip: clsScripDetail) {
  const expiry = scrip.ExpiryDate
  const month = Number(CommonMethods.getNumericMonth(expiry.slice(2, 5).toUpperCase())) + 1
  const optiontype = given(scrip.OptionType)
  return {
    mktSegid: scrip.scripDet.MapMktSegId,
    symbol: scrip.symbol,
    instrument: scrip.InstrumentName,
    strikeprice: optiontype ? scaled(scrip, scrip.StrikePrice) : 0,
    optiontype,
    expiryDate: `${expiry.slice(-4)}-${month}-${expiry.slice(0, 2)}`,
  }
}

/** A leg's market price is the best one on the other side of the book, else the last price, else the close. */
export function reprice(leg: SpreadLegDetail) {
  const quote = leg.TOUCHLINE
  if (quote) {
    const best = leg.legbuysell === c.C_S_ORDER_BUY_TEXT ? quote.SellPrice : quote.BuyPrice
    const price = [best, quote.LTP].map(Number).find((one) => one > 0) ?? (Number(quote.ClosePrice) || 0)
    leg.selmarketlegPrice = price.toFixed(leg.legpriceprecision)
  }
  leg.legprice = isLimitLeg(leg) ? leg.sellimitlegPrice : leg.selmarketlegPrice
}

export const objectionTo = (leg: SpreadLegDetail, checksTick = true) =>
  entryObjection(isLimitLeg(leg) ? leg.sellimitlegPrice : undefined, leg.totallegLot) ??
  (checksTick ? checkTick(scripOfLeg(leg), leg.legprice, 'price')?.message : undefined)

export function bandOf(leg: SpreadLegDetail) {
  const { legbuysell: side, legprice: price, TOUCHLINE: quote } = leg
  const order = { ...bandTermsOf(isLimitLeg(leg), price), scrip: scripOfLeg(leg), side }
  return {
    heading: words(leg.legsymbol, contractOfLeg(leg), leg.legexchangename, side),
    check: checkBand(order, { last: quote?.LTP, close: quote?.ClosePrice }),
  }
}
