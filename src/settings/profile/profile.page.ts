/*
 * Gathers what the profile screen shows and starts the actions offered there. Each entry loads the
 * picture again and, unless the user is a guest, makes sure that the profile is in `g.User`. The
 * getters read it from there, while `details` only tells how the loading went. Closing and
 * blocking take the same path: a question, a link built from the settings, and `open`, which hands
 * it to the browser.
 */
import { BrowserService } from '@/core/browser'
import type { OpenModes } from '@/core/browser/browser-service'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { getUserProfileData, isProfileKnown } from '@/shell/public/user/user-profile'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { getAcronymUserName, getExchange, maskNumber, updateHelp } from './profile-data'
import { ProfilePicture } from './profile-picture'

const blockingTitle = 'Voluntary Block Online Access'

/** The user's registered details and picture. Blocking and closing the account happen on pages of the broker's. */
export class ProfilePage extends Screen {
  /**
   * Fields set here are read once, when the screen is made. The getters below read `g` and
   * `settings` at each access and so follow later changes.
   */
  readonly isSdkMode = g.isSdkMode
  readonly isGuest = g.User.isGuestUser
  readonly exchangeAllowed = getExchange()
  readonly picture = new ProfilePicture()
  readonly help = updateHelp()
  editprofile = false
  details: Loaded<true> = loading()
  /** The index of the expanded depository account. */
  shownDemat = -1

  onCreate() {
    void AnalyticsService.setVisitedScreen('PROFILE', 'PROFILE')
  }

  onWillEnter() {
    // Not awaited, so a slow picture does not hold up the details.
    void this.picture.load()
    if (!this.isGuest) return this.getUserProfileData()
  }

  /** The login has usually loaded the profile. */
  async getUserProfileData() {
    // Bank details serve as the sign of a loaded profile. An account without any is therefore
    // asked for again on each entry, and `isProfileKnown` decides the outcome.
    if (!g.User.bankdetails.length) {
      this.details = loading(this.details)
      await getUserProfileData()
    }
    this.details = isProfileKnown() ? ready(true) : failed<true>('Error in getting profile data')()
  }

  /**
   * The alias goes before the user id. Only a number of exactly ten digits gets the prefix:
   * "1234567890" becomes "+911234567890", while one that already has a prefix stays as it is. An
   * empty PAN stays empty instead of turning into a bare mask.
   */
  get user() {
    const { userName, userId, aliasID, mobile, email, PAN } = g.User
    const name = userName || (this.isGuest ? 'Guest' : '')
    return {
      name,
      acronym: getAcronymUserName(name),
      id: aliasID || userId,
      mobile: /^\d{10}$/.test(mobile) ? `+91${mobile}` : mobile,
      email,
      panDisplay: PAN && maskNumber(PAN, '******'),
    }
  }

  get bankDetails() {
    return g.User.bankdetails.map(({ bank_name, account_no }) => ({
      name: bank_name,
      number: maskNumber(account_no, '********'),
    }))
  }

  get dematInfo() {
    return g.User.profileDPDetails
  }

  dematDisplay(index: number) {
    // At most one account is expanded. With 2 open, a tap on 2 gives -1 and a tap on 0 gives 0.
    this.shownDemat = this.shownDemat === index ? -1 : index
  }

  get hidesProfileUpdate() {
    return this.isSdkMode || settings.hidesProfileUpdate
  }

  editPopUp() {
    this.editprofile = true
  }

  /** The form on which a client asks for another number or address. */
  downloadForm() {
    if (!settings.kycFormUrl) return toastservice.showAtBottom('The form is not available at present.')
    return BrowserService.openBrowser('E-Kyc', CommonMethods.createDynamicUrl(settings.kycFormUrl), 1)
  }

  // Closing the account

  get mayClose() {
    return !this.isGuest && Boolean(settings.accountOpening?.reekycurl)
  }

  async closureConfirmation() {
    const title = settings.alertTitle || d.AppName
    if (await AlertService.showAlertWithCallback('Are you sure you want to Close Account?', title))
      this.closeAccount()
  }

  private closeAccount() {
    const { reekycurl, closuretitle, ...modes } = settings.accountOpening ?? {}
    if (!reekycurl) return
    // Fills in the request type, so that `kyc?type={REQUESTTYPE}` ends in `type=C`, which asks for
    // a closure.
    const link = CommonMethods.createDynamicUrl(reekycurl).replace(c.C_S_LINK_REQUEST_TYPE, 'C')
    open(closuretitle || 'Close Account', link, modes)
  }

  // Blocking the access

  get mayBlock() {
    const { voluntaryblockingonoff } = settings.voluntaryBlocking ?? {}
    // A missing setting becomes the text "UNDEFINED" and so offers no blocking, while "on" and
    // "On" count as "ON".
    return !this.isGuest && String(voluntaryblockingonoff).toUpperCase() === 'ON'
  }

  async blockOnlineAccessConfirmBox() {
    const question = 'Do you want to Block Online Access?'
    if (await askToGoOn(blockingTitle, question, ['Yes', 'No'])) this.blockSession()
  }

  /** The broker's own page wants the session in its packed form. A page of another party gets the link as it is. */
  private blockSession() {
    const { voluntaryblockingurl, isthirdpartyurl, ...modes } = settings.voluntaryBlocking ?? {}
    if (!voluntaryblockingurl) return
    const link = CommonMethods.createDynamicUrl(voluntaryblockingurl)
    // The flag may be a boolean, a number or a text: true, 1, "1" and "true" all count. Without it
    // the page is taken for the broker's own.
    const isOutside = ['TRUE', '1'].includes(String(isthirdpartyurl).toUpperCase())
    const address = isOutside ? link : CommonMethods.createPGURL('', link, 'type')
    if (address) open(blockingTitle, address, modes)
    else toastservice.showAtBottom('This page is not available at present.')
  }
}

/**
 * Passes on just the two modes, because the callers' rest objects can hold other keys, such as
 * `voluntaryblockingonoff`. Within this module the name hides the global `open`.
 */
function open(title: string, link: string, { openmode, openmodeios }: OpenModes) {
  BrowserService.openLink(title, link, { openmode, openmodeios })
}
