import type { clsBestFiveResponse } from '@/feed'
import { priceText, type DepthLevel, type SplitPart } from '@/ui/components'

const nothing = Array.from({ length: 5 }, () => ({ price: '-', quantity: '-', orders: '-' }))
const shown = (text: string | undefined) => priceText(text || '-')

/** The five best bids and offers; lines without orders stay, so that the table keeps its place. */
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
    bids: bids.length ? bids : nothing,
    offers: offers.length ? offers : nothing,
    totalBid: shown(depth?.TotBuyQty),
    totalOffer: shown(depth?.TotSellQty),
  }
}

const quantityOf = (text: string | undefined) => Number(String(text ?? '').replace(/,/g, '')) || 0

/** How the waiting quantity is divided between buyers and sellers; nothing while nobody waits. */
export function sharesOf(depth?: clsBestFiveResponse): SplitPart[] | undefined {
  const [buy, sell] = [quantityOf(depth?.TotBuyQty), quantityOf(depth?.TotSellQty)]
  if (!buy && !sell) return undefined
  const share = (quantity: number) => (quantity / (buy + sell)) * 100
  return [
    { share: share(buy), text: `${share(buy).toFixed(2)}% buy`, look: 'buy' },
    { share: share(sell), text: `${share(sell).toFixed(2)}% sell`, look: 'sell' },
  ]
}
