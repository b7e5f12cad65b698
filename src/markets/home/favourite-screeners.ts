import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { fillFavourites } from '@/screeners/public/favourites'
import { openGroup } from '@/screeners/public/open-group'
import { screenerPermissions } from '@/screeners/public/permissions'
import { offeredGroups } from '@/screeners/public/scan-list'
import type { ScreenerGroupRow } from '@/services/records'
import { failed, loading, ready, type Loaded } from '@/ui/components'

/** The client's favourite screeners; for one with few of them, all that are about prices. */
export class FavouriteScreeners extends Model {
  private groups: Loaded<ScreenerGroupRow[]> = g.User.favouriteScreeners.length
    ? ready(g.User.favouriteScreeners)
    : loading()

  get favScreeners(): Loaded<ScreenerGroupRow[]> {
    const { groups } = this
    return groups.data ? { ...groups, data: offeredGroups(groups.data, screenerPermissions()) } : groups
  }

  async fetchFavScreeners() {
    this.groups = loading(this.groups)
    this.groups = await fillFavourites().then(
      ready,
      failed('The screeners could not be loaded.', this.groups),
    )
  }

  listItemClick(group: ScreenerGroupRow) {
    openGroup(group)
  }
}

/** "FII/DII/MF ACTIVITY" → "FII/ DII / MF ACTIVITY" */
export const groupName = ({ GroupName }: ScreenerGroupRow) =>
  GroupName.replaceAll('/', ' / ').replace(' /', '/')
