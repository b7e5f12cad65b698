import { AnalyticsService } from '@/core/log'
import { oneAtATime } from '@/core/one-at-a-time'
import { Screen } from '@/core/screen'
import { go } from '@/ui/stack'
import { isFull, limitReached, ownLists, plain, refusalOfName } from './new-list'
import { readyMadeLists, type GlobalWatchlistCard } from './ready-made-lists'

/** Lets a user without a watchlist review and copy one of the broker's, or create a new one. */
export class CreateWatchListPage extends Screen {
  profileName = ''
  profileList: GlobalWatchlistCard[] = []
  private readonly attempt = oneAtATime()

  onCreate() {
    AnalyticsService.setVisitedScreen('CREATE WATCHLIST', 'CREATE_WATCHLIST')
    void this.getGlobalWatchlist(3)
  }

  /** While the first sync still runs, the lists may need a moment. */
  async getGlobalWatchlist(retries: number) {
    this.profileList = await readyMadeLists()
    if (!this.profileList.length && retries) this.after(500, () => this.getGlobalWatchlist(retries - 1))
  }

  copyWatchlist(profile: GlobalWatchlistCard) {
    return this.attempt(async () => {
      if (isFull(await ownLists())) return ` ${limitReached}`
      go('create-watch-list-global', { profile })
    })
  }

  AddScripFromLookUp() {
    return this.attempt(async () => {
      const name = plain(this.profileName)
      if (!name) return 'Name is required to create the watchlist'
      const reason = refusalOfName(name, await ownLists())
      if (reason) return reason
      go('lookup', { name, type: 'NEW' })
    })
  }
}
