import { afterEach, expect, test, vi } from 'vitest'
import { barsOf, isIntraday, momentText, wallClock } from './price-points'

afterEach(() => vi.unstubAllEnvs())

const opening = (Date.UTC(2025, 5, 27, 9, 15) - Date.UTC(1980, 0, 1)) / 1000
const barsAfter = (...seconds: number[]) =>
  barsOf(seconds.map((after) => ({ time: opening + after, close: 1 })))

test('points are sorted, and duplicates and broken ones are dropped', () => {
  const bars = barsOf([
    { time: 120, close: 3 },
    { time: 60, close: 1 },
    { time: 60, close: 2 },
    { time: 180, close: NaN },
    { time: NaN, close: 4 },
    { time: 240, close: -5 },
  ])
  expect(bars.map(({ close }) => close)).toEqual([2, 3, -5])
})

test.each(['Asia/Kolkata', 'America/New_York'])('times are Indian on a phone in %s', (zone) => {
  vi.stubEnv('TZ', zone)
  const { time } = barsAfter(0)[0]!
  expect([momentText(time, true), momentText(time, false)]).toEqual(['27 Jun 09:15', '27 Jun 2025'])
  expect(wallClock(time).toString()).toContain('Jun 27 2025 09:15:00')
})

test('daily bars are told from intraday ones', () => {
  expect(isIntraday(barsAfter(0, 86_400, 86_460))).toBe(true)
  expect(isIntraday(barsAfter(0, 86_400, 4 * 86_400))).toBe(false)
})
