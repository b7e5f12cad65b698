import { clsConstants } from '@/core/constants'
import { logError } from '@/core/log'
import type { clsScripDetail, HoldingSummary } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import type { HoldingRow } from '@/services/records'
import { TransactionService } from '@/services/transaction'

/** A holding with the app's own id in `nMarketSegmentId` and the gateway's mapped id in `nMapMarketSegmentId`. */
export type OwnHolding = HoldingRow & {
  nMapMarketSegmentId: number
  /** Where the shares lie has been loaded. */
  hasPlaces?: boolean
}

export const isShare = ({ InstrumentName }: clsScripDetail) =>
  InstrumentName.trim().toUpperCase() === 'EQUITIES'

/** The user's holding of a share, on whichever exchange. Futures and options carry the share's ISIN but are not held. */
export const holdingOf = (scrip: clsScripDetail) =>
  isShare(scrip) ? g.User.HoldingHash.get(scrip.ISIN.trim()) : undefined

/** Writes the held quantity ("" for none) into the scrip, for the screens that mark held scrips. */
export function markHeld(scrip: clsScripDetail) {
  scrip.holding = holdingOf(scrip)?.TOTALFREEQUANTITY ?? ''
  return scrip
}

type HoldingsReply = Awaited<ReturnType<typeof TransactionService.getHoldingsDataForWatchList>>

/** The rows of a holdings response; undefined unless it reports success. */
export const heldRows = ({ status, data, result }: HoldingsReply) =>
  status === 'Success' || status === 1 ? (data ?? result ?? []) : undefined

/** The user's trades so far, and how many of them the holdings had when they were requested. */
let trades = 0
let counted = 0
let followsTrades = false

function followTrades() {
  if (followsTrades) return
  followsTrades = true
  g.pubsub.subscribe('ONLINE_TRANS_MESSAGE', ({ MessageType }) => {
    if (MessageType === clsConstants.VEDI_MESSAGETYPE_TRADE) trades++
  })
}

/**
 * Loads the holdings unless they are there already and the user hasn't traded since. Returns false when that fails; the
 * holdings then stay as they were.
 */
export async function getHoldingsData() {
  const { User } = g
  const { Holding } = User
  const tradesBefore = trades
  const isOutdated = counted !== trades
  if (User.isGuestUser || (Holding.length && !isOutdated)) return true
  try {
    const reset = isOutdated ? 'true' : undefined
    const reply = await TransactionService.getHoldingsDataForWatchList(' ', 'HOLDINGS', reset)
    // Another user may have logged in, or another request may have been quicker.
    if (User !== g.User || User.Holding !== Holding) return User === g.User
    const rows = heldRows(reply)
    if (!rows) return false
    storeHoldings(rows)
    counted = tradesBefore
    return true
  } catch (error) {
    logError('Holdings', 'getHoldingsData', error)
    return false
  }
}

/**
 * Replaces `g.User.Holding` and `HoldingHash` with the gateway's rows. With `availableOnly`, the available quantity
 * counts instead of the free one, and holdings with none are left out.
 */
export function storeHoldings(
  received: HoldingRow[],
  { availableOnly = settings.countsOnlyAvailableHoldings } = {},
) {
  followTrades()
  const rows = (availableOnly ? received.filter(isAvailable) : received).map(withOwnSegment)
  g.User.Holding = rows
  g.User.HoldingHash = new Map((availableOnly ? rows.map(withAvailableQuantity) : rows).flatMap(summaries))
  g.userHoldingForWatchlist = true
}

/** A holding whose quantity is unknown stays. */
const isAvailable = ({ sAllAvailable }: HoldingRow) => sAllAvailable === undefined || sAllAvailable > 0
const withAvailableQuantity = (row: OwnHolding) => ({ ...row, TOTALFREEQUANTITY: row.sAllAvailable })

/** A share that is not listed can come without a symbol. */
function withOwnSegment(row: HoldingRow): OwnHolding {
  const ISIN = row.ISIN.trim()
  return {
    ...row,
    nMapMarketSegmentId: row.nMarketSegmentId,
    nMarketSegmentId: clsTradingMethod.GetMarketSegmentID(row.nMarketSegmentId),
    sSymbol: row.sSymbol || ISIN,
    ISIN,
  }
}

/** A holding's entries in `HoldingHash`: by segment and token, and by ISIN. */
function summaries(row: OwnHolding): [key: string, summary: HoldingSummary][] {
  const { nMarketSegmentId, nMapMarketSegmentId, nToken, ISIN, TOTALFREEQUANTITY } = row
  if (TOTALFREEQUANTITY === undefined) return []
  const price = Number(row.nBuyAvgPrice ?? 0)
  const summary: HoldingSummary = {
    nMarketSegmentId,
    nMapMarketSegmentId,
    nToken,
    ISIN,
    TOTALFREEQUANTITY,
    nBuyAvgPrice: price,
    // Shares are whole numbers; a fraction is a rounding error of the back office.
    InvestedValue: (price * Math.trunc(TOTALFREEQUANTITY)).toFixed(2),
  }
  return [`${nMarketSegmentId}_${nToken}`, ISIN].filter(Boolean).map((key) => [key, summary])
}
