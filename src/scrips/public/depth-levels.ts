import type { clsBestFiveResponse, clsTouchlineResponse } from '@/feed'
import { priceText, type DepthLevel, type SplitPart } from '@/ui/components'

const emptyLevels = Array.from({ length: 5 }, () => ({ price: '-', quantity: '-', orders: '-' }))
const shown = (text: string | undefined) => priceText(text || '-')

/** The five best bids and offers. Empty levels show dashes, so the table keeps its height. */
export function depthTable(depth?: clsBestFiveResponse) {
  const levels = depth?.BestFiveData ?? []
  const bids: DepthLevel[] = levels.map(({ sBid, sBidQty, sBuyers }) => ({
    price: shown(sBid),
    quantity: shown(sBidQty),
    orders: shown(sBuyers),
  }))
  const offers: DepthLevel[] = levels.map(({ sAsk, sAskQty, sSellers }) => ({
    price: shown(sAsk),
    quantity: shown(sAskQty),
    orders: shown(sSellers),
  }))
  return {
    bids: bids.length ? bids : emptyLevels,
    offers: offers.length ? offers : emptyLevels,
    totalBid: shown(depth?.TotBuyQty),
    totalOffer: shown(depth?.TotSellQty),
  }
}

const quantityOf = (text: string | undefined) => Number(String(text ?? '').replace(/,/g, '')) || 0

/** The buyers' and sellers' shares of the total open quantity. Undefined when there are no open orders. */
export function sharesOf(depth?: clsBestFiveResponse): SplitPart[] | undefined {
  const [buy, sell] = [quantityOf(depth?.TotBuyQty), quantityOf(depth?.TotSellQty)]
  if (!buy && !sell) return undefined
  const share = (quantity: number) => (quantity / (buy + sell)) * 100
  return [
    { share: share(buy), text: `${share(buy).toFixed(2)}% buy`, look: 'buy' },
    { share: share(sell), text: `${share(sell).toFixed(2)}% sell`, look: 'sell' },
  ]
}

const textOf = (value: string | number) => (Number(value) ? String(value) : '')

/** Guests, and indices, have no market depth. Their touchline stands in for it, with what it tells. */
export const depthOfTouchline = (quote: clsTouchlineResponse): clsBestFiveResponse => ({
  Scrip: quote.Scrip,
  LTP: quote.LTP,
  OpenPrc: textOf(quote.OpenPrice),
  HighPrc: textOf(quote.HighPrice),
  LowPrc: textOf(quote.LowPrice),
  ClosePrc: textOf(quote.ClosePrice),
  Volume: textOf(quote.Volume),
  ATPPrc: textOf(quote.ATP),
  LTQ: textOf(quote.LTQ),
  LTT: quote.LTT,
  LUT: quote.LUT,
  YrHighPrc: textOf(quote.LifeTimeHigh),
  YrLowPrc: textOf(quote.LifeTimeLow),
  DPR: quote.DPR,
  TER: quote.TER,
  OI: quote.OpenInt,
  PercOpenInt: quote.PercOpenInt,
  BestFiveData: [],
  PriceFormat: quote.PriceFormat,
})
