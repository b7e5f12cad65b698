import { SqliteService } from '@/core/database'
import { g } from '@/core/state'
import { dropList, replaceList } from '@/core/sync/watchlist-store'
import { WatchlistService } from '@/services'

/** Takes a list as the gateway has it now. It rejects when there is no answer, and only a plain one says "gone". */
export async function takeNewer(id: string): Promise<'same' | 'changed' | 'gone'> {
  const { User } = g
  const { status, data } = await WatchlistService.getWatchlistByWatchlistId(id)
  if (User !== g.User) return 'same'
  if (status !== 'success') throw new Error(`The gateway answers "${String(status)}"`)
  if (!data) {
    dropList(id)
    void SqliteService.deleteItem('watchlist', id, 'deleteUserWatchlist')
    return 'gone'
  }
  if (data._version === User.watchlistProfile.get(id)?._version) return 'same'
  replaceList(data)
  // Any time but 0 leaves the other lists in the phone's database alone.
  void SqliteService.insertItems('watchlist', [data], 'deleteUserWatchlist', data._lastChangedAt || 1)
  return 'changed'
}
