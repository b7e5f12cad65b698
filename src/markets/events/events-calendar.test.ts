import { beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { CDSServicesProvider } from '@/services'
import { EventsCalendar } from './events-calendar'

vi.mock('@/core/log', async (real) => ({ ...(await real<object>()), logError: vi.fn() }))
const allowed = vi.spyOn(CommonMethods, 'isMktDataAllowed')
const getEventData = vi.spyOn(CDSServicesProvider, 'getEventData')

const listing = (MarketSegmentId: number, MAVOCode: number) => ({ MarketSegmentId, MAVOCode, Symbol: 'ITC ' })
const event = (EventDate: string, EventType: string, more = {}) => ({
  Title: `${EventType} of ITC`,
  EventType,
  EventDate,
  Description: '',
  ScripData_NSE: '-',
  ScripData_BSE: '-',
  ...more,
})
const reply = (...resultset: object[]) =>
  ({ req: '', resp: { ResponseObject: { type: 'success', resultset } } }) as never

let calendar: EventsCalendar
beforeEach(() => {
  vi.clearAllMocks()
  allowed.mockReturnValue(true)
  calendar = new EventsCalendar()
  calendar.currentDate = new Date(2025, 11, 19)
})

test('a day shows its own events, narrowed to one type', async () => {
  getEventData.mockResolvedValue(
    reply(
      event('19-Dec-2025', 'Dividend', { ScripData_BSE: listing(c.C_V_MAPPED_BSE_CASH, 7) }),
      event('19-Dec-2025', 'Split'),
      event('20-Dec-2025', 'Bonus'),
      event('soon', 'Rights'),
    ),
  )
  await calendar.reach()
  await calendar.reach()
  expect(getEventData).toHaveBeenCalledExactlyOnceWith('01-Dec-2025', '31-Dec-2025')
  expect(calendar.allEventType).toEqual(['Dividend', 'Split'])
  expect(calendar.selectedDateEvents[0]).toMatchObject({
    eveDate: "19 Dec '25",
    scrip: { symbol: 'ITC', key: { MktSegId: c.C_V_BSE_CASH, token: 7 } },
  })
  calendar.setEventFilter('Split')
  calendar.applyEventsFilter()
  expect(calendar.selectedDateEvents.map(({ eventType }) => eventType)).toEqual(['Split'])
  expect([19, 20].map((day) => calendar.hasEvents(new Date(2025, 11, day)))).toEqual([true, false])
  await calendar.onCurrentDateChanged(new Date(2025, 11, 20))
  expect([calendar.selectedDateEvents, calendar.eventFilterType]).toEqual([[], 'Split'])
  calendar.clearEventsFilter()
  expect(calendar.selectedDateEvents).toHaveLength(1)
  expect(getEventData).toHaveBeenCalledOnce()
})

test('the month on show wins over a late reply, and a failure leaves no old events under a new date', async () => {
  let answerDecember = (_: never) => {}
  getEventData.mockReturnValueOnce(new Promise((resolve) => (answerDecember = resolve)))
  const december = calendar.reach()
  getEventData.mockResolvedValueOnce(reply(event('19-Jan-2026', 'Bonus')))
  await calendar.onCurrentDateChanged(new Date(2026, 0, 19))
  answerDecember(reply(event('19-Dec-2025', 'Dividend')))
  await december
  expect(calendar.selectedDateEvents.map(({ eventType }) => eventType)).toEqual(['Bonus'])

  getEventData.mockRejectedValueOnce(new Error('offline'))
  await calendar.onCurrentDateChanged(new Date(2026, 1, 19))
  expect([calendar.events.state, calendar.selectedDateEvents]).toEqual(['failed', []])
  getEventData.mockResolvedValueOnce(reply(event('19-Feb-2026', 'Split')))
  await calendar.getEventData()
  expect(calendar.selectedDateEvents).toHaveLength(1)
})

test.each([
  [{ ScripData_BSE: listing(c.C_V_MAPPED_BSE_CASH, 7) }, 'ITC'],
  [{ Description: 'The meeting is in Kolkata' }, 'The meeting is in Kolkata'],
  [{}, 'AGM'],
])('an event without a title is named by what is known of it', async (more, title) => {
  getEventData.mockResolvedValue(reply(event('19-Dec-2025', 'AGM', { Title: '', ...more })))
  await calendar.reach()
  expect(calendar.selectedDateEvents[0]!.title).toBe(title)
})

test('the day moves on overnight, but not from one that the user has chosen', async () => {
  getEventData.mockResolvedValue(reply(event('01-Jan-2026', 'Split')))
  vi.useFakeTimers({ now: new Date('2025-12-31T12:00:00Z'), toFake: ['Date'] })
  const [left, chosen] = [new EventsCalendar(), new EventsCalendar()]
  await chosen.onCurrentDateChanged(new Date(2025, 11, 24))
  vi.setSystemTime('2025-12-31T20:00:00Z')
  await Promise.all([left.beginDay(), chosen.beginDay()])
  vi.useRealTimers()
  expect(left.selectedDateEvents).toHaveLength(1)
  expect([left.dayText, chosen.dayText]).toEqual(['1 Jan 2026', '24 Dec 2025'])
})
