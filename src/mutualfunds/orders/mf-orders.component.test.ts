import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { toastservice } from '@/core/dialogs'
import { make } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { browser } from '@/platform/browser'
import { TransactionService } from '@/services'
import { fundOrder } from '@/services/records/mutual-funds/fund-orders'
import { dateWindow } from './fund-order-filter'
import { MfOrdersComponent } from './mf-orders.component'

vi.mock('@/core/dialogs')

const row = (transaction_number: string, amc_code: string, scheme_name: string, transaction_type = 'P') =>
  fundOrder({
    transaction_number,
    amc_code,
    scheme_name,
    transaction_type,
    order_status: 1,
    scheme_type: 'EQUITY',
  })
const current = [row('1', 'HILL', 'Beta'), row('2', 'COAST', 'Alpha', 'R'), row('3', 'HILL', 'Gamma')]
const past = [row('9', 'HILL', 'Old')]

let read: ReturnType<typeof vi.spyOn>
beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2025, 2, 31, 12), toFake: ['Date'] })
  read = vi
    .spyOn(TransactionService, 'getMFCurrentdayAndHistoric')
    .mockImplementation(({ OBType }) =>
      Promise.resolve({ status: 'success', data: OBType === 'H' ? past : current }),
    )
})

const open = async () => {
  const props = reactive({ scrip: 'orders', mode: 'all' })
  const page = make(MfOrdersComponent, { props })
  page.onCreate()
  await page.onWillEnter()
  return { page, props, names: () => page.orders.shown.map(({ scheme_name }) => scheme_name).join() }
}

test.each([
  [{ dateFilter: 'ONEMONTH' }, '3-3-2025', '31-3-2025'],
  [{ dateFilter: 'CURRMONTH' }, '1-3-2025', '31-3-2025'],
  [{ dateFilter: undefined }, '31-12-2024', '31-3-2025'],
  [
    { dateFilter: 'CUSTOMDATE', range: { from: new Date(2024, 1, 29), to: new Date(2024, 2, 5) } },
    '29-2-2024',
    '5-3-2024',
  ],
] as const)('the days of %j', (choice, fromDate, toDate) => {
  expect(dateWindow({ range: undefined, ...choice })).toEqual({ fromDate, toDate })
})

test('filters narrow the list, a date asks for past days, and without them the current orders come back', async () => {
  const { page, names } = await open()
  const { filter } = page
  filter.setMFFilterType('amc_code', 'HILL')
  filter.setOrdersFilter('sortalpha', 'desc')
  filter.applyMFSortFilter()
  expect(names()).toBe('Gamma,Beta')
  expect(read).toHaveBeenCalledTimes(1)

  filter.setDateFilter('ONEMONTH')
  filter.applyMFSortFilter()
  await vi.waitFor(() => expect(names()).toBe('Old'))
  expect(read).toHaveBeenLastCalledWith(
    expect.objectContaining({ OBType: 'H', fromDate: '3-3-2025', subOrderStatus: -1 }),
  )
  expect(page.orders.shown[0]!.modifyCancelbutton.isCancelAllow).toBe(false)

  filter.chips.find(({ text }) => text.startsWith('Date'))!.clear()
  await vi.waitFor(() => expect(names()).toBe('Gamma,Beta'))
})

test('another mode begins at its first page, without filters; a refusal is a failure', async () => {
  const { page, props, names } = await open()
  page.filter.setOrdersFilter('orderType', 'SELL')
  page.filter.applyMFSortFilter()
  expect(names()).toBe('Alpha')
  read.mockResolvedValue({ status: 'error', message: 'Busy' })
  props.mode = 'open'
  await vi.waitFor(() => expect(page.orders.failed).toBe('first'))
  expect(page.filter.isFilterApply).toBe(false)
  expect(read).toHaveBeenLastCalledWith(expect.objectContaining({ pageNo: 1, subOrderStatus: 1 }))
})

test('an open sheet follows its order: what has lapsed overnight can no longer be paid', async () => {
  const unpaid = { ...current[0]!, order_status: 10, pg_exchange_url: 'https://pay' }
  read.mockResolvedValue({ status: 'success', data: [unpaid] })
  const { page } = await open()
  const { details, orders } = page
  await details.viewMFOrderDetails(orders.rows[0]!)
  const shown = () => [details.showPopup, details.selectedMFOrder!.PayBtn]
  expect(shown()).toEqual([true, true])

  read.mockResolvedValue({ status: 'success', data: [{ ...unpaid, order_status: 4 }] })
  await page.onWillEnter()
  expect(shown()).toEqual([true, false])
  read.mockResolvedValue({ status: 'success', data: [] })
  await page.onWillEnter()
  expect(details.showPopup).toBe(false)
})

const closes = ({ details }: MfOrdersComponent) => details.closeMFDetailPopUp()
test.each<[string, object[] | undefined, (page: MfOrdersComponent) => unknown, number, number]>([
  ['nothing has changed', [{}, {}], () => {}, 1, 0],
  ['the order was rejected', [{ order_status: 4 }, {}], () => {}, 0, 1],
  ['the order has left the list', [], () => {}, 0, 1],
  ['the list cannot be read', undefined, () => {}, 0, 1],
  ['the client closes the sheet', [{}, {}], closes, 0, 0],
  ['the client closes the sheet of an order that has left the list', [], closes, 0, 0],
  [
    'the client opens another sheet',
    [{}, {}],
    ({ details, orders }) => details.viewMFOrderDetails(orders.rows[1]!),
    0,
    0,
  ],
  [
    'the client closes the sheet and opens it again',
    [{}, {}],
    (page) => {
      closes(page)
      void page.details.viewMFOrderDetails(page.orders.rows[0]!)
    },
    0,
    0,
  ],
  ['the client changes the order', [{}, {}], ({ details }) => details.modifyMFOrder(), 0, 0],
  ['the client taps twice', [{}, {}], ({ details }) => details.payNow(), 1, 0],
  ['the client cancels the order', [{}, {}], ({ details }) => details.showConfirmCancelMFOrder(), 0, 0],
])('"Pay Now" looks at the order first: %s', async (_, changes, act, opened, told) => {
  const unpaid = current.map((one) => ({ ...one, order_status: 10, pg_exchange_url: 'https://pay' }))
  read.mockResolvedValue({ status: 'success', data: unpaid })
  const openInApp = vi.spyOn(browser, 'openInApp').mockResolvedValue({ onExit() {} } as never)
  vi.clearAllMocks()
  g.dConfigMaster.Add('APP_MF_PG_URL_MODE', '2')
  const { page } = await open()
  await page.details.viewMFOrderDetails(page.orders.rows[0]!)
  read.mockResolvedValue({
    status: changes ? 'success' : 'error',
    data: changes?.map((change, at) => ({ ...unpaid[at], ...change })),
  })
  const paid = page.details.payNow()
  void act(page)
  await paid
  expect(openInApp).toHaveBeenCalledTimes(opened)
  expect(toastservice.showWithButton).toHaveBeenCalledTimes(told)
})

test('an open sheet keeps an order of a later page, also when that page cannot be read', async () => {
  const pages = [
    Array.from({ length: settings.ordersPerPage }, (_, at) => row(`A${at}`, 'HILL', 'Beta')),
    current,
  ]
  const answer = ({ pageNo }: { pageNo: number }) =>
    Promise.resolve({ status: 'success', data: pages[pageNo - 1] ?? [] })
  read.mockImplementation(answer)
  const { page } = await open()
  await page.orders.more()
  await page.details.viewMFOrderDetails(page.orders.rows.at(-1)!)
  await page.onWillEnter()
  expect([page.details.showPopup, page.details.selectedMFOrder]).toEqual([true, page.orders.rows.at(-1)])
  read.mockImplementation((query: { pageNo: number }) =>
    query.pageNo > 1 ? Promise.reject() : answer(query),
  )
  await page.onWillEnter()
  expect([page.details.showPopup, page.orders.failed]).toEqual([true, 'next'])
})

test('the totals of a plan cover every page of its instalments', async () => {
  const { page } = await open()
  const one = {
    units: 0.1,
    installment_amount: 2500,
    transaction_date: '2025-01-05',
    order_status_text: 'COMPLETED',
  }
  const detail = vi.spyOn(TransactionService, 'getSystematicOrderDetail').mockImplementation(({ pageNo }) =>
    Promise.resolve({
      status: 'success',
      data: { SIPBaseOrders: [], SIPChildOrders: Array(pageNo === 1 ? 10 : 4).fill(one) },
    }),
  )
  const plan = { ...page.orders.rows[0]!, transaction_type: 'SIP', sip_registration_number: ' ' }
  await page.details.viewMFOrderDetails(plan)
  expect(page.details.totals).toEqual({
    totalUnits: '1.4000',
    totalAmount: '35000.00',
    totalredeemedUnits: '1.4000',
  })
  expect(detail).toHaveBeenLastCalledWith({ SIPRegNo: '0', pageNo: 2, noOfRecordPerPage: 10 })

  detail.mockRejectedValue(new Error('offline'))
  await page.details.viewMFOrderDetails(plan)
  expect(page.details.selectedMFOrderHistory.state).toBe('failed')
})
