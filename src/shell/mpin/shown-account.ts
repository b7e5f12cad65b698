import { SqliteService } from '@/core/database'
import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { AuthenticationService, pictureOf, type SavedUserRecord } from '../session'

/** The account shown on the M-PIN screen. Late replies for a previously shown account are dropped. */
export class ShownAccount extends Model {
  user?: SavedUserRecord
  profilePic = ''

  get userId() {
    return this.user?.userId ?? ''
  }
  get aliasID() {
    return this.user?.aliasID ?? ''
  }
  /** The id that the user logs in with. */
  get loginId() {
    return this.aliasID || this.userId
  }
  get userName() {
    return this.user?.userName || this.userId
  }

  async show(user: SavedUserRecord) {
    this.user = user
    this.profilePic = ''
    this.nameInSession()
    await this.updateProfile()
  }

  /**
   * Puts this account's ids into `g.User`, where other screens and requests read them. Discards a pending second step,
   * whose token must never be sent for another account.
   */
  nameInSession() {
    Object.assign(g.User, { userId: this.userId, aliasID: this.aliasID, registerresponse: undefined })
  }

  private async updateProfile() {
    const { userId } = this
    const picture = await pictureOf(userId)
    if (this.userId === userId) this.profilePic = picture
  }

  /** Drops cached replies, which belong to the previous account. */
  dropCaches() {
    g.User.cacheurl.clear()
    void SqliteService.removeCacheItems('interceptor')
    void SqliteService.storeSyncTime('watchlistAt', 0)
    void SqliteService.storeSyncTime('userPrefAt', 0)
  }

  /** Refreshes the account's user id and alias from the gateway. */
  async getUserDetails() {
    const { userId, loginId } = this
    const reply = await AuthenticationService.getUserInfo(loginId.toUpperCase()).catch(() => undefined)
    const isUnderWay = g.User.sessionId || g.User.registerresponse
    if (!reply || this.userId !== userId || g.User.userId !== userId || isUnderWay) return
    const { status, result } = reply
    if (status !== 1) toastservice.showAtBottom('Unable to fetch details. Incorrect User Id.')
    else if (result?.user_id)
      Object.assign(g.User, { userId: result.user_id, aliasID: result.alias_id ?? '' })
  }
}
