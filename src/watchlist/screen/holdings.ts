import { logError } from '@/core/log'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { TransactionService, type HoldingRow } from '@/services'
import { summaries, withOwnSegment, type OwnHolding } from '@/shell/public/holdings'
import type { WatchlistPage } from './watchlist.page'

export const isShare = ({ InstrumentName }: clsScripDetail) =>
  InstrumentName.trim().toUpperCase() === 'EQUITIES'

/** A share has one ISIN on all exchanges; its futures and options are not held. */
const holdingOf = (scrip: clsScripDetail) =>
  isShare(scrip) ? g.User.HoldingHash.get(scrip.ISIN.trim()) : undefined

/** What the client holds: a list of its own, and a line on the rows of every list. */
export class WatchlistHoldings extends Model {
  constructor(private readonly page: WatchlistPage) {
    super()
  }

  /** Usually the login has brought them; one that fails leaves the screen without. */
  async getHoldingsData() {
    const { User } = g
    if (User.isGuestUser || User.Holding.length) return
    try {
      const reply = await TransactionService.getHoldingsDataForWatchList()
      // Somebody else may have logged in, and the login's own request may have been quicker.
      if (User !== g.User || User.Holding.length || !(reply.status === 'Success' || reply.status === 1))
        return
      this.keep(reply.data ?? reply.result ?? [])
    } catch (error) {
      logError('WatchlistPage', 'getHoldingsData', error)
    }
  }

  private keep(received: HoldingRow[]) {
    const { countsOnlyAvailableHoldings: isStrict } = settings
    const rows = (isStrict ? received.filter(isAvailable) : received).map(withOwnSegment)
    g.User.Holding = rows
    g.User.HoldingHash = new Map((isStrict ? rows.map(onlyAvailable) : rows).flatMap(summaries))
    g.userHoldingForWatchlist = true
  }

  applyHoldingToWatchlist() {
    for (const row of this.page.watchListScripts) row.holding = holdingOf(row.scripDetail)
    for (const scrip of g.EventListScrip) markHeld(scrip)
  }
}

const isAvailable = ({ sAllAvailable }: HoldingRow) => Number(sAllAvailable) > 0
const onlyAvailable = (row: OwnHolding) => ({ ...row, TOTALFREEQUANTITY: row.sAllAvailable })

/** For the news screens, which mark what the client holds. */
export function markHeld(scrip: clsScripDetail) {
  scrip.holding = holdingOf(scrip)?.TOTALFREEQUANTITY ?? ''
  return scrip
}
