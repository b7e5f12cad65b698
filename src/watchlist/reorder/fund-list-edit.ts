/*
 * Turns the marks or the order of the shown fund rows into one change, and has it applied to the
 * stored list. `done` in the base class guards and confirms, then calls `save`. On success the
 * list that comes back becomes the selected one and the watchlist screen opens anew.
 */
import { changeFundList } from '@/account/fund-lists'
import { toastservice } from '@/core/dialogs'
import { safely } from '@/core/screen'
import { g } from '@/core/state'
import type { MFProfileScheme } from '@/services'
import { ready } from '@/ui/components'
import { saveWithProgress, showWatchlists } from '../public/save-progress'
import { ListEdit } from './list-edit'
import type { FundListParams } from './reorder.routes'

const failure = 'Something went wrong, Kindly Delete Scrip Again'

/** Edits a watchlist of mutual funds. */
export class FundListEdit extends ListEdit<MFProfileScheme> {
  readonly unit = 'Schemes'
  readonly question = 'Are you sure you want to delete the selected scheme (s) ?'

  constructor(private readonly asked: FundListParams) {
    super(asked.type !== 'REMOVE')
    this.rows = ready(asked.mfScripList.map((scripDetail) => ({ scripDetail, added: true })))
  }

  get name() {
    return this.asked.profile.profile_name
  }
  get title() {
    return this.isReorder ? 'Reorder' : 'Remove'
  }
  get count() {
    return this.asked.mfScripList.length
  }

  /** The schemes come with the screen's parameters. */
  async load() {}

  protected async save() {
    // Taken before the first wait, to notice a change of session afterwards.
    const { User } = g
    const schemesOf = (rows: typeof this.all) => rows.map(({ scripDetail }) => scripDetail)
    // Only the difference goes out, so funds that were added elsewhere survive.
    const change = this.isReorder ? { order: schemesOf(this.all) } : { removed: schemesOf(this.marked) }
    const send = () => changeFundList(this.asked.profile, change)
    // A reorder shows no progress sheet, so its failure toast has to come from here;
    // `saveWithProgress` shows its own.
    const saved = this.isReorder
      ? await safely('WatchlistRemoveReorderPage', 'saveMFWatchlist', undefined, send)
      : await saveWithProgress('8', send, { end: '7', failure })
    if (User !== g.User) return
    if (!saved) {
      if (this.isReorder) toastservice.showAtBottom(failure)
      return
    }
    // The change is stored by now; only the selection and the navigation are skipped.
    if (this.isClosed) return
    g.userSelectedMFWatchlist = saved
    showWatchlists({ mfSegmentSelected: true, updateScrip: true })
  }
}
