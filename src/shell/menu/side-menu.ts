import { periodicityLimits } from '@/account/balances'
import { keepFresh } from '@/account/changes'
import { getHoldingsData } from '@/account/holdings'
import { BrowserService, ParamService, SdkCommunicationService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { checkGuestMode } from '@/core/guest-gate'
import { oneAtATime } from '@/core/one-at-a-time'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import type { Banner } from '@/core/settings.types'
import { g } from '@/core/state'
import { openAddFunds } from '@/funds/public/open-add-funds'
import { briefAmount } from '@/market/figures/money'
import { needHelpScreen } from '@/settings/settings.routes'
import { closeMenu } from '@/ui/overlays/presented'
import { go, goByName, whileInFront } from '@/ui/stack'
import { keepPicture, pictureOf } from '../session/saved/profile-picture'
import { chooseFontSize, showStoredFontSize } from '../start/font-size'
import { chooseTheme } from '../start/theme'
import { AdvancedDetails } from './advanced-details'
import { ContactPopup } from './contact-popup'
import { doLogOut } from './log-out'
import { MenuFiles } from './menu-files'
import { isMenuOpen, offersMenu } from './menu-frame'
import * as kinds from './menu-items'
import type { DynamicMenuItem } from './menu-items'
import { RatingPopup } from './rating-popup'
import { SegmentVersions } from './segment-versions'

/** These open something above the menu, which stays where it is. */
const staysOpen = [kinds.USAGE_GUIDE, kinds.CONTACT, kinds.RATE_US, kinds.PLEDGE]

/** The side menu: the current user, and everything that is not in the tab bar. */
export class SideMenu extends Widget {
  readonly files = new MenuFiles()
  readonly contact = new ContactPopup()
  readonly rating = new RatingPopup()
  readonly versions = new SegmentVersions()
  readonly details = new AdvancedDetails()
  changeprofile = false
  profilePic = ''
  amount = ''
  private shownFor = ''
  private readonly once = oneAtATime()

  /** The menu loads after the first screen and has missed earlier events, so it refreshes at once. */
  onCreate() {
    this.listen('MENU_DYNAMIC', this.refresh)
    this.listen('MENU_PROFILE', this.updateProfile)
    this.listen('MENU_FONT_ZOOM', showStoredFontSize)
    this.listen('STARTWHATSHOTDATA', () => this.details.ContinuesUpdateContent())
    this.observe(() => offersMenu.value, this.closePopups)
    const showsFunds = () => isMenuOpen.value && !g.User.isGuestUser
    const readBuyingPower = keepFresh(
      this,
      () => (showsFunds() ? ['balances'] : []),
      () => periodicityLimits.current(),
    )
    this.observe(showsFunds, (isShown) => isShown && readBuyingPower())
    this.refresh()
  }

  /** Also closes a popup that is still opening: the session may end at that very moment. */
  closePopups() {
    for (const popup of [this.contact, this.rating, this.versions]) popup.setOpen(false)
    this.changeprofile = false
  }

  refresh() {
    // The user may have changed.
    if (this.shownFor !== g.User.userId) Object.assign(this, { amount: '', profilePic: '' })
    this.shownFor = g.User.userId
    this.files.load()
    void this.updateProfile()
    void showStoredFontSize()
  }

  // The user

  get user() {
    const { userName, userId, aliasID, isGuestUser, loginTime } = g.User
    return { name: userName || (isGuestUser ? 'Guest' : ''), id: aliasID || userId, isGuestUser, loginTime }
  }

  /** False until the funds have been loaded, and again after an order has changed them. */
  get knowsBuyingPower() {
    return g.User.totalBuyingPower !== undefined
  }

  /** The buying power in short form: "12.35 Lac". */
  get totalPurchasingPower() {
    const power = Number(g.User.totalBuyingPower)
    return power ? briefAmount(power) : '0.00'
  }

  get promotionalData() {
    const mode = g.User.isGuestUser ? 'guest' : 'register'
    return settings.banners.filter((banner) => banner.type === 'menu' && banner.mode === mode)
  }

  get activeAlertsCount() {
    return g.isNewScripAlert ? g.scripAlertsList.filter(({ triggered }) => triggered).length : 0
  }

  get hasNews() {
    return Object.values(g.User.notificationFlag).some(Boolean)
  }

  get inviteFrdMenuText() {
    return settings.invitationMenuText
  }

  get appProductName() {
    return settings.productName
  }

  get isSdkMode() {
    return g.isSdkMode
  }

  get versionNo() {
    return settings.shownVersion
  }

  get isUAT() {
    return g.IsUAT
  }

  /** Shows the picture from the user's preferences, else the one stored on the phone. */
  async updateProfile() {
    const { userId, userPreference } = g.User
    const synced = userPreference?.sProfilePicPath
    // "" in the preferences: the picture was removed, maybe on another phone.
    const picture = synced ?? (await pictureOf(userId))
    if (g.User.userId === userId) this.profilePic = picture
    if (synced !== undefined) await keepPicture(userId, synced)
  }

  // Taps

  tap(item: DynamicMenuItem) {
    if (!staysOpen.includes(item.id)) void this.closeMenu()
    return this.openMenu(item)
  }

  /** Handles the special entries; all others open a screen or a web page. */
  openMenu(item: DynamicMenuItem) {
    switch (item.id) {
      case kinds.HELP:
        return this.showHelp(0, item)
      case kinds.USAGE_GUIDE:
        return this.openUsageGuide()
      case kinds.CONTACT:
        return this.contact.showContactBrokerPopUp(item)
      case kinds.LOGOUT:
        return doLogOut()
      case kinds.RATE_US:
        return this.rating.showRateUsPopUp(item)
      case kinds.BACK_TO_HOST:
        return SdkCommunicationService.closeSession()
      case kinds.PLEDGE:
        return this.pledgeRequest()
      default:
        return this.showMenu(item)
    }
  }

  showMenu(item: DynamicMenuItem) {
    if (item.guestMode === 2 && checkGuestMode()) return
    if (item.isUrl !== 1) {
      ParamService.dynamicMenu = item
      return goByName(item.menuUrl)
    }
    const url = CommonMethods.createDynamicUrl(item.menuUrl)
    const mode = item.openMode
    if (mode !== 1 && mode !== 2) return go('iframe-container', { url, menuName: item.displayName })
    return BrowserService.openBrowserURLHide(item.displayName, url, mode, 'Y', item.newBrowser)
  }

  showHelp(index: number, item: DynamicMenuItem) {
    ParamService.dynamicMenu = item
    needHelpScreen.go(index)
  }

  openUsageGuide() {
    const { usageguide = '', ...modes } = settings.guides ?? {}
    const title = 'Usage Guide'
    const mode = BrowserService.openModeOf(modes)
    if (mode === 0) return go('iframe-container', { url: usageguide, menuName: title })
    const url = `${usageguide}?tenant=${g.ComId}&userId=${encodeURIComponent(g.User.userId)}`
    return BrowserService.openBrowserURLHide(title, url, mode)
  }

  async pledgeRequest() {
    const isInFront = whileInFront()
    // If the holdings can't be read, there may be some: the broker's page then shows what can be pledged.
    const areKnown = g.User.Holding.length > 0 || (await getHoldingsData())
    if (!isInFront()) return
    if (areKnown && !g.User.Holding.length)
      return AlertService.showAlert(c.C_S_PLEDGE_ALERT_MSG, c.C_S_PLEDGE_MENU_TITLE)
    await this.once(async () => {
      await this.closeMenu()
      CommonMethods.pledgeBrowserRequest(BrowserService)
    })
  }

  /** A banner leads to a page of the broker's. */
  openUrl({ link }: Banner) {
    if (typeof link === 'string' && link) void BrowserService.openBrowser('', link)
  }

  showProfile() {
    go('profile')
  }

  showTestPage() {
    go('diagnostics')
  }

  showApiTestPage() {
    go('api-tester')
  }

  switchUser() {
    this.changeprofile = !this.changeprofile
  }

  closeMenu() {
    return closeMenu()
  }

  // Adding funds

  get inputDisabled() {
    return g.User.isGuestUser
  }

  /** Keeps points and commas for `validateAddFunds` to reject: dropping them would turn 499.75 into 49975. */
  getUserAmount(typed: string) {
    this.amount = typed.replace(/[^\d.,]/g, '')
  }

  async showAddFunds() {
    if (checkGuestMode() || !this.validateAddFunds()) return
    await this.closeMenu()
    openAddFunds(this.amount)
    // The broker's own page is not given the amount, so it stays in the field.
    if (!settings.addFundsUrl) this.amount = ''
  }

  validateAddFunds() {
    const amount = String(this.amount)
    const complaint =
      amount === '' || Number(amount) === 0
        ? 'Fund transfer amount cannot be 0. Please try again with a different value!'
        : /^\d+$/.test(amount)
          ? ''
          : 'Special Characters are not allowed in Add Funds'
    if (complaint) void AlertService.showAlert(complaint)
    return !complaint
  }

  // The look

  get currentTheme() {
    return g.defaultTheme
  }

  ThemeToggleChangeMenu(choice: string) {
    return chooseTheme(choice)
  }

  get currentSize() {
    return g.User.defaultFontSize
  }

  updateFontPreference(size: string) {
    return chooseFontSize(size)
  }
}
