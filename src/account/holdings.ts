import { markRaw } from 'vue'
import type { clsScripDetail, HoldingSummary } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import type { HoldingRow } from '@/services/records'
import { TransactionService } from '@/services/transaction'
import { AccountData } from './account-data'

/** A holding with the app's own id in `nMarketSegmentId` and the gateway's mapped id in `nMapMarketSegmentId`. */
export type OwnHolding = HoldingRow & {
  nMapMarketSegmentId: number
  /** Where the shares lie has been loaded. */
  hasPlaces?: boolean
}

/** Goes by the instrument alone. For orders, `isShare` of `exchange/orders/` also counts whatever is offered for sale. */
export const isEquity = ({ InstrumentName }: clsScripDetail) =>
  InstrumentName.trim().toUpperCase() === 'EQUITIES'

/** The user's holding of a share, on whichever exchange. Futures and options carry the share's ISIN but are not held. */
export const holdingOf = (scrip: clsScripDetail) =>
  isEquity(scrip) ? g.User.HoldingHash.get(scrip.ISIN.trim()) : undefined

type HoldingsReply = Awaited<ReturnType<typeof TransactionService.getHoldingsDataForWatchList>>

/** The rows of a holdings response; undefined unless it reports success. */
const heldRows = ({ status, data }: HoldingsReply) =>
  status === 'Success' || status === 1 ? (data ?? []) : undefined

/** Their quantity is the free one. With the broker's setting only available shares count, and others are left out. */
async function readHoldings(reset: 'true' | 'false') {
  const rows = heldRows(await TransactionService.getHoldingsDataForWatchList(' ', 'HOLDINGS', reset))
  if (!rows) throw new Error('The gateway refused the holdings')
  return markRaw(countedOf(rows).map(withOwnSegment))
}

/** The client's shares. `g.User` has them too, for whoever marks what is held. */
export const holdings = new AccountData<OwnHolding[]>({
  name: 'holdings',
  subjects: ['holdings'],
  request: () => readHoldings('true'),
  cached: () => readHoldings('false'),
  keep(rows) {
    const counted = settings.countsOnlyAvailableHoldings ? rows.map(withAvailableQuantity) : rows
    g.User.Holding = rows
    // A share can come once for each depository account. Its largest row counts: with an empty one, the client could
    // not sell what is held.
    const entries = counted.flatMap(summaries)
    g.User.HoldingHash = new Map(
      entries.toSorted(([, one], [, other]) => one.TOTALFREEQUANTITY - other.TOTALFREEQUANTITY),
    )
    // The watchlist looks their scrips up again when there are none.
    g.User.HoldingScrips = []
  },
  failure: 'Your holdings could not be loaded.',
})

/**
 * Where the shares of one holding lie, as it is now. A share comes once for each depository account: `index` is that of
 * the holding among those of the same share.
 */
export async function readPlaces(ISIN: string, index: number): Promise<HoldingRow | undefined> {
  if (!ISIN) return undefined
  const reply = await TransactionService.getHoldingsDataForWatchList(ISIN, 'ALL', 'true')
  const rows = (heldRows(reply) ?? []).filter((row) => row.ISIN.trim() === ISIN)
  // A single one is shown also when nothing of it is available any more.
  return rows.length > 1 ? countedOf(rows)[index] : rows[index]
}

/** The shares as last read. */
export const heldShares = () => g.User.Holding

/** Reads the holdings if they may have changed. Returns false when that fails; they then stay as they were. */
export const getHoldingsData = async () => g.User.isGuestUser || !!(await holdings.current())

/** A holding whose quantity is unknown stays. */
const isAvailable = ({ sAllAvailable }: HoldingRow) => sAllAvailable === undefined || sAllAvailable > 0
const countedOf = (rows: HoldingRow[]) =>
  settings.countsOnlyAvailableHoldings ? rows.filter(isAvailable) : rows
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
