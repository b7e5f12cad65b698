/*
 * Builds the holdings list of a client, one row for each ISIN. Net purchases in delivery positions
 * are merged into the stored holdings first, so that a share bought but not yet held gets a row
 * too; net sales are then set against the quantity and the places it lies in. holdingRows gathers
 * these figures by ISIN and holdingRow turns them into the fields of the reply. The added zero
 * holdings go into a local map, not into the ledger.
 */
import type { Client } from '../../accounts/client'
import { isDelivery } from '../../exchange/funds'
import { netQuantity, totalOf, type Holding, type Position } from '../../exchange/ledger'
import { instruments } from '../../market/instruments'

/** `wanted` is an ISIN, or empty for all holdings. */
export function holdingRows({ ledger, holdsPurchases }: Client, wanted: string) {
  const traded = ledger.positions.filter(({ instrument, product }) => isDelivery(instrument, product))
  const held = new Map(ledger.holdings.map((holding) => [holding.instrument.sISINCode, holding]))
  // Without holdsPurchases nothing bought shows in the rows, while sales still count.
  const purchases = holdsPurchases ? traded.filter((position) => netQuantity(position) > 0) : []
  for (const { instrument } of purchases)
    if (!held.has(instrument.sISINCode))
      held.set(instrument.sISINCode, { instrument, quantity: 0, averagePrice: 0 })
  return [...held]
    .filter(([isin]) => !wanted || isin === wanted)
    .map(([isin, holding]) => {
      // Matching by ISIN rather than by token lets a sale on one exchange count against a holding
      // recorded under another.
      const own = (position: Position) => position.instrument.sISINCode === isin
      const sold = traded.filter(own).reduce((sum, position) => sum + Math.max(0, -netQuantity(position)), 0)
      return holdingRow(holding, sold, purchases.filter(own))
    })
}

function holdingRow(holding: Holding, sold: number, purchases: readonly Position[]) {
  const { instrument, quantity, averagePrice, pool = 0, receivable = 0, pledged = 0, suspended } = holding
  const bought = purchases.reduce((sum, position) => sum + netQuantity(position), 0)
  const cost = purchases.reduce((sum, one) => sum + netQuantity(one) * totalOf(one, 'BUY', 0).average, 0)
  // Weighted by quantity: 10 held at 100 and 5 bought at 130 give (1000 + 650) / 15 = 110. With
  // nothing bought the stored price stays, which also avoids 0 / 0 for an empty holding.
  const average = bought ? (averagePrice * quantity + cost) / (quantity + bought) : averagePrice
  const atDepository = quantity - pool - receivable
  // A sale takes the shares at the depository first, then those in the pool.
  const blocked = Math.min(sold, atDepository)
  // Of 10 shares with 3 in the pool and 2 receivable, 5 are at the depository; selling 7 blocks
  // those 5, then 2 of the pool and nothing receivable.
  const poolBlocked = Math.min(sold - blocked, pool)
  const receivableBlocked = Math.min(sold - blocked - poolBlocked, receivable)
  return {
    nMarketSegmentId: instrument.nMarketSegmentId,
    nToken: instrument.nToken,
    sSymbol: instrument.sSymbol,
    // The back office pads its ISINs.
    ISIN: instrument.sISINCode.padEnd(14),
    TOTALFREEQUANTITY: quantity - sold + bought,
    sAllAvailable: quantity - sold,
    nBuyAvgPrice: average.toFixed(2),
    nTodayAvgBuyPrice: bought ? Number((cost / bought).toFixed(2)) : undefined,
    nNormal_MarketAllowed: suspended ? 0 : 1,
    nPreferredMTMMarketSegmentId: instrument.nMarketSegmentId,
    nPreferredMTMToken: instrument.nToken,
    // The same share on other exchanges.
    OtherSegmentTokens: instruments
      .byIsin(instrument.sISINCode)
      .filter(({ nSegmentId }) => nSegmentId !== instrument.nSegmentId)
      .map(({ nMarketSegmentId, nToken }) => `${nMarketSegmentId}:${nToken}`)
      .join(),
    sCurRecvAvailable: bought,
    sCurRecvBlock: 0,
    sCurvRecvFree: bought,
    sCurRecvPledge: 0,
    sRecvAvailable: receivable,
    nTotalRecvBlock: receivableBlocked,
    sRecvFree: receivable - receivableBlocked,
    sRecvPledge: 0,
    sPOOLAvailable: pool,
    nTotalPOOLBlock: poolBlocked,
    sPOOLFree: pool - poolBlocked,
    nPOOLPledgeCollateralQty: 0,
    sDPAvailable: atDepository + pledged,
    nTotalDPBlock: blocked,
    sDPFree: atDepository - blocked,
    nDPPledgeCollateralQty: pledged,
  }
}
