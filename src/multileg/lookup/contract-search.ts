import { SpeechService } from '@/core/browser'
import type { ScripRow } from '@/core/database'
import { Widget } from '@/core/screen'
import { quotesOf } from '@/feed'
import { isSearchable, typingPause } from '@/scripmaster/public/find-scrips'
import { contractList } from '@/scripmaster/public/hit-list'
import { feedKeyOf } from '@/services/scrips'
import type { Paged } from '@/ui/components'
import type { ContractKind } from './contract-kinds'

/** The search among one exchange's futures or options. */
export class ContractSearch extends Widget<{ exchange: string }> {
  readonly quotes = quotesOf(this, { fullLtp: true })
  searchText = ''
  scripdetails: ContractKind = 'FUT'
  /** The results of the latest search. A late response to an earlier one fills a list that is no longer shown. */
  lookupData?: Paged<ScripRow>
  /** A search for the text in the box has returned: the kind switch, the add buttons and "Clear" are shown. */
  futureOption = false
  private searchTextEntered = ''
  private endTyping = () => {}

  onCreate() {
    this.observe(
      () => this.lookupData?.shown,
      (rows = []) => this.quotes.want('touchline', rows.map(feedKeyOf)),
    )
  }

  /** A response is awaited. */
  get disableTab() {
    return Boolean(this.lookupData?.isLoading)
  }

  search() {
    this.endTyping()
    const text = this.searchText.trim().toUpperCase()
    if (this.searchText) this.endTyping = this.after(typingPause, () => this.getValues(text))
    else this.futureOption = false
  }

  async getValues(text: string) {
    if (!isSearchable(text)) return this.forgetResults()
    this.searchTextEntered = text
    this.lookupData = contractList(text, this.props.exchange, this.scripdetails)
    const list = this.lookupData
    await list.load()
    if (list === this.lookupData && this.searchText) this.futureOption = true
  }

  async segmentChanged(kind: ContractKind) {
    this.scripdetails = kind
    await this.getValues(this.searchTextEntered)
  }

  clearSearch() {
    if (this.disableTab) return
    this.endTyping()
    this.searchText = ''
    this.forgetResults()
  }

  private forgetResults() {
    this.searchTextEntered = ''
    this.scripdetails = 'FUT'
    this.futureOption = false
    this.lookupData = undefined
  }

  async ShowVoiceModel() {
    this.searchVoiceText('')
    const heard = await SpeechService.ShowVoiceModel('MultilegLookupPage')
    if (heard) this.searchVoiceText(heard)
  }

  searchVoiceText(heard: string) {
    this.searchText = heard.trim().toUpperCase()
    this.search()
  }
}
