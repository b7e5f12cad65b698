import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { indianDay, indianNow, indianToday, untilIndianMidnight } from './indian-time'

const { TZ } = process.env
beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  process.env.TZ = TZ
})

test.each(['America/Los_Angeles', 'Asia/Kolkata', 'Pacific/Auckland'])(
  'the day is that of India on a phone in %s',
  (zone) => {
    process.env.TZ = zone
    vi.setSystemTime('2026-12-26T18:40:00Z')
    const now = indianNow()
    expect([now.getDate(), now.getHours(), now.getMinutes()]).toEqual([27, 0, 10])
    expect([indianToday().getDate(), indianToday(5).getDate()]).toEqual([27, 1])
    expect([indianDay(), indianDay(-30)]).toEqual(['2026-12-27', '2026-11-27'])
    expect(untilIndianMidnight()).toBe((23 * 60 + 50) * 60_000)
  },
)
