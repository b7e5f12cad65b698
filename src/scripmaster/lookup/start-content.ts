import type { ScripRow } from '@/core/database'
import { Model } from '@/core/screen'
import { g, type MarketEvent } from '@/core/state'
import { keyOfRow } from '@/services/scrips'
import { asListedNow, readRecent, remember } from '../public/recent-searches'
import { trendingSymbols } from '../public/trending-symbols'

const mostRecent = 10
const mostRecommended = 10

/** A cart takes shares only, and none of the small companies' market. */
const fitsCart = ({ sInstrumentName, sSeries }: ScripRow) =>
  sInstrumentName === 'EQUITIES' && sSeries !== 'SM'

/** What stands there before anything has been typed. */
export class StartContent extends Model {
  recentlySearchedScrip: readonly ScripRow[] = []
  /** There is a stored list, whether or not a cart leaves anything of it. */
  recentlySearched = false
  /** Symbols; one may come twice. */
  trendingScrips: string[] = []
  private latestLoad = 0

  async loadRecentScripts(forCart: boolean) {
    const load = ++this.latestLoad
    const stored = await readRecent()
    const show = (rows: readonly ScripRow[]) => {
      if (load === this.latestLoad)
        this.recentlySearchedScrip = rows.filter((row) => !forCart || fitsCart(row))
    }
    this.recentlySearched = stored !== undefined
    show(stored ?? [])
    void asListedNow(stored ?? []).then(show)
  }

  remember(row: ScripRow) {
    const isSame = (one: ScripRow, other: ScripRow) => keyOfRow(one) === keyOfRow(other)
    return remember(row, { most: mostRecent, isSame })
  }

  /** Once is enough while the screen is open. */
  async getHotpursuitData() {
    if (this.trendingScrips.length) return
    this.trendingScrips = await trendingSymbols()
  }

  /** The events may come while the screen is open. */
  get recoData() {
    const recommended = new Map<string, MarketEvent>()
    for (const event of g.EventList) {
      const key = `${event.mktid}_${event.token}`
      if (event.type === 'Reco' && !recommended.has(key)) recommended.set(key, event)
      if (recommended.size === mostRecommended) break
    }
    return [...recommended.values()]
  }
}
