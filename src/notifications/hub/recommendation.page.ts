import { keepFresh } from '@/account/changes'
import type { AlertPart } from '@/alerts/public/alert-list'
import type { AlertRow } from '@/alerts/public/alert-rows'
import { ParamService } from '@/core/browser'
import { menuTitle } from '@/core/browser/menu-title'
import { clsConstants as c } from '@/core/constants'
import { checkGuestMode } from '@/core/guest-gate'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { quotesOf } from '@/feed'
import { openOrder } from '@/orderentry/public/open-order'
import { openQuote } from '@/scripinfo/public/open-quote'
import type { Option } from '@/ui/components'
import { go, root } from '@/ui/stack'
import { MessageLists, type MessageTab } from '../messages/message-lists'
import { fullPush, type MessageRow } from '../messages/message-rows'
import { RecoActions } from '../recommendations/reco-actions'
import { RecommendationList } from '../recommendations/recommendation-list'
import { HubAlerts } from './hub-alerts'

export type HubTab = 'RECOMMENDATIONS' | 'ALERTS' | MessageTab

const searchHints: Record<HubTab, string> = {
  RECOMMENDATIONS: 'eg: ACC, Reliance',
  ALERTS: 'eg: ACC, Reliance',
  ORDERMESSAGE: 'order messages...',
  BROKERMESSAGE: 'broker messages...',
  EXCHANGEMESSAGE: 'exhange messages...',
}

const latestFirst = (rows: readonly MessageRow[]) =>
  [...rows].sort((one, other) => (one.sentAt < other.sentAt ? 1 : one.sentAt > other.sentAt ? -1 : 0))

/** Takes what the opener has put there, so that the next opening begins with the recommendations again. */
function takeRequest() {
  const { notificationtype, alertmode } = ParamService
  delete ParamService.notificationtype
  delete ParamService.alertmode
  return { tab: notificationtype as HubTab | undefined, part: alertmode as AlertPart | undefined }
}

/** The notification hub: what the broker recommends, which price alerts stand, and all messages. */
export class RecommendationPage extends Screen<{ orderNumber?: string }> {
  private readonly request = takeRequest()
  readonly hdrName = menuTitle('recommendation', 'Notification Hub')
  readonly isSdkMode = g.isSdkMode
  /** The trade from whose notice the hub was opened. Its messages are marked until another tab is chosen. */
  orderNumber = String(this.params.orderNumber ?? '')
  notificationMode: HubTab = this.orderNumber ? 'ORDERMESSAGE' : this.request.tab || 'RECOMMENDATIONS'
  showSearch = false
  searchText = ''
  private endReturn = () => {}
  /** Runs when the screen is entered, and when the app is in view again, which may be hours later. */
  private readonly renew = keepFresh(this, () => ['markets'], this.renewOld)

  readonly quotes = quotesOf(this)
  readonly recommendations = new RecommendationList()
  readonly actions = new RecoActions()
  readonly alerts = new HubAlerts(this.request.part || 'PENDING', () => this.searchText)
  readonly messages = new MessageLists({ pushRow: fullPush, sort: latestFirst })

  get isGuestUser() {
    return g.User.isGuestUser
  }

  get tabs(): Option<HubTab>[] {
    const names = settings.messageTabs ?? {}
    const { recommendations, alerts, ordermessages } = g.User.notificationFlag
    return [
      {
        value: 'RECOMMENDATIONS',
        text: names.recommendations || 'Recommendations',
        unread: !!recommendations,
      },
      { value: 'ALERTS', text: names.alerts || 'Alerts', unread: !!alerts },
      { value: 'ORDERMESSAGE', text: names.orders || 'Orders', unread: !!ordermessages },
      { value: 'BROKERMESSAGE', text: names.broker || 'Broker messages' },
      { value: 'EXCHANGEMESSAGE', text: names.exchangemessages || 'Exchange messages' },
    ]
  }

  get searchHint() {
    return `Search ${searchHints[this.notificationMode]}`
  }

  /** The tab's rows are narrowed by the search. One letter would leave nearly all recommendations. */
  get isSearching() {
    const { length } = this.searchText.trim()
    return this.showSearch && length >= (this.notificationMode === 'RECOMMENDATIONS' ? 2 : 1)
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('RECOMMENDATIONS', 'RECOMMENDATIONS')
    g.logManager.writeUserAnalytics('RecommendationPage', '', 'VISIT')
    // What a push message has left for the first screen is listed here.
    g.pushOEObj = undefined
    g.pushRedirectState = ''
    this.listen('APP_RECO_ALERT', this.takeNewRecommendation)
    this.observe(
      () => this.pricedScrips,
      (scrips) => this.quotes.want('touchline', scrips),
    )
    this.observe(() => this.recommendations.pages.rows, this.actions.followReload)
    void this.messages.open('BROKERMESSAGE')
  }

  onWillEnter() {
    this.showRequested()
    const { User } = g
    const hasNews = Boolean(User.notificationFlag.recommendations)
    User.notificationFlag.recommendations = 0
    const { notificationMode, recommendations } = this
    if (notificationMode === 'RECOMMENDATIONS' || User.recoCartTradeAction || hasNews)
      void (hasNews ? recommendations.refresh() : recommendations.pages.load())
    if (notificationMode !== 'RECOMMENDATIONS') void this.load()
    void this.renew()
  }

  /** Overnight some recommendations have ended, and during the day the broker closes others. */
  private async renewOld() {
    if (this.recommendations.isOld()) await this.recommendations.renew()
  }

  /** The alert form leads back here, to the alerts. */
  private showRequested() {
    const { tab, part } = takeRequest()
    if (!tab) return
    this.notificationMode = tab
    this.orderNumber = ''
    this.hideSearchPopup()
    this.alerts.segmentAlertChanged(part ?? 'PENDING')
  }

  onWillLeave() {
    delete ParamService.dynamicMenu
    this.alerts.leaveRemoval()
  }

  /** Sheets close themselves. */
  onBack() {
    return this.alerts.leaveRemoval()
  }

  private get pricedScrips() {
    if (this.notificationMode === 'RECOMMENDATIONS') return this.recommendations.scripRecoKeys
    return this.notificationMode === 'ALERTS' ? this.alerts.rows.map(({ key }) => key) : []
  }

  private takeNewRecommendation() {
    if (this.notificationMode === 'RECOMMENDATIONS') g.User.notificationFlag.recommendations = 0
    return this.recommendations.refresh()
  }

  eventChanged(tab: HubTab) {
    this.notificationMode = tab
    this.hideSearchPopup()
    this.alerts.showList()
    this.alerts.filter.clearScripAlertFilter()
    if (tab !== 'ORDERMESSAGE') this.orderNumber = ''
    void this.load()
  }

  /** Loads the tab on show, as far as that is still to be done, or all anew. Price alerts change without the app. */
  private load(isAnew = false) {
    const { notificationMode: tab } = this
    const flags = g.User.notificationFlag
    if (tab === 'RECOMMENDATIONS') {
      flags.recommendations = 0
      return isAnew ? this.recommendations.refresh() : this.recommendations.pages.load()
    }
    if (tab === 'ALERTS') {
      flags.alerts = 0
      return this.alerts.list.load()
    }
    const hasNews = tab === 'ORDERMESSAGE' && Boolean(flags.ordermessages)
    if (hasNews) flags.ordermessages = 0
    return this.messages.open(tab, isAnew || hasNews)
  }

  doRefresh() {
    if (this.notificationMode === 'ALERTS') {
      this.hideSearchPopup()
      this.alerts.filter.clearScripAlertFilter()
    }
    return this.load(true)
  }

  openSettingPage() {
    go('in-app-notifications')
  }

  // Search

  showSearchPopup() {
    this.searchText = ''
    this.showSearch = true
  }

  hideSearchPopup() {
    this.showSearch = false
    this.searchText = ''
  }

  clearSearch() {
    this.searchText = ''
  }

  // Messages

  isTradeMessage({ text }: MessageRow) {
    return this.orderNumber !== '' && text.includes(this.orderNumber)
  }

  // Price alerts

  login() {
    g.User.userId = ''
    root(c.C_S_PAGE_ROUTE_SIGNIN)
  }

  /** The host app has its own way to an account. */
  doKYC() {
    checkGuestMode()
  }

  setNewAlert() {
    go('alert-lookup')
  }

  openScripInfoScripAlert({ scrip }: AlertRow) {
    if (scrip) openQuote(scrip)
  }

  openOrderEntryScripAlert({ scrip, key }: AlertRow) {
    const { hasQuote, LTP } = this.quotes.tick(key)
    if (scrip) openOrder('B', scrip, { fields: hasQuote ? { orderPrice: Number(LTP) } : {} })
  }

  /** The list comes back by itself, unless the user is quicker. */
  alertsRemoved() {
    this.alerts.removalDone()
    this.endReturn()
    this.endReturn = this.after(5000, this.alerts.showList)
  }
}
