import { menuController } from '@ionic/vue'
import { SdkCommunicationService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { checkGuestMode } from '@/core/guest-gate'
import { Widget } from '@/core/screen'
import { g } from '@/core/state'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { forgetOrderCart } from '@/ordercart/public/open-cart'
import { go, root } from '@/ui/stack'

interface Tab {
  text: string
  route: 'watchlist' | 'marketmain' | 'transaction' | 'portfolio'
  needsAccount?: boolean
  /** The name under which a tap is reported to the host app. */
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

/** The tab bar: the four main screens and the search button. */
export class BottomMenuComponent extends Widget<{ activeIndex: number | undefined }> {
  readonly isSdkMode = g.isSdkMode
  readonly tabs = Object.entries(tabs).map(([index, { text }]) => ({ index: Number(index), text }))
  index = 1

  onCreate() {
    this.index = this.props.activeIndex ?? 0
  }

  clickEventHandler(index: number) {
    const tab = tabs[index]
    if (!tab || (tab.needsAccount && checkGuestMode())) return
    if (tab.route === c.C_S_PAGE_ROUTE_TRANSACTION) ordersScreen.root('')
    else root(tab.route)
    this.tellHost(tab.event)
  }

  /** Opens the general search, never the cart mode that an earlier visit may have left on. */
  showLookUp() {
    forgetOrderCart()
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
