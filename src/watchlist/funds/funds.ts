import { fundHoldings, heldFunds } from '@/account/fund-holdings'
import { deleteFundList, fundListChanges, readLists, readSchemes } from '@/account/fund-lists'
import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type { MFProfileScheme, MFWatchlistProfile } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { go, whileInFront } from '@/ui/stack'
import { saveWithProgress, tryAgain } from '../public/save-progress'
import type { WatchlistPage } from '../screen/watchlist.page'
import { tellOfNewDefault } from '../shared/default-list-toast'
import { readDefaultFundList, saveDefaultFundList } from './default-fund-list'
import { FundFilter } from './fund-filter'
import { FundOverlay } from './fund-overlay'
import { FundReturns } from './fund-returns'
import { asRow } from './fund-rows'

type Id = MFWatchlistProfile['profile_id']
const isSame = (a: Id | null | undefined, b: Id | null | undefined) => a != null && String(a) === String(b)
const say = (message: string) => toastservice.showAtBottom(message)

/** The lists of mutual funds on the watchlist screen. They live on the gateway, which calls them profiles. */
export class WatchlistFunds extends Model {
  /** The user's own lists, then the system lists. */
  mfProfileList: MFWatchlistProfile[] = []
  /** The shown list. */
  selMFProfile?: MFWatchlistProfile
  defaultMFWatchListID?: Id
  /** Always the schemes of the shown list and never of another, because edits save them under its id. */
  schemes: Loaded<MFProfileScheme[]> = loading()
  /** Counts the loads of each kind, so that a late result of an earlier one is dropped. */
  private readonly latest = { lists: 0, schemes: 0 }
  private areListsMissing = false
  /** The changes that the shown lists know of. */
  private seen?: number

  readonly returns = new FundReturns()
  readonly filter = new FundFilter()
  readonly overlay = new FundOverlay(this)

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  get selMFProfileName() {
    return this.selMFProfile?.profile_name ?? ''
  }
  /** The number of the user's own lists. */
  get mfProfileCnt() {
    return this.mfProfileList.filter((list) => !isSystem(list)).length
  }
  get maxMFProfileCnt() {
    return settings.fundWatchlists
  }
  /** All schemes of the list, with the user's holdings. */
  get userProfileDetailsData() {
    return (this.schemes.data ?? []).map((scheme) => asRow(scheme, heldFunds()))
  }
  /** The rows after filter and sort. */
  get mfTemporaryArrayData() {
    return this.filter.rowsOf(this.userProfileDetailsData)
  }

  get isInView() {
    return this.page.mfSegmentSelected && this.page.lifespan.phase === 'shown'
  }
  private get isGone() {
    return this.page.lifespan.phase === 'gone'
  }

  isSelected(list: MFWatchlistProfile) {
    return isSame(list.profile_id, this.selMFProfile?.profile_id)
  }
  isDefault(list: MFWatchlistProfile) {
    return isSame(list.profile_id, this.defaultMFWatchListID)
  }

  // Loading

  /** Reloads the lists, and the schemes of the chosen one. */
  async loadMFProfileList() {
    const load = ++this.latest.lists
    this.seen = fundListChanges()
    this.schemes = loading(this.schemes)
    const lists = await readLists().catch(() => undefined)
    const saved = await readDefaultFundList()
    if (load !== this.latest.lists || this.isGone) return
    this.areListsMissing = !lists
    if (!lists) {
      this.schemes = failed('The lists of funds could not be loaded.', this.schemes)()
      return
    }
    this.mfProfileList = lists
    const find = (id: Id | null | undefined) => lists.find(({ profile_id }) => isSame(profile_id, id))
    const first = find(saved) ?? lists.find(({ is_default }) => is_default === 'Y') ?? lists[0]
    this.defaultMFWatchListID = first?.profile_id
    const chosen = g.userSelectedMFWatchlist && find(g.userSelectedMFWatchlist.profile_id as Id)
    await this.show(chosen || first)
  }

  /** Reloads the lists if this app has changed one since they were read. */
  async catchUp() {
    if (this.seen !== undefined && this.seen !== fundListChanges()) await this.loadMFProfileList()
  }

  /** A tap in the list selector. */
  async onMFProfileChange(list: MFWatchlistProfile) {
    this.page.sheets.showWatchListSelection = false
    if (!this.isSelected(list) || this.schemes.state === 'failed') await this.show(list)
  }

  private async show(list: MFWatchlistProfile | undefined) {
    if (!list || !this.isSelected(list)) this.schemes = loading()
    this.selMFProfile = list
    this.filter.clear()
    if (list) {
      g.userSelectedMFWatchlist = list
      await this.loadSchemes(list)
    } else {
      this.latest.schemes++
      this.schemes = ready([])
    }
  }

  private async loadSchemes(list: MFWatchlistProfile) {
    const load = ++this.latest.schemes
    this.schemes = loading(this.schemes)
    const schemes = await readSchemes(list).catch(() => undefined)
    if (load !== this.latest.schemes) return
    this.schemes = schemes
      ? ready(schemes)
      : failed('The schemes of this list could not be loaded.', this.schemes)()
  }

  /** Pull to refresh, and "Try again" after a failure. Sort and filter stay. */
  async reload() {
    if (!this.selMFProfile || this.areListsMissing) return this.loadMFProfileList()
    await this.loadSchemes(this.selMFProfile)
    const { state, data } = this.schemes
    if (state === 'loading' || (state === 'ready' && data.length)) return
    // Another device may have deleted the list: the gateway then refuses it, or has no schemes for it.
    const lists = await readLists().catch(() => undefined)
    if (lists && !lists.some(this.isSelected)) await this.loadMFProfileList()
  }

  loadMFPortfolio() {
    return fundHoldings.current()
  }

  /** Loads the returns of the visible schemes. */
  follow(schemeCodes: readonly (string | number)[]) {
    const seen = this.userProfileDetailsData.filter(({ scheme_code }) => schemeCodes.includes(scheme_code))
    return this.returns.load(seen.map(({ text_scheme_code }) => text_scheme_code))
  }

  // Changing a list's schemes

  addMFScripToWatchlist() {
    return this.change('You cannot add scrips to system derived watchlists', (profile, schemes) => {
      const scrips = schemes.map(({ scheme_code, exchange_code }) => ({ scheme_code, exchange_code }))
      go('lookup', { profile, type: 'UPDATE', mfSegmentSelected: true, scrips })
    })
  }

  removeMFScripFromWatchlist() {
    return this.change('Cannot remove scrip from system profile.', (profile, mfScripList) =>
      go('watchlist-remove-reorder', { profile, mfScripList, type: 'REMOVE', mfSegmentSelected: true }),
    )
  }

  reOrderMFScrip() {
    return this.change('Cannot reorder scrip of system profile.', (profile, mfScripList) =>
      go('watchlist-remove-reorder', { profile, mfScripList, type: 'REORDER', mfSegmentSelected: true }),
    )
  }

  /** Re-reads the list first, so that the next screen shows what another device has changed. */
  private async change(
    refusal: string,
    open: (list: MFWatchlistProfile, schemes: readonly MFProfileScheme[]) => void,
  ) {
    const list = this.selMFProfile
    if (!list) return say('Invalid Profile.')
    if (isSystem(list)) return say(refusal)
    const isInFront = whileInFront()
    await this.loadSchemes(list)
    // Still loading means that a second tap has started its own load and will open the screen.
    if (!this.isSelected(list) || !this.isInView || !isInFront() || this.schemes.state === 'loading') return
    if (this.schemes.state === 'failed') return say(tryAgain)
    this.page.sheets.showContext = false
    open(list, this.schemes.data)
  }

  // Creating, marking and deleting lists

  createMFWatchList() {
    this.page.sheets.showWatchListSelection = this.page.sheets.showContext = false
    go('create-watchlist-existing', { mfSegmentSelected: true })
  }

  async saveDefaultMFProfile(list = this.selMFProfile) {
    if (!list) return
    const saved = await readDefaultFundList()
    if (isSame(saved, list.profile_id)) return say('Atleast 1 default profile required.')
    const before = this.defaultMFWatchListID
    this.defaultMFWatchListID = list.profile_id
    await saveDefaultFundList(list.profile_id)
    tellOfNewDefault(() => {
      this.defaultMFWatchListID = before
      return saveDefaultFundList(saved)
    })
    this.page.sheets.showContext = false
    await this.onMFProfileChange(list)
  }

  /** Deletes the shown list. */
  deleteMFWatchlist() {
    if (this.selMFProfile) return this.deleteMFProfile(this.selMFProfile)
    say('Invalid Profile.')
  }

  async deleteMFProfile(list: MFWatchlistProfile) {
    if (this.isDefault(list)) return say('Cannot delete default watchlist.')
    const question = `Are you sure you want to delete watchlist '${list.profile_name}' ?`
    if (await askToGoOn('Watchlist', question, ['Confirm', 'Cancel'])) await this.remove(list)
  }

  private async remove(list: MFWatchlistProfile) {
    this.page.sheets.showContext = this.page.sheets.showWatchListSelection = false
    await saveWithProgress('3', () => deleteFundList(list))
    await this.catchUp()
  }

  // The sheet for sort and filter belongs to the screen

  get isMFFilterApplied() {
    return this.filter.isMFFilterApplied
  }

  mfGoBack() {
    this.filter.apply()
    this.page.sheets.closeOrderFiltePopup()
  }

  clearMFFilter() {
    this.filter.clear()
    this.page.sheets.closeOrderFiltePopup()
  }
}

const isSystem = (list: MFWatchlistProfile) => list.is_system_profile === 'Y'
