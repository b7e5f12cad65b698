import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import type { MFProfileScheme } from '@/services'
import { WatchlistService } from '@/services/watchlists'
import { ready } from '@/ui/components'
import { saveWithProgress, showWatchlists, tryAgain } from '../public/save-progress'
import { ListEdit } from './list-edit'
import type { FundListParams } from './reorder.routes'

/** A watchlist of mutual funds. The gateway takes it as a whole. */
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

  /** They have been handed over. */
  async load() {}

  protected async save() {
    const isStored = this.isReorder
      ? await this.send()
      : await saveWithProgress('8', this.send, {
          end: '7',
          failure: 'Something went wrong, Kindly Delete Scrip Again',
        })
    if (!isStored) {
      if (this.isReorder) toastservice.showAtBottom(tryAgain)
      return
    }
    const { profile_id, profile_name } = this.asked.profile
    g.userSelectedMFWatchlist = { profile_id, profile_name }
    if (this.isClosed) g.reloadWatchlist = true
    else showWatchlists({ mfSegmentSelected: true, updateScrip: true })
  }

  /** The schemes that stay take the place of what is stored. */
  private async send() {
    const { profile_id, profile_name } = this.asked.profile
    const { status } = await WatchlistService.createMFProfile({
      profile_id,
      profile_name,
      default_type: 'Y',
      update_type: 'R',
      scheme_list: this.kept.map(({ scripDetail: { exchange_code, scheme_code } }) => ({
        exchange_code,
        scheme_code,
      })),
    })
    return status === 'success'
  }
}
