import { Model } from '@/core/screen'
import { lastLoginOf, loginRouteOf, savedUser, savedUsers, saveUser, type SavedUserRecord } from '../session'
import { clsConstants as c } from '@/core/constants'

/** The clients who have logged in on this phone. */
export class SavedAccounts extends Model {
  userAccList: SavedUserRecord[] = []

  async load() {
    const users = await savedUsers()
    this.userAccList = users.sort((one, other) => (lastLoginOf(other) ?? 0) - (lastLoginOf(one) ?? 0))
  }

  /**
   * Who is asked for an M-PIN first: the client whom the app is already about, such as the one who has just left;
   * else the favourite, if he may log in that way today; else the last one who was here.
   */
  first(userId: string) {
    const favourite = this.userAccList.find(({ Favourite }) => Favourite === 'Y')
    const isWelcome = loginRouteOf(favourite) === c.C_S_PAGE_ROUTE_MPIN
    return (
      this.userAccList.find((user) => user.userId === userId) ??
      (isWelcome ? favourite : undefined) ??
      this.userAccList[0]
    )
  }

  /** Sets or takes back the star. Only one client has it. */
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
