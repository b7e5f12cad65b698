import { BrowserService } from '@/core/browser'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import {
  fetchIPOList,
  getCmotIpoDetails,
  issueSource,
  issueToReopen,
  keptIssues,
  type Issue,
  type IssueLists,
} from '@/ipo/public/issues'
import { fetchNFOWatchList, type NewFund } from '@/ipo/public/new-funds'
import { fetchOFSData, type Offer } from '@/scrips/public/offers-for-sale'
import { failed, loading, ready, type Loaded } from '@/ui/components'

/** What a details sheet tells when it is closed. */
interface ClosingMessage {
  closePopUp?: true
  isRefreshIPOOrdBook?: boolean
  isRefreshNFOOrdBook?: boolean
}

/** The public issues, new fund offers and offers for sale on the markets page, and the sheet of one of them. */
export class PublicIssues extends Model {
  private readonly source = issueSource()
  ipoList: Loaded<IssueLists> = loading()
  nfoList: Loaded<NewFund[]> = loading()
  ofsList: Loaded<Offer[]> = loading()
  /** What has been requested, or is there. */
  private readonly begun = new Set<'ipo' | 'nfo' | 'ofs'>()
  private requests = 0

  // The issue or offer whose sheet is open.
  orderDetailsObj?: Issue
  NFOOrderDetailsObj?: NewFund
  OFSOrderDetailsObj?: Offer

  /** The issues, or the client's applications for them, could not be loaded. */
  get hasFailed() {
    const { state, data } = this.ipoList
    return state === 'failed' || (state === 'ready' && !!data.applicationsFailed)
  }

  /** Applications may have been made elsewhere, so the gateway's issues are loaded at each visit. */
  enter() {
    const { ipoOnOff, cmotIpoMode } = this.source
    if (g.IPOOrderConfirm) return this.refresh()
    if (ipoOnOff && !cmotIpoMode) return this.fetchIPOList()
  }

  /** Loads a list when its section is reached for the first time. */
  reach(list: 'ipo' | 'nfo' | 'ofs') {
    if (this.begun.has(list)) return
    if (list === 'ipo') return this.fetchIPOList(keptIssues())
    return list === 'nfo' ? this.fetchNFOWatchList() : this.fetchOFSData()
  }

  async fetchIPOList(kept?: IssueLists) {
    this.begun.add('ipo')
    if (kept) return void (this.ipoList = ready(kept))
    const request = ++this.requests
    this.ipoList = loading(this.ipoList)
    const load = this.source.cmotIpoMode ? getCmotIpoDetails : fetchIPOList
    const issues = await load().then(ready, failed<IssueLists>('The IPOs could not be loaded.', this.ipoList))
    if (request !== this.requests) return
    this.ipoList = issues
    if (issues.state === 'ready') this.orderDetailsObj ??= issueToReopen(issues.data)
  }

  async fetchNFOWatchList() {
    this.begun.add('nfo')
    this.nfoList = loading()
    this.nfoList = await fetchNFOWatchList().then(
      ready,
      failed<NewFund[]>('The new fund offers could not be loaded.'),
    )
  }

  async fetchOFSData() {
    this.begun.add('ofs')
    this.ofsList = loading()
    this.ofsList = await fetchOFSData().then(
      ready,
      failed<Offer[]>('The offers for sale could not be loaded.'),
    )
  }

  /** After a bid, neither its sheet nor the old list may stay: the client would apply a second time. */
  refresh() {
    g.IPOOrderConfirm = false
    this.orderDetailsObj = undefined
    this.ipoList = loading()
    return this.fetchIPOList()
  }

  /** Opens an issue, or the page on which the broker takes applications. */
  showIPODetails(issue: Issue) {
    const { ipo_link_url, openmode } = settings.publicIssues ?? {}
    if (!ipo_link_url) return void (this.orderDetailsObj = issue)
    const mode = [1, 2].includes(Number(openmode)) ? openmode : 0
    BrowserService.openLink('IPO Link', ipo_link_url, { openmode: mode, openmodeios: mode })
  }

  viewNFODetails(fund: NewFund) {
    this.NFOOrderDetailsObj = fund
  }

  ofsScripdetailsShow(offer: Offer) {
    this.OFSOrderDetailsObj = offer
  }

  receiveMessage({ isRefreshIPOOrdBook, isRefreshNFOOrdBook }: ClosingMessage) {
    this.orderDetailsObj = this.NFOOrderDetailsObj = this.OFSOrderDetailsObj = undefined
    if (isRefreshIPOOrdBook) void this.refresh()
    if (isRefreshNFOOrdBook) {
      g.NFOOrderConfirm = false
      void this.fetchNFOWatchList()
    }
  }
}
