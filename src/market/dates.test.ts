import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { clsTradingMethod as trading } from '@/market'

const secondsTo = (year: number, month: number, day: number) =>
  (Date.UTC(year, month - 1, day) - Date.UTC(1980, 0, 1)) / 1000

// Expiries are days of the exchange, wherever the phone is; New York also changes its clocks.
describe.each(['Asia/Kolkata', 'America/New_York'])('in %s', (zone) => {
  beforeEach(() => {
    vi.stubEnv('TZ', zone)
    vi.useFakeTimers()
  })
  afterEach(() => {
    vi.useRealTimers()
    vi.unstubAllEnvs()
  })

  test('seconds since 1980 and 1970 are wall-clock times', () => {
    expect([0, 86400, `${secondsTo(2024, 7, 25)}`].map((seconds) => trading.convertToDate(seconds))).toEqual([
      '01JAN1980',
      '02JAN1980',
      '25JUL2024',
    ])
    expect(trading.convertToDate(secondsTo(2024, 7, 25), 'dd-MMM-yyyy')).toBe('25-Jul-2024')
    expect(trading.convertToDate('')).toBe('')
    expect(trading.convertToDateObj(secondsTo(2024, 7, 25) + 9 * 3600 + 15 * 60).getHours()).toBe(9)
    expect(trading.getDateTime(secondsTo(2024, 6, 27) + 36930)).toBe('2024-06-27 101530')
    expect(trading.convertToDateWith1970(0)).toBe('01JAN1970')
    expect(trading.getDateVistrel(3723)).toBe('01 JAN 1:2:3')
    expect(trading.getLastLogonTime(19 * 3600)).toBe('02 JAN 0:30:0')
  })

  test('a contract lives until the end of its expiry day in India', () => {
    const expiry = secondsTo(2024, 7, 25)
    const livesAt = (...at: [number, number, number, number, number]) => {
      vi.setSystemTime(Date.UTC(...at) - 5.5 * 3_600_000)
      return trading.removeExpiriedScrip(expiry)
    }
    expect([livesAt(2024, 6, 24, 12, 0), livesAt(2024, 6, 25, 23, 59), livesAt(2024, 6, 26, 0, 0)]).toEqual([
      true,
      true,
      false,
    ])
    expect([0, '0', '', '-', undefined].map(trading.removeExpiriedScrip)).toEqual([
      true,
      true,
      true,
      true,
      true,
    ])
  })

  test.each([
    ['3/5/2024 14:05', '2 minutes ago'],
    ['3/5/2024 14:06:09', '1 minute ago'],
    ['05-Mar-2024 14:07:08', '1 second ago'],
    ['05-Mar-2024 14:07:09', '0 second ago'],
    ['3/5/2024 15:00', '0 second ago'],
    ['03/04/2024 14:00:00', '1 day ago'],
    ['2/5/2022 10:00', '2 years ago'],
    ['yesterday', ''],
  ])('news of %s is %s', (text, age) => {
    vi.setSystemTime(new Date(2024, 2, 5, 14, 7, 9, 500))
    expect(trading.getAgoTIme(text)).toBe(age)
  })

  test.each([
    ['1/31/2024 22:00', '2024-02-01T08:00', '10 hours ago'],
    ['2/29/2024 22:00', '2024-03-01T08:00', '10 hours ago'],
    ['12/31/2023 08:00', '2024-01-01T08:00', '1 day ago'],
    // In New York the night is an hour shorter.
    ['3/9/2024 08:00', '2024-03-10T08:00', '1 day ago'],
    ['2/5/2023 08:00', '2023-03-05T08:00', '1 month ago'],
    ['3/5/2022 08:00', '2023-03-05T08:00', '1 year ago'],
  ])('news of %s is at %s %s', (text, now, age) => {
    vi.setSystemTime(new Date(now))
    expect(trading.getAgoTIme(text)).toBe(age)
  })

  test('texts that hold a date', () => {
    for (const text of ['2024-MAR-5 09:07:03', '2024 MAR 05 09:07:03', '2024:MAR:05 09:07:03'])
      expect(trading.convertToDateTime(text)).toEqual(new Date(2024, 2, 5, 9, 7, 3))
    expect(trading.convertToDateTime('')).toBeUndefined()
    expect(
      ['03/05/2024 14:07:09', '12/05/2024 00:15:00', '05-Mar-2024 12:00'].map(trading.getDateandTime),
    ).toEqual(["05 MAR '24 02:07:09 PM", "05 DEC '24 12:15:00 AM", "05 MAR '24 12:00:00 PM"])
  })
})

test('expiry texts sort by date', () => {
  const expiries = ['01FEB2024', '25JAN2024', '29AUG2023', '05JAN2024']
  expect(expiries.sort((a, b) => trading.getiOSDateTime(a) - trading.getiOSDateTime(b))).toEqual([
    '29AUG2023',
    '05JAN2024',
    '25JAN2024',
    '01FEB2024',
  ])
})
