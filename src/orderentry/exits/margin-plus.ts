import { clsConstants as c } from '@/core/constants'
import { clsScripKey, type clsScripDetail } from '@/core/records'
import { getProductTypeValue } from '@/exchange/order-codes'
import { scaled } from '@/exchange/orders/prices'
import { productWith } from '@/exchange/orders/products'
import { isShare } from '@/exchange/orders/quantity'
import { clsTradingMethod } from '@/market'
import { given } from '@/market/scrips/contract-parts'
import { nonTransactionService, type MarginPlusScrip } from '@/services'
import { calculateMoneyMode } from './money-mode'
import { marginPlusParamsOf, type MarginPlusParams } from './ranges'

/** What the gateway allows for one listing. */
export interface MarginPlus {
  /** Undefined when it takes neither cover nor bracket orders. */
  params: MarginPlusParams | undefined
  hasBracket: boolean
}

/** Resolves with the underlying's price as it is now, or with 0 when none arrives. */
export type PriceSource = (underlying: clsScripKey) => Promise<number>

const orDash = (part: string) => given(part) || '-'

const scripOf = (scrip: clsScripDetail): MarginPlusScrip => ({
  segment: scrip.scripDet.MapMktSegId,
  token: scrip.scripDet.token,
  instrument: scrip.InstrumentName,
  symbol: scrip.symbol,
  expiry: orDash(scrip.ExpiryDate),
  strike: scaled(scrip, given(scrip.StrikePrice)) || '-',
})

/** Undefined without a price of the underlying. */
async function moneyModeOf(option: clsScripDetail, priceOf: PriceSource) {
  const { status, result } = await nonTransactionService.getMarginPlusParamsForOptions(scripOf(option))
  const asset = result?.[0]?.[0]
  if (!status || !asset) throw new Error('The gateway has named no underlying')
  const { MapMktSegId } = option.scripDet
  const segment = clsTradingMethod.GetMarketSegmentID(clsTradingMethod.getSpotMarketSegmentId(MapMktSegId))
  const token = MapMktSegId === c.C_V_MAPPED_MCX_DERIVATIVES ? asset.nWarningPercent : asset.nAssetToken
  const price = segment > 0 ? await priceOf(new clsScripKey(segment, token)) : 0
  const strikes = result![1].flatMap(({ StrikePrice }) => StrikePrice ?? [])
  return price > 0
    ? calculateMoneyMode(price, Number(option.StrikePrice), option.OptionType, strikes)
    : undefined
}

/**
 * Requests the parameters of bracket orders, and those of cover orders where there are none. Resolves with undefined
 * for an option whose underlying has no price, and rejects when a request fails.
 */
export async function fetchMarginPlusparams(
  scrip: clsScripDetail,
  wantsBracket: boolean,
  priceOf: PriceSource,
): Promise<MarginPlus | undefined> {
  const moneyMode = scrip.InstrumentName.includes('OPT') ? await moneyModeOf(scrip, priceOf) : '-'
  if (moneyMode === undefined) return undefined
  const query = {
    ...scripOf(scrip),
    // NSE also lists shares of the series "NA".
    series: isShare(scrip) ? scrip.Series || '-' : orDash(scrip.Series),
    optionType: orDash(scrip.OptionType),
    moneyMode,
  }
  async function paramsFor(product: string) {
    const productCode = getProductTypeValue(product)
    const { status, result: [row] = [] } = await nonTransactionService.getMarginPlusParams({
      ...query,
      productCode,
    })
    if (!status || row?.nIsMatching === undefined) throw new Error('The gateway has sent no parameters')
    return row.nIsMatching ? marginPlusParamsOf(row, scrip) : undefined
  }
  const bracket = wantsBracket ? await paramsFor(productWith.bracket) : undefined
  return { params: bracket ?? (await paramsFor(productWith.cover)), hasBracket: Boolean(bracket) }
}
