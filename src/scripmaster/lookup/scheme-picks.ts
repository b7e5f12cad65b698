import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { WatchlistService, type ListedScheme, type MFSchemeRow, type MFWatchlistProfile } from '@/services'
import { saveWithProgress, showWatchlists } from '@/watchlist/public/save-progress'
import type { LookupParams } from './lookup-params'
import { refusesPick } from './pick-limit'

const isSame = (one: ListedScheme, other: ListedScheme) =>
  one.scheme_code === other.scheme_code && String(one.exchange_code) === String(other.exchange_code)

/** The funds of a list that is being made or changed. The list is sent whole. */
export class SchemePicks extends Model {
  selecteMFScrips: ListedScheme[]
  private savingData = false

  constructor(private readonly asked: LookupParams) {
    super()
    this.selecteMFScrips = [...(asked.scrips ?? [])]
  }

  private get profile() {
    return this.asked.profile as MFWatchlistProfile | undefined
  }

  get name() {
    return this.asked.name || this.profile?.profile_name || ''
  }

  get count() {
    return this.selecteMFScrips.length
  }

  has(scheme: MFSchemeRow) {
    return this.selecteMFScrips.some((pick) => isSame(pick, scheme))
  }

  addToGlobalMFWatchList(scheme: MFSchemeRow) {
    this.savingData = false
    if (refusesPick(this.has(scheme), this.count)) return
    const { exchange_code, scheme_code } = scheme
    this.selecteMFScrips.push({ exchange_code, scheme_code })
  }

  removeFromMFWatchList(scheme: MFSchemeRow) {
    this.savingData = false
    this.selecteMFScrips = this.selecteMFScrips.filter((pick) => !isSame(pick, scheme))
  }

  async saveMFWatchlist() {
    const isNew = this.asked.type === 'NEW'
    if (this.savingData) return toastservice.showAtBottom('There is no change in Watchlist!')
    if (isNew && !this.count)
      return toastservice.showAtBottom('Add at least one scrip to save your watchlist')
    this.savingData = true
    const failure = `Something went wrong, Kindly ${isNew ? 'Create' : 'Update'} Profile Again`
    const saved = await saveWithProgress(isNew ? '6' : '7', () => this.send(isNew), { failure })
    // What was picked stays there for another try.
    if (!saved) return void (this.savingData = false)
    g.userSelectedMFWatchlist = saved
    showWatchlists({ mfSegmentSelected: true, updateScrip: !isNew })
  }

  /** The stored list, or nothing when it has been refused. */
  private async send(isNew: boolean) {
    const { status, data } = await WatchlistService.createMFProfile({
      profile_id: isNew ? '-1' : this.profile!.profile_id,
      profile_name: this.name,
      scheme_list: this.selecteMFScrips.map(({ exchange_code, scheme_code }) => ({
        exchange_code,
        scheme_code,
      })),
      default_type: 'Y',
      // Only a list whose funds are known may be replaced; to any other the picks are added.
      update_type: !isNew && this.asked.scrips ? 'R' : 'A',
    })
    if (status !== 'success') return undefined
    const [created] = data?.ProfileDetail ?? []
    if (isNew) return created && { profile_id: created.nProfileId, profile_name: created.sProfileName }
    return { ...this.profile! }
  }
}
