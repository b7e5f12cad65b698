import { menuController } from '@ionic/vue'
import { ParamService, SdkCommunicationService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { Widget } from '@/core/screen'
import { g } from '@/core/state'
import { go, root } from '@/ui/stack'
import { checkGuestMode } from '@/core/guest-gate'

interface Tab {
  text: string
  route: 'watchlist' | 'marketmain' | 'transaction' | 'portfolio'
  needsAccount?: boolean
  /** What the host app calls a tap on it. */
  event: string
}

const tabs: Record<number, Tab> = {
  1: { text: 'Watchlist', route: c.C_S_PAGE_ROUTE_WATCHLIST, event: 'WatchList Bottom Menu' },
  2: { text: 'Market', route: c.C_S_PAGE_ROUTE_MARKETMAIN, event: 'Market Bottom Menu' },
  3: {
    text: 'Orders',
    route: c.C_S_PAGE_ROUTE_TRANSACTION,
    event: 'Transaction Bottom Menu',
    needsAccount: true,
  },
  4: {
    text: 'Portfolio',
    route: c.C_S_PAGE_ROUTE_PORTFOLIO,
    event: 'Portfolio Bottom Menu',
    needsAccount: true,
  },
}

/** The way between the four main screens, and to the search. */
export class BottomMenuComponent extends Widget<{ activeIndex: number | undefined }> {
  readonly isSdkMode = g.isSdkMode
  readonly tabs = Object.entries(tabs).map(([index, { text }]) => ({ index: Number(index), text }))
  index = 1

  onCreate() {
    this.index = this.props.activeIndex ?? 0
  }

  clickEventHandler(index: number) {
    const tab = tabs[index]
    ParamService.myParam = ''
    if (!tab || (tab.needsAccount && checkGuestMode())) return
    root(tab.route)
    this.tellHost(tab.event)
  }

  /** The search is for any scrip, also when an order cart has used it last. */
  showLookUp() {
    Object.assign(g.User, { ordercartItem: {}, createNewCartFlag: false, editOrderCartFlag: false })
    go('lookup', { lookupAll: true })
  }

  menuToggle() {
    this.tellHost('Main menu in Bottom Menu')
    void menuController.toggle()
  }

  private tellHost(event: string) {
    if (this.isSdkMode) SdkCommunicationService.clickEvent(event, g.User.userId)
  }
}
