import { clsConstants } from '@/core/constants'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { root } from '@/ui/stack'
import { SavedAccounts } from '../mpin'
import { AuthenticationService, loginRouteOf, type SavedUserRecord } from '../session'

/** Switches to another account that is saved on this phone. */
export class SwitchProfileComponent extends Widget<object, { messageEvent: [] }> {
  readonly accounts = new SavedAccounts()

  get selectedUser() {
    return g.User.userId
  }

  onCreate() {
    void this.accounts.load()
  }

  switchUser() {
    this.emit('messageEvent')
  }

  /** Logs out and opens the other account's usual login screen. */
  selectNewUser(account: SavedUserRecord) {
    this.switchUser()
    if (account.userId === this.selectedUser) return
    this.leave(account)
    root(settings.isSingleSignOn ? clsConstants.C_S_PAGE_ROUTE_LOGIN : loginRouteOf(account))
  }

  anotherAcc() {
    this.switchUser()
    this.leave({ userId: '', aliasID: '' })
    root(clsConstants.C_S_PAGE_ROUTE_SIGNIN)
  }

  private leave({ userId, aliasID }: Pick<SavedUserRecord, 'userId' | 'aliasID'>) {
    AuthenticationService.logout().catch(() => undefined) // already logged, and the local session has ended
    Object.assign(g.User, { userId, aliasID })
  }
}
