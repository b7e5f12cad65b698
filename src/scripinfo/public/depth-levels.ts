import type { clsBestFiveResponse } from '@/feed'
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
