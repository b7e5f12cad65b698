/*
 * Keeps the funds picked for a list and saves them. Picks start as a copy of the caller's scrips,
 * so the originals remain for comparison. A new list is created from all picks, while an update
 * sends only what was added and what was un-picked. A successful save puts its result into shared
 * state before the watchlists are shown.
 */
import { changeFundList, FundListCreator, isSameScheme, withoutSchemes } from '@/account/fund-lists'
import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import type { ListedScheme, MFSchemeRow, MFWatchlistProfile } from '@/services'
import { saveWithProgress, showWatchlists } from '@/watchlist/public/save-progress'
import type { LookupParams } from './lookup-params'
import { refusesPick } from './pick-limit'

/** The funds picked for a list that is being created or edited. */
export class SchemePicks extends Model {
  selecteMFScrips: ListedScheme[]
  /**
   * Stays true after a successful save until a pick or un-pick clears it, so it stops a second
   * save while one runs and also means that nothing has changed since.
   */
  private savingData = false
  /** Includes funds that were picked here: a save that seemed to fail may have stored them. */
  private readonly unpicked: ListedScheme[] = []
  private readonly creator = new FundListCreator()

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
    return this.selecteMFScrips.some((pick) => isSameScheme(pick, scheme))
  }

  addToGlobalMFWatchList(scheme: MFSchemeRow) {
    this.savingData = false
    if (refusesPick(this.has(scheme), this.count)) return
    const { exchange_code, scheme_code } = scheme
    this.selecteMFScrips.push({ exchange_code, scheme_code })
  }

  removeFromMFWatchList(scheme: MFSchemeRow) {
    this.savingData = false
    this.selecteMFScrips = withoutSchemes(this.selecteMFScrips, [scheme])
    this.unpicked.push(scheme)
  }

  async saveMFWatchlist() {
    const isNew = this.asked.type === 'NEW'
    if (this.savingData) return toastservice.showAtBottom('There is no change in Watchlist!')
    if (isNew && !this.count)
      return toastservice.showAtBottom('Add at least one scrip to save your watchlist')
    this.savingData = true
    const failure = `Something went wrong, Kindly ${isNew ? 'Create' : 'Update'} Profile Again`
    const saved = await saveWithProgress(isNew ? '6' : '7', () => this.send(isNew), { failure })
    // The picks stay for another try.
    if (!saved) return void (this.savingData = false)
    g.userSelectedMFWatchlist = saved
    showWatchlists({ mfSegmentSelected: true, updateScrip: !isNew })
  }

  private send(isNew: boolean) {
    const picks = this.selecteMFScrips
    if (isNew) return this.creator.create(this.name, picks)
    // Opened with A and B, un-picking B and picking C gives added C and removed B. If B is picked
    // again it is still in unpicked, so the current picks are taken out of the removals.
    return changeFundList(this.profile!, {
      added: withoutSchemes(picks, this.asked.scrips ?? []),
      removed: withoutSchemes(this.unpicked, picks),
    })
  }
}
