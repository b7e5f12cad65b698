import { clsConstants as c } from '@/core/constants'
import { Model } from '@/core/screen'
import { lastLoginOf, loginRouteOf, savedUser, savedUsers, saveUser, type SavedUserRecord } from '../session'

/** The users who have logged in on this phone. */
export class SavedAccounts extends Model {
  userAccList: SavedUserRecord[] = []

  async load() {
    const users = await savedUsers()
    this.userAccList = users.sort((one, other) => (lastLoginOf(other) ?? 0) - (lastLoginOf(one) ?? 0))
  }

  /** The account with this user id or alias. The gateway takes both in any letter case. */
  named(id: string) {
    const wanted = id.toUpperCase()
    const isNamed = (name = '') => name !== '' && name.toUpperCase() === wanted
    return this.userAccList.find(({ userId, aliasID }) => isNamed(userId) || isNamed(aliasID))
  }

  /**
   * Returns the account to show first: the current user (such as one who has just logged out), else the favourite if it
   * may use a quick login today, else the most recent one.
   */
  first(id: string) {
    const favourite = this.userAccList.find(({ Favourite }) => Favourite === 'Y')
    const isWelcome = loginRouteOf(favourite) === c.C_S_PAGE_ROUTE_MPIN
    return this.named(id) ?? (isWelcome ? favourite : undefined) ?? this.userAccList[0]
  }

  /** Toggles the favourite star. Only one account can have it. */
  async favUnFavUser({ userId, Favourite }: SavedUserRecord) {
    const isOn = Favourite !== 'Y'
    for (const user of this.userAccList) {
      const star = isOn && user.userId === userId ? 'Y' : 'N'
      if ((user.Favourite ?? 'N') === star) continue
      user.Favourite = star
      // The record may have changed since the list was read.
      const stored = await savedUser(user.userId)
      if (stored) await saveUser({ ...stored, Favourite: star })
    }
  }
}
