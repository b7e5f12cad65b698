import { clsConstants } from '@/core/constants'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { popover } from '@/ui/overlays'
import Hint from './hint.vue'
import type { WatchlistPage } from './watchlist.page'

/** What the screen explains to a newcomer, in this order. Each stands at the element with its id. */
export const hints = [
  { id: 'btnWatch', text: 'To view scrip details' },
  { id: 'btnWatchlistDrpdwn', text: 'To create and delete watchlist' },
  { id: 'btnWatchlistDontMiss', text: 'List of scrips with events' },
  { id: 'btnWatchlistAdd', text: 'To add scrips in the watchlist' },
] as const
export type HintId = (typeof hints)[number]['id']

const name = 'watchlist'

export class WatchlistTour extends Model {
  constructor(private readonly page: WatchlistPage) {
    super()
  }

  /** Once per client and phone. */
  async startUserJourney() {
    const key = `${clsConstants.LOCAL_STORAGE_USER_JOURNEY_DEMO}_${g.User.userId}`
    const seen = JSON.parse((await LocalStorageService.getItem<string>(key)) || '[]') as string[]
    const first = document.getElementById(hints[0].id)
    if (seen.includes(name) || !first || this.page.lifespan.phase !== 'shown') return
    await LocalStorageService.setObject(key, [...seen, name])
    await LocalStorageService.remove(clsConstants.LOCAL_STORAGE_USER_JOURNEY_DEMO)
    first.click()
  }

  /** Explains one thing, and goes on to the next when that is wanted. */
  async explain(tap: Event, id: HintId) {
    const place = hints.findIndex((hint) => hint.id === id)
    const next = hints[place + 1]
    const wantsNext = await popover(tap, Hint, { text: hints[place]!.text, hasNext: !!next }).result
    if (wantsNext && next && this.page.lifespan.phase === 'shown') document.getElementById(next.id)?.click()
  }
}
