import { clsConstants as c } from '@/core/constants'
import { AnalyticsService } from '@/core/log'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { LocalStorageService } from '@/core/storage'
import { readRecord, type LandingPagePreference } from '../session'

const allLandingPageRoutes: readonly LandingPagePreference[] = [
  { pageId: 1, pageRoute: 'Watchlist' },
  { pageId: 2, pageRoute: 'Market' },
  { pageId: 3, pageRoute: 'Orders' },
  { pageId: 4, pageRoute: 'Portfolio' },
]
const pageOf = (id: number) => allLandingPageRoutes.find(({ pageId }) => pageId === id)

const key = c.LOCAL_STORAGE_USER_PREFERRED_LANDING_PAGE
const chosen = async (suffix: string) =>
  readRecord<LandingPagePreference>(await LocalStorageService.getItem(key + suffix))

/** The choice of the landing page for the user's next login. */
export class LandingChoice extends Model {
  readonly pages = allLandingPageRoutes.map(({ pageId, pageRoute }) => ({ value: pageId, text: pageRoute }))
  landingPagePref = allLandingPageRoutes[0]!
  showLandingPageRoutesPopup = false
  private userId = ''

  /** Loads the user's choice, else the phone-wide one of older app versions, else the broker's default. */
  async getLandingPage(userId: string) {
    this.userId = userId
    this.landingPagePref = allLandingPageRoutes[0]!
    const [own, common] = [await chosen(`_${userId}`), await chosen('')]
    if (own) await LocalStorageService.remove(key)
    // Another account may have been selected meanwhile.
    if (this.userId !== userId) return
    const id = Number((own ?? common)?.pageId ?? settings.landingPage)
    this.landingPagePref = pageOf(id) ?? allLandingPageRoutes[0]!
  }

  showLandingPageRoutes() {
    this.showLandingPageRoutesPopup = true
  }

  async onLandingPageChange(id: number) {
    const page = pageOf(id)
    if (!page) return
    this.landingPagePref = page
    this.showLandingPageRoutesPopup = false
    const data = { type: 'LANDING_PAGE', userID: this.userId }
    AnalyticsService.logActivities(`TAKEME_${page.pageRoute.toUpperCase()}`, data)
    await LocalStorageService.setObject(`${key}_${this.userId}`, page)
  }
}
