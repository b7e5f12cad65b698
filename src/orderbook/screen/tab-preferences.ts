import { Kind, type OrderKind } from '@/account/order-rows'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import type { OrderMode } from '../orderbook.routes'

interface StoredTabs {
  orders?: Record<string, OrderMode>
  portfolio?: { Positions?: 'daily' | 'expiry' }
}

const members: Partial<Record<OrderKind, string>> = {
  [Kind.normal]: 'normal_order',
  [Kind.spread]: 'spread_order',
  [Kind.multileg]: 'multileg_order',
  [Kind.gtd]: 'gtd_order',
  [Kind.sip]: 'eqsip_order',
}

/** The mode in which the user last saw each kind of order, and the view of the positions. Kept per user and device. */
export class TabPreferences {
  private readonly key = `${g.User.userId}_${c.LOCAL_STORAGE_USER_TAB_PREFERENCE}`
  private stored: StoredTabs = {}

  /** An unreadable record counts as none. */
  async read() {
    try {
      this.stored =
        (JSON.parse((await LocalStorageService.getItem<string>(this.key)) ?? '') as StoredTabs) ?? {}
    } catch {
      this.stored = {}
    }
  }

  get positionsView() {
    return this.stored.portfolio?.Positions
  }

  modeOf(kind: OrderKind): OrderMode {
    const mode = this.stored.orders?.[members[kind] ?? '']
    return mode === 'open' || mode === 'completed' ? mode : 'all'
  }

  saveMode(kind: OrderKind, mode: OrderMode) {
    const member = members[kind]
    if (member) this.save({ orders: { ...this.stored.orders, [member]: mode } })
  }

  savePositionsView(Positions: 'daily' | 'expiry') {
    this.save({ portfolio: { ...this.stored.portfolio, Positions } })
  }

  private save(change: StoredTabs) {
    this.stored = { ...this.stored, ...change }
    LocalStorageService.setObject(this.key, this.stored).catch(() => {})
  }
}
