// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { future, scrip } from '@/core/database/testing/sample-rows'
import { AlertService } from '@/core/dialogs'
import { g } from '@/core/state'
import { spreadTicket } from '@/multileg/multileg.routes'
import { go } from '@/ui/stack'
import { orderTicket } from '../orderentry.routes'
import { openOrder } from './open-order'

vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), go: vi.fn() }))
const openTicket = vi.spyOn(orderTicket, 'go')
const openSpreadTicket = vi.spyOn(spreadTicket, 'go')
const isAllowed = vi.spyOn(CommonMethods, 'isLoginAllowed')
const alert = vi.spyOn(AlertService, 'showAlert').mockResolvedValue()
const guestAlert = vi.spyOn(AlertService, 'showAlertForGuestUser').mockResolvedValue()
const scripWith = (nSpread = 0) => CommonMethods.getScripObject(scrip({ nSpread })).scripDetail

beforeEach(() => {
  vi.clearAllMocks()
  isAllowed.mockReturnValue(true)
  g.User.isGuestUser = false
})

test.each([
  ['B', 0, 'orderentry', c.C_V_ORDER_BUY],
  ['S', 0, 'orderentry', c.C_V_ORDER_SELL],
  ['B', 1, 'spread-orderentry', c.C_V_ORDER_SELL],
  ['S', 1, 'spread-orderentry', c.C_V_ORDER_BUY],
] as const)('"%s" with spread %i opens %s with the side %s', (side, spread, route, buySell) => {
  openOrder(side, scripWith(spread))
  expect(vi.mocked(go).mock.calls).toEqual([[route]])
  expect((spread ? openSpreadTicket : openTicket).mock.lastCall?.[0]).toMatchObject({
    buySell,
    scripDetl: { symbol: 'SBIN' },
    pageSource: c.C_V_MARKETWATCH_PAGENO,
  })
})

test.each([0, 1])(
  'a contract whose lot is not known gets no ticket (spread %i), and the client is told',
  (nSpread) => {
    openOrder('B', CommonMethods.getScripObject(future(9, { nSpread, nRegularLot: '' })).scripDetail)
    expect(go).not.toHaveBeenCalled()
    expect(alert).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('lot size'), 'Order Error!')
    openOrder('B', CommonMethods.getScripObject(scrip({ nRegularLot: '' })).scripDetail)
    expect(openTicket.mock.lastCall?.[0].scripDetl?.MarketLot).toBe(1)
  },
)

test.each([
  ['2025-06-26T18:29:00Z', 1],
  ['2025-06-26T18:31:00Z', 0],
])(
  'at %s a ticket for a contract of 26 June opens %i times: its last day ends at midnight in India',
  (time, count) => {
    vi.useFakeTimers({ now: new Date(time), toFake: ['Date'] })
    openOrder('B', Object.assign(scripWith(), { ExpiryDate: '26JUN2025' }))
    vi.useRealTimers()
    expect([openTicket.mock.calls.length, alert.mock.calls.length]).toEqual([count, 1 - count])
  },
)

test("the caller's page source and fields replace the defaults", () => {
  const pageSource = c.C_V_BESTFIVE_PAGENO
  openOrder('B', scripWith(), { pageSource, fields: { orderQty: 5, orderPrice: 101.5 } })
  expect(openTicket.mock.lastCall?.[0]).toMatchObject({ pageSource, orderQty: 5, orderPrice: 101.5 })
})

test('no ticket opens without the segment or for a guest, who sees the prompt that the caller chose', () => {
  isAllowed.mockReturnValueOnce(false)
  openOrder('B', scripWith())
  g.User.isGuestUser = true
  openOrder('B', scripWith())
  openOrder('B', scripWith(), { guestPrompt: 'order' })
  expect(go).not.toHaveBeenCalled()
  expect(guestAlert).toHaveBeenCalledOnce()
  expect(alert.mock.calls).toEqual([
    ['You are not allowed to trade in this segment.', 'Order Error!'],
    ['Register now to access this feature!', 'Order Error!'],
  ])
})
