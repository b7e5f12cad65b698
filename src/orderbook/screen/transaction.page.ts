import { markRaw } from 'vue'
import { keepFresh, SOCKET_LOGIN_MS, type Subject } from '@/account/changes'
import { Kind, scripKeyOf, scripKeysOf, type Order, type OrderKind } from '@/account/order-rows'
import { SdkCommunicationService } from '@/core/browser'
import { checkGuestMode } from '@/core/guest-gate'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { d, g } from '@/core/state'
import { Tour } from '@/core/tour'
import { quotesOf, SocketIoServiceService } from '@/feed'
import type { OrdersHost } from '@/orderactions/public/orders-host'
import { SelectedOrder } from '@/orderactions/public/selected-order'
import { openPushed } from '@/orderentry/public/open-recommended-order'
import { NetPositions } from '@/positions/public/net-positions'
import { hasOpenOverlay } from '@/ui/overlays'
import { isCancellable } from '../cancel/cancellable'
import { narrowOrders } from '../filter/narrow-orders'
import { OrderFilter } from '../filter/order-filter'
import { OrderList } from '../list/order-list'
import { cancelOrdersScreen, ordersScreen, type OrderMode, type OrdersPageParam } from '../orderbook.routes'
import { kindNames, kindOfParam, offeredKinds } from './order-kinds'
import { TabPreferences } from './tab-preferences'

/** Long enough for the message socket's first connection, or for the one after the app returns to view. */
const NOT_LIVE_AFTER_MS = 2000

const hints = [
  { id: 'btnOrderDrpdwn', text: 'To view other kinds of orders' },
  { id: 'btnNetPosition', text: 'To view Net Position' },
  { id: 'orderModes', text: 'Pull down to refresh Order Book' },
]

export class TransactionPage extends Screen implements OrdersHost {
  readonly isSdkMode = g.isSdkMode
  kind: OrderKind = Kind.normal
  mode: OrderMode = 'all'
  /** The list of mutual fund orders on show. */
  scrip: 'orders' | 'systematicorders' = 'orders'
  showOrderTypePopup = false
  showSearch = false
  /** A sheet of the fund orders that the client has asked for, and that has yet to open. */
  askedFundSheet?: 'search' | 'filter' = undefined
  /** The message socket is down, so the rows may be out of date. */
  isNotLive = false
  isLoginPromptOpen = false
  /** The ids of the rows in view. */
  visibleIds: readonly string[] = []

  readonly quotes = quotesOf(this)
  readonly filter: OrderFilter = new OrderFilter(() => this.list.orders)
  readonly list: OrderList = new OrderList({
    narrow: (orders) => narrowOrders(orders, this.filter.applied),
    inUse: () => this.idsInUse,
  })
  readonly selection = new SelectedOrder(this.list, this.quotes)
  readonly positions: NetPositions = new NetPositions(this, {
    host: 'orders',
    onModeChange: () => this.preferences.savePositionsView(this.positions.netpositionSelection),
  })
  readonly tour = new Tour('transactions', hints, {
    canStart: () =>
      this.lifespan.phase === 'shown' && !this.showsFunds && !this.isLoginPromptOpen && !hasOpenOverlay(),
  })

  private readonly preferences = markRaw(new TabPreferences())
  /** Reads the list on show again. It also runs by itself when orders have changed. */
  readonly reload = keepFresh(
    this,
    () => this.changingWith,
    async () => {
      if (!this.showsFunds) await this.list.reload()
    },
  )
  private isOpened = false
  private endLiveTimer?: () => void

  get ordersType() {
    return offeredKinds().map((kind) => ({ value: kind, text: kindNames[kind] }))
  }

  get orderTypeDesp() {
    return kindNames[this.kind]
  }

  get showsFunds() {
    return this.kind === Kind.mutualFund
  }

  get modes() {
    const counts = this.showsFunds ? undefined : this.list.counts
    const option = (value: OrderMode, name: string) => {
      const count = counts?.[`${value}_records`]
      return { value, text: count === undefined ? name : `${name} (${Math.max(0, count)})` }
    }
    return [option('open', 'Open'), option('completed', 'Completed'), option('all', 'All')]
  }

  get filterOrderBookData() {
    return this.showsFunds ? [] : this.list.pages.shown
  }

  /** The number of orders that "Cancel Order" hands over. */
  get cancelCount() {
    return this.mode === 'open' ? this.filterOrderBookData.filter(isCancellable).length : 0
  }

  get hasSIPTransactionAllowed() {
    return g.User.eqsipSettingDetails?.allowed_transaction_type?.length !== 0
  }

  private get idsInUse() {
    const { order } = this.selection
    return order ? [...this.visibleIds, order.id] : this.visibleIds
  }

  private get pricedOrders() {
    const { order } = this.selection
    const listed = this.showSearch ? this.list.orders : this.filterOrderBookData
    return order ? [...listed, order] : listed
  }

  /** A fill changes no order that is completed already. */
  private get changingWith(): Subject[] {
    if (this.showsFunds) return []
    const showsFills = this.mode !== 'completed' && (this.kind === Kind.normal || this.kind === Kind.gtd)
    return showsFills ? ['orders', 'fills'] : ['orders']
  }

  private get isSocketUp() {
    return g.User.isGuestUser || (g.isSocketIOConnected && d.NetWorkConnected)
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('ORDERS', 'TRANSACTIONS')
    this.observe(
      () => this.pricedOrders,
      (orders) => this.quotes.want('touchline', orders.flatMap(scripKeysOf)),
    )
    // An order that has left the list must not open its sheet again when it comes back.
    this.observe(
      () => this.selection.order,
      (order) => order || this.selection.close(),
    )
    this.observe(() => this.list.pages.isLoaded && !this.isLoginPromptOpen, this.offerTour)
  }

  async onWillEnter() {
    const param = ordersScreen.take()
    this.observe(() => this.isSocketUp, this.onSocketChange)
    if (this.isSocketUp) this.isNotLive = false
    else this.onSocketChange(false)

    // A return keeps kind, mode and filters, but orders may have changed meanwhile.
    if (this.isOpened && (!param || param === 'stop')) return this.doRefresh()
    checkGuestMode()
    if (typeof param === 'object') this.kind = kindOfParam(param)
    await this.preferences.read()
    this.isOpened = true
    this.positions.netpositionSelection =
      this.preferences.positionsView ?? this.positions.netpositionSelection
    SocketIoServiceService.reconnect()
    await Promise.all([this.showHanded(param), this.positions.getNetPositionData()])
  }

  onDidEnter() {
    return openPushed()
  }

  onWillLeave() {
    this.selection.close()
    this.showSearch = this.showOrderTypePopup = this.filter.showFilterPopup = false
    this.askedFundSheet = undefined
    this.tour.end()
  }

  onBack() {
    return this.tour.end()
  }

  goBacktoSDK() {
    void SdkCommunicationService.exitZolt('back', true)
  }

  onOrderTypeChange(kind: OrderKind) {
    if (kind === this.kind) return
    this.showOrderTypePopup = false
    this.scrip = 'orders'
    return this.show(kind, this.preferences.modeOf(kind))
  }

  segmentChanged(mode: OrderMode | undefined) {
    if (!mode || mode === this.mode) return
    this.logActivity(`${this.orderTypeDesp.toUpperCase()}_${mode.toUpperCase()}_ORDERS`, mode)
    this.preferences.saveMode(this.kind, mode)
    return this.show(this.kind, mode)
  }

  showOrderFilterPopup() {
    this.logActivity('FILTER_ORDERS', 'FILTER')
    this.filter.showFilterPopup = true
  }

  /** The socket rests after a series of failed attempts. A request for fresh data starts it at once. */
  async doRefresh(readOrders = this.reload) {
    SocketIoServiceService.reconnect()
    await Promise.all([readOrders(), this.positions.getNetPositionData()])
  }

  /** The live price that an order's row shows. A multileg order has no price of its own. */
  tickOf(order: Order) {
    return order.kind === Kind.multileg ? undefined : this.quotes.tick(scripKeyOf(order))
  }

  cancelAllOrders() {
    const { query, pages, pageNo, counts } = this.list
    if (!this.cancelCount) return
    cancelOrdersScreen.go({
      kind: query.kind,
      orders: this.filterOrderBookData.filter(isCancellable),
      choices: this.filter.applied,
      count: Number(counts?.open_records) || 0,
      pageNo,
      hasMore: pages.hasMore,
    })
  }

  private showHanded(param: OrdersPageParam | undefined) {
    if (typeof param !== 'object') return this.show(Kind.normal, this.preferences.modeOf(Kind.normal))
    if (param.type === 'mutualfund') this.scrip = param.scrip === 'systematicorders' ? param.scrip : 'orders'
    const kind = kindOfParam(param)
    return this.show(kind, param.mode ?? this.preferences.modeOf(kind))
  }

  private async show(kind: OrderKind, mode: OrderMode) {
    this.kind = kind
    this.mode = mode
    this.askedFundSheet = undefined
    this.visibleIds = []
    this.filter.clearFilter()
    if (kind !== Kind.mutualFund) await this.list.open({ kind, mode })
  }

  /** A socket that is back replays nothing, which `reload` makes good. */
  private onSocketChange(isUp: boolean) {
    this.endLiveTimer?.()
    this.endLiveTimer = this.after(isUp ? SOCKET_LOGIN_MS : NOT_LIVE_AFTER_MS, () => {
      this.isNotLive = !isUp
    })
  }

  private offerTour(isReady: boolean) {
    if (isReady) this.after(500, this.tour.startUserJourney)
  }

  private logActivity(name: string, type: string) {
    AnalyticsService.logActivities(name, { type, userID: g.User.userId, orderType: this.orderTypeDesp })
  }
}
