import { ParamService } from '@/core/browser'
import { oneAtATime } from '@/core/one-at-a-time'
import type { WatchlistProfile } from '@/core/records'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { AppsyncDbService } from '@/core/sync'
import { asEntry } from '@/core/sync/watchlist-store'
import { keyOfRow, rowOfKey } from '@/services/scrips'
import { WatchlistService } from '@/services/watchlists'
import { go } from '@/ui/stack'
import { ownLists } from '../create/new-list'
import { saveWithProgress } from '../public/save-progress'
import type { ScripToAdd } from '../public/scrip-to-add'
import { rowsOf } from '../shared/list-rows'
import { unreadable } from '../shared/unread-lists'

/** Adds a scrip to one of the user's lists. Any screen can show it. */
export class WatchlistAddComponent extends Widget<ScripToAdd, { closeEvent: [] }> {
  isOpen = true
  lists: WatchlistProfile[] = []
  private readonly attempt = oneAtATime()

  onCreate() {
    return this.load()
  }

  private async load() {
    this.lists = await ownLists()
  }

  /** Asks the gateway for the lists again. */
  tryAgain() {
    return this.attempt(async () => {
      if (!(await AppsyncDbService.signingCognitoForTradingUser())) return unreadable
      await this.load()
    })
  }

  close() {
    if (!this.isOpen) return
    this.isOpen = false
    this.emit('closeEvent')
  }

  private get row() {
    return rowOfKey(this.props.Scrip)
  }

  isIn({ scrips }: WatchlistProfile) {
    return scrips.some((entry) => keyOfRow(entry) === keyOfRow(this.row))
  }

  addTo(list: WatchlistProfile) {
    return this.attempt(async () => {
      const most = settings.scripsPerWatchlist
      if (this.isIn(list)) return 'Scrip already exist in watchlist.'
      if (await hasAtLeast(list, most)) return `You Cannot add more than ${most} scrip in single profile.`
      const sSettings = JSON.stringify({ scrip_info: this.props.searchText })
      const entry = { ...this.row, nSequenceNo: list.scrips.length + 1, sSettings }
      const isStored = await saveWithProgress('4', () =>
        WatchlistService.addWatchlistScrip(asEntry(list), [entry]),
      )
      // Another device may have changed the lists, or deleted this one.
      if (!isStored) return this.load()
      this.close()
    })
  }

  create() {
    ParamService.scripData = this.props.Scrip
    this.close()
    go('create-watchlist-existing')
  }
}

/** Expired contracts stay in the stored list but are hidden, so they don't count towards the limit. */
async function hasAtLeast({ id, scrips }: WatchlistProfile, count: number) {
  if (scrips.length < count) return false
  const known = await WatchlistService.getWatchlistProfileScrip(id).catch(() => null)
  return !known || rowsOf(known).length >= count
}
