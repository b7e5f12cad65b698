import { toastservice } from '@/core/dialogs'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { getUserProfileData, isProfileKnown } from '@/shell/public/user/user-profile'

/** An older form of the side menu. Only its user block is live; the rest does nothing. */
export class MenuhamburgerPage extends Screen {
  onCreate() {
    return this.getProfileData()
  }

  /** The login has usually loaded the profile. */
  async getProfileData() {
    if (g.User.bankdetails.length) return
    await getUserProfileData()
    if (!isProfileKnown()) toastservice.showAtBottom('Error in getting profile data')
  }

  get userName() {
    return g.User.userName
  }

  get email() {
    return g.User.email
  }

  get watchlists() {
    return [...g.User.watchlistProfile.values()].map(({ sWatchListName }) => sWatchListName)
  }

  get alerts() {
    return g.scripAlertsList.length
  }

  get version() {
    return g.buildVersion
  }

  get loginTime() {
    return g.User.loginTime ?? ''
  }
}
