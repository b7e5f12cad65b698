import { afterEach, beforeEach, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { clsScripDetail, clsScripKey } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { validitiesOf } from '@/exchange/offered-orders'
import { clsTradingMethod } from '@/market'
import { writeSlicingSwitch } from '@/orderentry/public/slicing-switches'
import { TransactionService, type NetPositionRow } from '@/services'
import { squareOffOrders, squareOffTicket } from '../positions.routes'
import { scripOf } from '../rows/scrip-of'
import type { IntropOrderentryPage } from '../square-off/introp-orderentry.page'
import type { SquareOffScreen } from '../square-off/square-off-screen'
import type { SquareoffOrdersPage } from '../square-off/squareoff-orders.page'
import { legOf, row, signIn, withOverall } from './positions'

// The square-off screens with a gateway behind them. The importing test mocks the dialogs and the scrip lookup.

vi.spyOn(console, 'error').mockImplementation(() => {})

export const bulk = vi.spyOn(TransactionService, 'bulkOrderEntry')
export const reads = vi.spyOn(TransactionService, 'getNetPositionAll')
export const toast = vi.mocked(toastservice.showAtBottom)
export const toastWithButton = vi.mocked(toastservice.showWithButton)
export const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
export const accepted = { status: 'success', data: { orderId: '1' } }
export const refused = { status: 'error', message: 'Over the freeze quantity' }
export const reply = (...data: object[]) => ({ status: 'success', data }) as never

export const future = (quantity: number, changes: Partial<NetPositionRow> = {}) =>
  row('future', quantity, 100, {
    exchange: 'NSE_FO',
    instrument: 'FUTIDX',
    market_lot: 75,
    max_single_transaction_qty: 1800,
    ...changes,
  })
export const dollar = (lots: number) => row('dollar', lots, 83, { exchange: 'BSE_CUR', instrument: 'FUTCUR' })
export const gold = (lots: number) => row('gold', lots, 62_000, { exchange: 'MCX_FO', instrument: 'FUTCOM' })

const contracts: Record<string, Partial<clsScripDetail>> = {
  future: { ExchangeName: 'NSE', InstrumentName: 'FUTIDX', MarketLot: 75 },
  dollar: { InstrumentName: 'FUTCUR', MarketLot: 1000 },
  gold: { InstrumentName: 'FUTCOM', MarketLot: 100 },
}

export function gatewayHas({
  ordinary,
  interop = [],
}: {
  ordinary: NetPositionRow[]
  interop?: NetPositionRow[]
}) {
  reads.mockImplementation(async (view) => ({
    status: 'success',
    data: withOverall(view ? interop : ordinary),
  }))
}

const pages: SquareOffScreen[] = []
export function open<Page extends SquareoffOrdersPage | IntropOrderentryPage>(
  cls: new () => Page,
  rows: NetPositionRow[],
  legs = rows.map(legOf),
) {
  gatewayHas({ ordinary: rows })
  for (const handover of [squareOffOrders, squareOffTicket]) handover.put(legs)
  const page = make(cls)
  page.onCreate()
  page.lifespan.enter()
  pages.push(page)
  return page
}

export async function send(page: SquareOffScreen) {
  await page.confirm()
  await page.squareOffAllOrders()
  return bulk.mock.lastCall?.[0] ?? []
}

beforeEach(async () => {
  vi.clearAllMocks()
  signIn()
  vi.spyOn(g.ExchManager, 'populateValidity').mockImplementation((_, segment) => validitiesOf(segment))
  g.User.ClientFacilityTemplate.Add('ORDERSLICING', '1')
  await writeSlicingSwitch(c.C_V_NSE_DERIVATIVES, true)
  await LocalStorageService.setObject(c.LOCAL_STORAGE_PREFERRED_ORDER_SELECTION, {})
  vi.useFakeTimers()
  bulk.mockImplementation(async (orders) => reply(...orders.map(() => accepted)))
  vi.mocked(scripOf).mockImplementation(async ({ exchange, token }) => {
    const scripDet = new clsScripKey(clsTradingMethod.getMktSegFromApiExchangeName(exchange), token)
    return Object.assign(
      new clsScripDetail(),
      { scripDet, InstrumentName: 'EQUITIES', PriceTick: 5 },
      contracts[token],
    )
  })
})

afterEach(async () => {
  for (const page of pages.splice(0)) page.lifespan.finish()
  await vi.runOnlyPendingTimersAsync()
  vi.useRealTimers()
})
