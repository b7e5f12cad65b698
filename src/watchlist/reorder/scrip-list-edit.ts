import type { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { keyOfRow, keyOfScrip, type RowOfScrip } from '@/services/scrips'
import { WatchlistService } from '@/services/watchlists'
import { failed, loading, ready } from '@/ui/components'
import { saveWithProgress, showWatchlists, tryAgain } from '../public/save-progress'
import { rowsOf, sequenceNo, type ScripListRow } from '../shared/list-rows'
import { ListEdit } from './list-edit'
import type { ScripListParams } from './reorder.routes'

const changedText = 'This watchlist has been changed on another device. Please check it and try again.'

/** A watchlist of scrips. */
export class ScripListEdit extends ListEdit<clsScripDetail> {
  readonly unit = 'Scrips'
  readonly question = 'Are you sure you want to delete the selected scrip (s) ?'
  /** With repeated scrips and expired contracts. */
  private scrips: readonly clsScripDetail[] = []

  constructor(private readonly asked: ScripListParams) {
    super(asked.type !== 'REMOVE')
  }

  get name() {
    return this.asked.profile.sWatchListName
  }
  get title() {
    return this.isReorder ? 'Remove & Reorder' : 'Remove'
  }
  get count() {
    return this.scrips.length
  }

  /** Also after a save that failed: somebody may have changed the list meanwhile. */
  async load() {
    const { nWatchListId, sCreatedBy } = this.asked.profile
    this.rows = loading(this.rows)
    try {
      this.scrips = (await WatchlistService.getWatchlistProfileScrip(nWatchListId, sCreatedBy)) ?? []
      this.rows = ready(asArranged(rowsOf(this.scrips), this.all))
    } catch {
      this.rows = failed('The scrips could not be loaded.', this.rows)()
    }
  }

  override async done() {
    if (this.isReorder && g.filterCount) g.pubsub.publish('CLEAR_FILTER')
    await super.done()
  }

  private get version() {
    return g.User.watchlistProfile.get(String(this.asked.profile.nWatchListId))?._version
  }

  protected async save() {
    const { version } = this
    const isStored = await saveWithProgress('2', this.isReorder ? this.submitReorderWatchlist : this.remove, {
      end: '3',
      // A conflict has brought the gateway's copy.
      failure: () => (this.version === version ? tryAgain : changedText),
    })
    if (this.isClosed) return
    if (isStored) showWatchlists()
    else await this.load()
  }

  private remove() {
    const rows = this.marked.map(({ scripDetail }) => rowOf(scripDetail))
    return WatchlistService.deleteWatchlistScrip(this.numbered(rows))
  }

  /**
   * Marked scrips leave the list by not being named, so everything that is to stay must be: also scrips that have no
   * row, because they could not be looked up or were added on another device.
   */
  private async submitReorderWatchlist() {
    const { nWatchListId } = this.asked.profile
    const shown = new Set(this.scrips.map(keyOfScrip))
    const stored = await AppsyncDbService.getWatchListScrips(nWatchListId)
    const rows = [
      ...this.kept.map(({ scripDetail }) => rowOf(scripDetail)),
      ...stored.filter((entry) => !shown.has(keyOfRow(entry))),
    ]
    return WatchlistService.reorderWatchListScrip(nWatchListId, this.numbered(rows), this.marked.length > 0)
  }

  private numbered(rows: readonly RowOfScrip[]) {
    const { nWatchListId, sCreatedBy } = this.asked.profile
    return rows.map(({ nMarketSegmentId, nToken }, at) => ({
      nWatchListId,
      sCreatedBy,
      nMarketSegmentId,
      nToken,
      nSequenceNo: sequenceNo(at, rows),
    }))
  }
}

const rowOf = ({ scripDet }: clsScripDetail) => ({
  nMarketSegmentId: scripDet.MapMktSegId,
  nToken: scripDet.token,
})

/** The rows as they are stored now, with the marks and the order that they had on show. */
function asArranged(stored: readonly ScripListRow[], before: readonly ScripListRow[]) {
  const now = new Map(stored.map((row) => [keyOfScrip(row.scripDetail), row]))
  const known = before.filter((row) => now.delete(keyOfScrip(row.scripDetail)))
  return [...known, ...now.values()]
}
