// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { SipPlan } from '../sip/plan'
import { closeTickets, logIn, openTicket, scrips } from './testing/open-ticket'

const { TZ } = process.env
beforeEach(() => {
  vi.useFakeTimers()
  logIn()
})
afterEach(() => {
  closeTickets()
  vi.useRealTimers()
  process.env.TZ = TZ
})

// The first time is the day before in Los Angeles, the second the day after in Auckland.
const zones = ['America/Los_Angeles', 'Asia/Kolkata', 'Pacific/Auckland']
const times = ['2025-06-27T04:30:00Z', '2025-06-27T12:30:00Z']
test.each(zones.flatMap((zone) => times.map((time) => [zone, time] as const)))(
  'in %s at %s the days are those that the broker counts',
  (zone, time) => {
    process.env.TZ = zone
    vi.setSystemTime(time)
    const { validity } = openTicket(scrips.nse, { productType: 'DELIVERY', validity: 'GTD' })
    expect(validity.window).toEqual({ min: new Date(2025, 5, 28), max: new Date(2025, 6, 27) })
    validity.onCurrentDateChanged(new Date(2025, 5, 30))
    expect([validity.GTDNoOfDays, validity.GTDDate]).toEqual([3, 'Mon Jun 30 2025'])

    const placed = { productType: 'DELIVERY', validity: 'GTD', day: 5, orderTime: '2025-06-25 09:16:00' }
    const pending = openTicket(scrips.nse, { pageSource: c.C_V_ORDERBOOK_PAGENO, ...placed }).validity
    expect([pending.GTDNoOfDays, pending.GTDDate]).toEqual([3, 'Mon Jun 30 2025'])

    const plan = new SipPlan()
    plan.dateChangedEQ(new Date(2025, 5, 26))
    const { frequency_details } = plan.requestFor(scrips.nse, 'BUY')
    expect(frequency_details.frequency_start_date).toBe('27-06-2025')
  },
)

test('a form that was open overnight still ends the order on the chosen day', () => {
  vi.setSystemTime('2025-06-27T04:30:00Z')
  const { validity } = openTicket(scrips.nse, { productType: 'DELIVERY', validity: 'GTD', day: 5 })
  expect(validity.GTDNoOfDays).toBe(5)
  vi.setSystemTime('2025-06-28T04:30:00Z')
  expect([validity.GTDNoOfDays, validity.GTDDate]).toEqual([4, 'Wed Jul 02 2025'])
})
