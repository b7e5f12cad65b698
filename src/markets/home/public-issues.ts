import { keepFresh } from '@/account/changes'
import { BrowserService } from '@/core/browser'
import { Model, type Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { issueSource, type Issue } from '@/ipo/public/issues'
import { fetchNFOWatchList, todaysNewFunds, type NewFund } from '@/ipo/public/new-funds'
import { ShownIssues } from '@/ipo/public/shown-issues'
import { fetchOFSData, type Offer } from '@/scrips/public/offers-for-sale'
import { failed, loading, ready, type Loaded } from '@/ui/components'

/** What a details sheet tells when it is closed. */
interface ClosingMessage {
  closePopUp?: true
  isRefreshNFOOrdBook?: boolean
}

/** The public issues, new fund offers and offers for sale on the markets page, and the sheet of one of them. */
export class PublicIssues extends Model {
  readonly ipo: ShownIssues
  nfoList: Loaded<NewFund[]> = loading()
  ofsList: Loaded<Offer[]> = loading()
  /** What has been requested, or is there. */
  private readonly begun = new Set<'ipo' | 'nfo' | 'ofs'>()

  // The offer whose sheet is open.
  NFOOrderDetailsObj?: NewFund
  OFSOrderDetailsObj?: Offer

  /** Offers open and close overnight. */
  private readonly renewOffers: () => Promise<void>

  constructor(owner: Pick<Screen, 'lifespan'>) {
    super()
    this.ipo = new ShownIssues(owner)
    this.renewOffers = keepFresh(owner, () => ['day'], this.loadTodaysOffers)
  }

  /** The issues, or the client's applications for them, could not be loaded. */
  get hasFailed() {
    const { state, data } = this.ipo.lists
    return state === 'failed' || (state === 'ready' && !!data.applicationsFailed)
  }

  /** Applications may have been made elsewhere, so the gateway's issues are loaded at each visit. */
  enter() {
    void this.renewOffers()
    const { ipoOnOff, cmotIpoMode } = issueSource()
    if (!ipoOnOff || cmotIpoMode) return
    this.begun.add('ipo')
    return this.ipo.enter()
  }

  /** Loads a list when its section is reached for the first time. */
  reach(list: 'ipo' | 'nfo' | 'ofs') {
    if (this.begun.has(list)) return
    this.begun.add(list)
    if (list === 'ipo') return this.ipo.load()
    return list === 'nfo' ? this.fetchNFOWatchList() : this.fetchOFSData()
  }

  fetchNFOWatchList() {
    return this.showNewFunds(fetchNFOWatchList())
  }

  private async showNewFunds(reading: Promise<NewFund[]>) {
    this.nfoList = loading(this.nfoList)
    this.nfoList = await reading.then(
      ready,
      failed<NewFund[]>('The new fund offers could not be loaded.', this.nfoList),
    )
  }

  async fetchOFSData() {
    this.ofsList = loading(this.ofsList)
    this.ofsList = await fetchOFSData(this.ofsList.data).then(
      ready,
      failed<Offer[]>('The offers for sale could not be loaded.', this.ofsList),
    )
  }

  private async loadTodaysOffers() {
    const { begun } = this
    await Promise.all([
      begun.has('nfo') && this.showNewFunds(todaysNewFunds()),
      begun.has('ofs') && this.fetchOFSData(),
    ])
  }

  /** Opens an issue, or the page on which the broker takes applications. */
  showIPODetails(issue: Issue) {
    const { ipo_link_url, openmode } = settings.publicIssues ?? {}
    if (!ipo_link_url) return this.ipo.showDetails(issue)
    const mode = [1, 2].includes(Number(openmode)) ? openmode : 0
    BrowserService.openLink('IPO Link', ipo_link_url, { openmode: mode, openmodeios: mode })
  }

  viewNFODetails(fund: NewFund) {
    this.NFOOrderDetailsObj = fund
  }

  ofsScripdetailsShow(offer: Offer) {
    this.OFSOrderDetailsObj = offer
  }

  receiveMessage({ isRefreshNFOOrdBook }: ClosingMessage) {
    this.NFOOrderDetailsObj = this.OFSOrderDetailsObj = undefined
    if (isRefreshNFOOrdBook) void this.fetchNFOWatchList()
  }
}
