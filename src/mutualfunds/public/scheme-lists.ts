import { addToFundList, readSchemes } from '@/account/fund-lists'
import { ParamService } from '@/core/browser'
import { clsConstants } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { Model, safely } from '@/core/screen'
import { g } from '@/core/state'
import { WatchlistService, type ListedScheme, type MFWatchlistProfile } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { go } from '@/ui/stack'

/** So many funds may be in a list that is filled one by one. */
const most = 10

const failure = 'Something went wrong, Kindly Update Profile Again'

/** Returns why it could not be added, or nothing; rejects on a failure. `noun` is what the screen calls a fund. */
async function addScheme(
  scheme: ListedScheme,
  list: MFWatchlistProfile,
  noun: string,
): Promise<string | undefined> {
  if (!scheme.exchange_code || !scheme.scheme_code) return failure
  const listed = await readSchemes(list)
  if (listed.some(({ scheme_code }) => scheme_code === scheme.scheme_code))
    return `${noun} already exist in watchlist.`
  if (listed.length >= most) return `Cannot add more than ${most} scrip in single profile.`
  await addToFundList(list, scheme)
  return undefined
}

/** The person's lists of funds, and the fund that is to go into one of them. */
export class SchemeLists extends Model {
  profileList: Loaded<MFWatchlistProfile[]> = ready([])
  selectedMFItem?: ListedScheme
  isMFWatchlist = false
  selProfileId: string | number = ''

  constructor(
    private readonly noun: 'Scheme' | 'Scrip',
    private readonly mostLists: () => number,
  ) {
    super()
  }

  get profileCnt() {
    return this.profileList.data?.length ?? 0
  }

  get maxProfileCnt() {
    return this.mostLists()
  }

  async loadProfile() {
    if (g.User.isGuestUser) return
    this.profileList = loading(this.profileList)
    const reply = await WatchlistService.getMFProfileWatchlist().catch(() => undefined)
    this.profileList =
      reply?.status === 'success'
        ? ready(reply.data?.UserDefinedProfiles ?? [])
        : failed('Your watchlists could not be loaded.', this.profileList)()
  }

  openWatchListPopUp(scheme: ListedScheme) {
    this.selectedMFItem = scheme
    this.isMFWatchlist = true
  }

  /** The list is marked while the fund goes into it; meanwhile no other can be chosen. */
  async onProfileSelected(profile: MFWatchlistProfile) {
    const scheme = this.selectedMFItem
    if (!scheme || this.selProfileId !== '') return
    this.selProfileId = profile.profile_id
    const reason = await safely('SchemeLists', 'onProfileSelected', failure, () =>
      addScheme(scheme, profile, this.noun),
    )
    this.selProfileId = ''
    toastservice.showAtBottom(reason ?? `${this.noun}(s) added.`)
    if (reason) return
    if (scheme === this.selectedMFItem) this.isMFWatchlist = false
  }

  createWatchList() {
    this.isMFWatchlist = false
    if (this.profileCnt >= this.maxProfileCnt)
      return toastservice.showAtBottom(' Watchlist limit reached! Try reviewing your watchlists!')
    const { exchange_code, scheme_code } = this.selectedMFItem!
    ParamService.mfScripData = { exchange_code, scheme_code }
    go(clsConstants.C_S_PAGE_ROUTE_CREATE_WATCHLIST_EXISTING, { mfSegmentSelected: true })
  }
}
