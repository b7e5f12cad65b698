import type { clsBestFiveResponse } from '@/feed'
import type { DepthLevel, SplitPart } from '@/ui/pieces'

const nothing = Array.from({ length: 5 }, () => ({ price: '-', quantity: '-', orders: '-' }))

/** The five best bids and offers; lines without orders stay, so that the table keeps its place. */
export function depthLevels(depth?: clsBestFiveResponse): { bids: DepthLevel[]; offers: DepthLevel[] } {
  const levels = depth?.BestFiveData ?? []
  if (!levels.length) return { bids: nothing, offers: nothing }
  return {
    bids: levels.map(({ sBid, sBidQty, sBuyers }) => ({
      ...{ price: sBid || '-', quantity: sBidQty || '-', orders: sBuyers || '-' },
    })),
    offers: levels.map(({ sAsk, sAskQty, sSellers }) => ({
      ...{ price: sAsk || '-', quantity: sAskQty || '-', orders: sSellers || '-' },
    })),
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
