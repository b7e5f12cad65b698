import { toastservice } from '@/core/dialogs'
import { Widget } from '@/core/screen'
import type { ScreenerGroupRow } from '@/services/records'
import { isFavourite, readFavourites, toggleFavourite } from '../public/favourites'

/** The star in the header of a screener: whether the group is among the user's favourites. */
export class FavouriteStarComponent extends Widget<{ group: ScreenerGroupRow }> {
  get isFavourite() {
    return isFavourite(this.props.group)
  }

  onCreate() {
    return readFavourites()
  }

  async favUnFavScreeners() {
    const reason = await toggleFavourite(this.props.group).catch(
      () => 'Your favourites could not be changed. Please try again.',
    )
    if (reason) void toastservice.showAtBottom(reason)
  }
}
