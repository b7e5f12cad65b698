import { expect, test } from 'vitest'
import { readingsOf } from './search-readings'

const today = new Date(2026, 11, 26)

test.each([
  ['NIFTY 29 DEC FUT', 'NIFTY FUT 29DEC'],
  ['GOLD 5 JAN FUT', 'GOLD FUT 05JAN'],
  ['NIFTY 29 DEC', 'NIFTY 29DEC'],
  ['NIFTY 29 DECEMBER FUTURE', 'NIFTY FUT 29DEC'],
  ['NIFTY 29TH OF DECEMBER 21,400 CALL', 'NIFTY 21400 CE 29DEC'],
  ["NIFTY 29DEC'26 21400 CE", 'NIFTY 29DEC2026 21400 CE'],
  ['NIFTY 29 DEC’26 OPT 21400.00 PE', 'NIFTY 29DEC2026 OPT 21400 PE'],
  ['NIFTY 29 DEC 2026 FUT', 'NIFTY 29DEC2026 FUT'],
  ["NIFTY DEC-JAN 29DEC'26 FUT", 'NIFTY DEC 29DEC2026 FUT'],
  ['USDINR 25 JAN 85 CE', 'USDINR 85 CE 25JAN'],
  ['NIFTY DECEMBER 22', 'NIFTY 22DEC'],
  ['29 DEC NIFTY', 'NIFTY 29DEC'],
])('%s is first tried as %s, and as typed if that finds nothing', (typed, first) => {
  const readings = readingsOf(typed, today)
  expect(readings[0]).toBe(first)
  expect(readings).toContain(typed)
})

test.each([
  ['NIFTY 29 DEC 214', 'NIFTY 29DEC2026 214'],
  ['GOLD 05 JAN FU', 'GOLD 05JAN2027 FU'],
  ['NIFTY 26 DEC FU', 'NIFTY 26DEC2026 FU'],
  ['INFY 29 DEC 2040 CE', 'INFY 2040 CE 29DEC'],
  ['NIFTY DECEMBER 29 FUTURE', 'NIFTY FUT 29DEC'],
])('%s may also mean %s', (typed, reading) => expect(readingsOf(typed, today)).toContain(reading))

test.each([
  ['NIFTY 21400.00 CE', 'NIFTY 21400 CE'],
  ['USDINR 80.50 CE', 'USDINR 80.5 CE'],
  ['GOI 7.10 2034', 'GOI 7.1 2034'],
  ['NIFTY DECEMBER FUTURES', 'NIFTY DEC FUT'],
  ["NIFTY DEC'26", 'NIFTY DEC'],
  ['TCS DEC-JAN', 'TCS DEC'],
])('%s is tried as typed, then as %s', (typed, second) =>
  expect(readingsOf(typed, today)).toEqual([typed, second]),
)

test.each([
  'M&M',
  'NIFTY 50',
  'NIFTY 50 DEC FUT',
  'NIFTY DEC FUT',
  'NIFTY 29DEC',
  'NIFTY 29DEC2026 FUT',
  '3M INDIA',
  '20 MICRONS',
  '5 MARUTI',
  'MAYUR UNIQUOTERS',
  'FUTURE RETAIL',
])('%s is searched as typed and nothing else', (typed) => expect(readingsOf(typed, today)).toEqual([typed]))
