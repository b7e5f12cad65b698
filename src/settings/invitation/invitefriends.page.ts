import { BrowserService, ParamService } from '@/core/browser'
import { menuTitle } from '@/core/browser/menu-title'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'

/** Leads to the broker's page on which this client invites friends. */
export class InvitefriendsPage extends Screen {
  readonly hdrName = menuTitle('invitefriends', 'Invite Friends')
  readonly referDetails = settings.referralText

  onCreate() {
    delete ParamService.dynamicMenu
    void AnalyticsService.setVisitedScreen('INVITE FRIENDS', 'INVITE_FRIENDS')
  }

  /** "" while the broker has no such page. */
  get uccCodeUrl() {
    const page = settings.referralUrl
    return page && `${page}${page.includes('?') ? '&' : '?'}UCCCode=${encodeURIComponent(g.User.userCode)}`
  }

  openInviteFriendPage() {
    if (this.uccCodeUrl) return BrowserService.openBrowser(this.hdrName, this.uccCodeUrl, 2)
  }
}
