import { vi } from 'vitest'
import { clsUser } from '@/core/records'
import { d, g } from '@/core/state'
import { TransactionService, type Reset, type TradeBookRow } from '@/services'

/** For tests: a signed-in user, and a gateway that serves `rows` as whichever order list is requested. */
export class OrderGateway {
  rows: object[] = []
  trades: TradeBookRow[] = []
  /** The first page in the reply cache. */
  cached?: object[]
  /** "orders 1 -1": the list, the page and the status code of each request. */
  asked: string[] = []
  tradeRequests = 0
  /** Runs before each reply: it may delay it, or throw. */
  before: (page: number) => unknown = () => {}
  status = 'success'

  constructor(pageSize = 20) {
    g.ClearGlobalObjects()
    g.User = Object.assign(new clsUser(), { userId: 'A', sessionId: 'token' })
    g.isSocketIOConnected = d.NetWorkConnected = true
    g.dConfigMaster.Remove('APP_ORDER_PAGE_SIZE')
    g.dConfigMaster.Add('APP_ORDER_PAGE_SIZE', String(pageSize))

    const serve = async (name: string, page: number, which: number, reset?: Reset) => {
      if (reset === 'false') return (this.cached ? { status: 'success', data: this.cached } : {}) as never
      this.asked.push(`${name} ${page} ${which}`)
      const data = this.rows.slice((page - 1) * pageSize, page * pageSize)
      const metadata = { open_records: this.rows.length, completed_records: 0, all_records: this.rows.length }
      await this.before(page)
      return { status: this.status, data, metadata } as never
    }
    const lists = { getOrderBook: 'orders', getGTDOrderBook: 'gtd', getEQSIPOrderBook: 'sips' } as const
    for (const [call, name] of Object.entries(lists))
      vi.spyOn(TransactionService, call as keyof typeof lists).mockImplementation((page, _, which, reset) =>
        serve(name, page, which, reset),
      )
    vi.spyOn(TransactionService, 'getMultilegOrderBook').mockImplementation((page, _, type, which, reset) =>
      serve(type, page, which, reset),
    )
    vi.spyOn(TransactionService, 'getTradeBookFromOrderId').mockImplementation(
      async (_, ids = [], page = 1) => {
        this.tradeRequests++
        const asked = this.trades.filter(({ order_id }) => ids.includes(order_id))
        return { status: 'success', data: asked.slice((page - 1) * 100, page * 100) }
      },
    )
  }
}
