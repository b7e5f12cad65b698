import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import type { clsBestFiveResponse } from '@/feed'
import type { Numeric } from '@/market/figures/numbers'
import { contractValueFactor } from '@/market/positions/mark-to-market'
import { priceText } from '@/ui/components'

const amountOf = (text: Numeric | undefined) => Number(String(text ?? '').replaceAll(',', '')) || 0

/** 12500000 → "1.25 Cr", 250000 → "2.50 L"; "-" for none. */
function numbertoString(value: number) {
  if (!value) return '-'
  if (value >= 1e7) return `${priceText((value / 1e7).toFixed(2))} Cr`
  return value >= 1e5 ? `${(value / 1e5).toFixed(2)} L` : String(Number(value.toFixed(2)))
}

/** "-" until both are known. */
export const marketCapOf = (issuedCapital: string | undefined, closePrice: string | undefined) =>
  numbertoString(amountOf(issuedCapital) * amountOf(closePrice))

/** The day's volume in a quote, from a lakh on shortened: 45200 → "45,200", 798000 → "7.98 L"; "-" before the first trade. */
export const volumeText = (volume: Numeric | undefined) => priceText(numbertoString(amountOf(volume)))

const quotedPerUnit: number[] = [c.C_V_MCX_DERIVATIVES, c.C_V_NCDEX_DERIVATIVES]

/** The day's turnover. Commodities are quoted for another amount than their volume counts. */
function tradedValueOf(scrip: clsScripDetail, depth?: clsBestFiveResponse) {
  const { MktSegId, MapMktSegId } = scrip.scripDet
  const terms = {
    market_lot: scrip.MarketLot,
    gen_num: scrip.genNumerator,
    gen_den: scrip.genDenominator,
    price_num: scrip.priceNumerator,
    price_den: scrip.priceDenominator,
  }
  const factor = quotedPerUnit.includes(MktSegId)
    ? scrip.MarketLot && contractValueFactor(terms, MapMktSegId)
    : 1
  const value = amountOf(depth?.Volume) * amountOf(depth?.ATPPrc) * factor
  return value ? priceText(CommonMethods.kFormatter(value)) : '-'
}

const figure = (text: string | undefined) => priceText(text || '-')
/** The market depth writes "09:15:03 2025-06-27", a touchline "2025-06-27 091503". */
const timeOf = (stamp = '') => /(\d\d):?(\d\d):?(\d\d)/.exec(stamp)?.slice(1).join(':') ?? '-'

/** Before the first trade the feed sends zeros for the prices of the day. A spread may really trade at zero. */
const dayPrice = (text: string | undefined, depth?: clsBestFiveResponse) =>
  figure(amountOf(text) || amountOf(depth?.Volume) ? text : '')

/** The statistics of a depth record as texts; a dash for each that is missing. */
export const keyStatisticsOf = (scrip: clsScripDetail, depth?: clsBestFiveResponse) => ({
  /** The previous close until the first trade. */
  LTP: figure(amountOf(depth?.LTP) ? depth?.LTP : depth?.ClosePrc),
  openPrice: dayPrice(depth?.OpenPrc, depth),
  closePrice: figure(depth?.ClosePrc),
  DPR: figure(depth?.DPR),
  lowPrice: dayPrice(depth?.LowPrc, depth),
  highPrice: dayPrice(depth?.HighPrc, depth),
  lifeTimeLowPrice: figure(depth?.YrLowPrc),
  lifeTimeHighPrice: figure(depth?.YrHighPrc),
  ATP: dayPrice(depth?.ATPPrc, depth),
  Value: tradedValueOf(scrip, depth),
  /** In full; a quote shows `volumeText`. */
  Volume: figure(depth?.Volume),
  LTQ: figure(depth?.LTQ),
  LTT: timeOf(depth?.LTT),
  LUT: timeOf(depth?.LUT),
  OI: figure(depth?.OI),
})
