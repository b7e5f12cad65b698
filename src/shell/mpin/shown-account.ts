import { SqliteService } from '@/core/database'
import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { AuthenticationService, pictureOf, type SavedUserRecord } from '../session'

/** The client whom the M-PIN screen shows, and whose login it sends. Answers that come late for another are dropped. */
export class ShownAccount extends Model {
  user?: SavedUserRecord
  profilePic = ''

  get userId() {
    return this.user?.userId ?? ''
  }
  get aliasID() {
    return this.user?.aliasID ?? ''
  }
  /** The name under which the client logs in. */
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
   * Other screens and calls read from the session whom a login is about. One that has waited for its second factor is
   * given up: its token must never go out for somebody else.
   */
  nameInSession() {
    Object.assign(g.User, { userId: this.userId, aliasID: this.aliasID, registerresponse: undefined })
  }

  private async updateProfile() {
    const { userId } = this
    const picture = await pictureOf(userId)
    if (this.userId === userId) this.profilePic = picture
  }

  /** What the gateway has sent for the former client must not answer the calls of this one. */
  dropCaches() {
    g.User.cacheurl.clear()
    void SqliteService.removeCacheItems('interceptor')
    void SqliteService.storeSyncTime('watchlistAt', 0)
    void SqliteService.storeSyncTime('userPrefAt', 0)
  }

  /** Asks the gateway for the client's ids as they are now. */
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
