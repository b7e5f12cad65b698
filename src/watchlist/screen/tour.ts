import { clsConstants } from '@/core/constants'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import type { WatchlistPage } from './watchlist.page'

/** What the screen explains to a newcomer, in this order. Each points at the element with its id. */
const hints = [
  { id: 'btnWatch', text: 'To view scrip details' },
  { id: 'btnWatchlistDrpdwn', text: 'To create and delete watchlist' },
  { id: 'btnWatchlistDontMiss', text: 'List of scrips with events' },
  { id: 'btnWatchlistAdd', text: 'To add scrips in the watchlist' },
]

const name = 'watchlist'

export class WatchlistTour extends Model {
  /** The place of the hint on show. */
  private step?: number

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  get hint() {
    return this.step === undefined
      ? undefined
      : { ...hints[this.step]!, step: this.step + 1, of: hints.length }
  }

  /** It begins at the first row, and not behind something else. */
  private get canBegin() {
    const { lifespan, filterWatchlistScripts, mfSegmentSelected, sheets } = this.page
    const isBare = !sheets.isAnyOpen && !g.isFngStatus
    return lifespan.phase === 'shown' && filterWatchlistScripts.length > 0 && !mfSegmentSelected && isBare
  }

  /** Once per client and phone. */
  async startUserJourney() {
    const key = `${clsConstants.LOCAL_STORAGE_USER_JOURNEY_DEMO}_${g.User.userId}`
    const seen = JSON.parse((await LocalStorageService.getItem<string>(key)) || '[]') as string[]
    if (seen.includes(name) || !this.canBegin) return
    this.step ??= 0
    await LocalStorageService.setObject(key, [...seen, name])
    await LocalStorageService.remove(clsConstants.LOCAL_STORAGE_USER_JOURNEY_DEMO)
  }

  /** The cards of "Don't Miss" are shown while they are spoken of. */
  next() {
    const step = (this.step ?? 0) + 1
    this.end()
    if (step === hints.length) return
    this.step = step
    if (this.hint?.id === 'btnWatchlistDontMiss') this.page.pane.showDetails()
  }

  /** True when it was running. */
  end() {
    if (this.step === undefined) return false
    this.step = undefined
    this.page.pane.close()
    return true
  }
}
