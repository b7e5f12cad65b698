import { checkmarkCircleOutline, ellipseOutline } from 'ionicons/icons'
import { SpeechService } from '@/core/browser'
import { logError } from '@/core/log'
import { clsScripKey } from '@/core/records'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { Tour } from '@/core/tour'
import { clsTradingMethod } from '@/market'
import { chartedIndex, readIndexStrip, storeIndexStrip } from '@/scrips/public/charted-indices'
import {
  getIndexDetails,
  loadIndexMaster,
  segmentOf,
  type IndexMasterRow,
} from '@/scrips/public/index-master'
import { isScreenCovered, menu } from '@/ui/overlays'
import { back, go } from '@/ui/stack'
import { typingPause } from '../public/find-scrips'

const exchangeOf = (row: IndexMasterRow) => clsTradingMethod.getExchangeName(segmentOf(row))
const idOf = (row: IndexMasterRow) => new clsScripKey(segmentOf(row), row.nToken).toString()

export interface IndexLookupParams {
  /** The exchange whose indices are shown first. */
  exchange?: string
  /** Takes the chosen index. Without it the chart shows the index. */
  onChosen?: (index: IndexMasterRow) => unknown
}

/** Chooses an index, for the chart or for the caller. */
export class IndicelookupPage extends Screen<IndexLookupParams> {
  private indices: IndexMasterRow[] = []
  isLoading = true
  hasFailed = false
  /** Empty until the user chooses one; the indices of all exchanges are shown meanwhile. */
  private chosenExchange = this.params.exchange ?? ''
  showSearchChooseIndices = false
  searchTextChooseIndices = ''
  /** What is looked for, half a second after the last key. */
  private wanted = ''
  private endTyping = () => {}

  readonly tour = new Tour('indicesticker', [{ id: 'btnTicker', text: 'To select exchange' }], {
    canStart: () =>
      this.lifespan.phase === 'shown' &&
      !this.isLoading &&
      !this.showSearchChooseIndices &&
      !isScreenCovered(),
  })

  onCreate() {
    return this.loadIndices()
  }

  onDidEnter() {
    if (this.params.onChosen) this.after(500, this.tour.startUserJourney)
  }

  onWillLeave() {
    this.tour.end()
  }

  async loadIndices() {
    this.isLoading = true
    this.hasFailed = false
    try {
      const allowed = await loadIndexMaster()
      // On the chart a guest is shown them all.
      const rows = g.User.isGuestUser && !this.params.onChosen ? await getIndexDetails() : allowed
      this.indices = [...new Map(rows.map((row) => [idOf(row), row])).values()]
      g.lstIndicesExchange = [...new Set([...g.lstIndicesExchange, ...rows.map(exchangeOf)])].filter(Boolean)
    } catch (error) {
      this.hasFailed = true
      logError('IndicelookupPage', 'loadIndices', error)
    } finally {
      this.isLoading = false
    }
  }

  /** The key closes the search first. */
  onBack() {
    if (this.tour.end()) return true
    const wasOpen = this.showSearchChooseIndices
    this.hideSearchPopupChooseIndices()
    return wasOpen
  }

  get currentExchange() {
    return this.chosenExchange || g.lstIndicesExchange[0] || ''
  }

  get localIndexDetailsList() {
    return this.indices.filter((row) => !this.chosenExchange || exchangeOf(row) === this.chosenExchange)
  }

  get chooseIndicesSearchData() {
    const { wanted } = this
    if (wanted.length < 2) return []
    return this.localIndexDetailsList.filter((row) => row.sIndexDesc.toUpperCase().includes(wanted))
  }

  /** What can be chosen now. */
  get choices() {
    const rows = this.showSearchChooseIndices ? this.chooseIndicesSearchData : this.localIndexDetailsList
    return rows.map((row) => ({ value: idOf(row), text: row.sIndexDesc }))
  }

  get showSegments() {
    return this.chooseIndicesSearchData.length > 0
  }

  get hasNoMatch() {
    return this.wanted.length >= 2 && !this.showSegments
  }

  async selectPopup(tap: Event) {
    const exchanges = g.lstIndicesExchange.map((name) => ({
      text: name,
      value: name,
      icon: name === this.currentExchange ? checkmarkCircleOutline : ellipseOutline,
    }))
    this.chosenExchange = (await menu(tap, exchanges)) ?? this.chosenExchange
  }

  showSearchPopupChooseIndices() {
    this.clearSearchChooseIndices()
    this.showSearchChooseIndices = true
  }

  hideSearchPopupChooseIndices() {
    this.clearSearchChooseIndices()
    this.showSearchChooseIndices = false
  }

  searchChooseIndices() {
    this.endTyping()
    const text = this.searchTextChooseIndices.trim().toUpperCase()
    if (text) this.endTyping = this.after(typingPause, () => (this.wanted = text))
    else this.wanted = ''
  }

  clearSearchChooseIndices() {
    this.searchTextChooseIndices = ''
    this.searchChooseIndices()
  }

  async ShowVoiceModel() {
    this.clearSearchChooseIndices()
    this.searchTextChooseIndices = (await SpeechService.ShowVoiceModel('IndicelookupPage')) ?? ''
    this.searchChooseIndices()
  }

  /** Shows the index on the chart and puts it first beside it; the last one there makes room. */
  async setSelectedIndices(id: string) {
    const chosen = this.indices.find((row) => idOf(row) === id)
    if (!chosen?.sIndexDesc) return
    if (this.params.onChosen) {
      this.params.onChosen(chosen)
      return back()
    }
    g.User.selectedScrip = chartedIndex(chosen)
    g.User.searchScrip = true
    const { indices } = await readIndexStrip()
    if (!indices.some((row) => idOf(row) === id))
      await storeIndexStrip({ indices: [chosen, ...indices.slice(0, -1)], lastselindex: 0 })
    this.clearSearchChooseIndices()
    go('advance-chart-iq')
  }
}
