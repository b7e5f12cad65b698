import { ParamService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import type { clsScripKey, WatchlistProfile } from '@/core/records'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { WatchlistService } from '@/services/watchlists'
import { go } from '@/ui/stack'
import { createWatchlist } from '../create/create.routes'
import { saveWithProgress } from '../progress'

/** Puts a scrip into one of the client's lists, from wherever it is looked at. */
export class WatchlistAddComponent extends Widget<{ Scrip: clsScripKey }, { closeEvent: [] }> {
  isOpen = true
  lists: WatchlistProfile[] = []
  private isCreating = false

  async onCreate() {
    this.lists = (await WatchlistService.getWatchlistProfile().catch(() => undefined)) ?? []
  }

  /** Its host may take it away without a word; the next one to make a list must not find this scrip. */
  onDestroy() {
    if (!this.isCreating) ParamService.scripData = undefined
  }

  close() {
    this.isOpen = false
    this.emit('closeEvent')
  }

  async addTo(list: WatchlistProfile) {
    const { MapMktSegId, token } = this.props.Scrip
    const isThere = list.scrips.some(
      ({ nMarketSegmentId, nToken }) => `${nMarketSegmentId}_${nToken}` === `${MapMktSegId}_${token}`,
    )
    const most = settings.scripsPerWatchlist
    if (isThere) return toastservice.showAtBottom('Scrip already exist in watchlist.')
    if (list.scrips.length >= most)
      return toastservice.showAtBottom(`You Cannot add more than ${most} scrip in single profile.`)
    const entry = {
      ...{ nMarketSegmentId: MapMktSegId, nToken: token, nSequenceNo: list.scrips.length + 1 },
      sSettings: ParamService.sSettings ?? null,
    }
    const profile = { ...list, nWatchListId: list.id, sCreatedBy: list.sUserId, nTenantId: list.sTenantId }
    if (!(await saveWithProgress('4', () => WatchlistService.addWatchlistScrip(profile, [entry])))) return
    g.reloadWatchlist = true
    this.close()
  }

  create() {
    this.isCreating = true
    ParamService.scripData = this.props.Scrip
    this.close()
    go(createWatchlist)
  }
}
