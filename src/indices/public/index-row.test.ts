/*
 * Checks the figures that an index row shows, from a live quote or from a world report, and the
 * heat band chosen for its change. Rows are plain objects that `showIndexQuote` alters in place,
 * so one test sends two quotes through the same row.
 */
import { expect, test } from 'vitest'
import { clsTouchlineResponse } from '@/feed/records'
import { heatBand } from './heat-band'
import { foreignIndex, localIndex, quoteTime, showIndexQuote } from './index-row'

// The band is 7 less the number of bounds passed: 4.99 passes 0, 1 and 2, which gives 4.
test.each([
  [0.5, 'mild-6'],
  [1.01, 'mild-5'],
  [4.99, 'mild-4'],
  [7.4, 'mild-3'],
  [9, 'mild-2'],
  [12, 'mild-1'],
  [-0.01, 'hot-6'],
  [-5.01, 'hot-3'],
  [-10.01, 'hot-1'],
])('a change of %s %% is in the band %s', (change, band) => {
  expect(heatBand(change)).toBe(`background-hitmap-${band}`)
})

// The text "1.00" counts as the bound 1; what is not a number has no band either.
test.each([0, 1, -5, 7.5, 10, '1.00', undefined, 'x'])('%s has no band', (change) => {
  expect(heatBand(change)).toBe('')
})

test('a quote is shown with two decimals and its time; one without a price has no figures', () => {
  const row = localIndex({ nToken: 26000, nMarketSegmentId: 1, sIndexDesc: 'NIFTY 50' })
  const quote = Object.assign(new clsTouchlineResponse(), { PriceFormat: 4, LUT: '2025-03-05 140709' })
  showIndexQuote(row, Object.assign(quote, { LTP: '101.5000', ClosePrice: '100.0000' }))
  expect(row).toMatchObject({
    Exchange: 'NSE',
    NetChangeInRs: '+1.50',
    PercNetChange: '(+1.50%)',
    colorTrend: 'color-positive',
    LTPTrend: 'background-hitmap-mild-5',
    Date: "05 MAR '25 02:07:09 PM",
  })
  // Without a price the old change must go as well, and a time in another order gives an empty
  // date.
  showIndexQuote(row, Object.assign(quote, { LTP: '', LUT: '14:07:09 2025-03-05' }))
  expect(row).toMatchObject({
    LTP: '–',
    NetChangeInRs: '–',
    PercNetChange: '',
    LTPTrend: '',
    Date: '',
  })
  expect(quoteTime(undefined)).toBe('')
})

test('an index of another country has the texts of its last report', () => {
  const index = { IndexID: '7', IndexName: 'Nikkei', IndexCountry: 'Japan', Date: '03/05/2025 14:07:09' }
  const fall = foreignIndex({ ...index, ClosePrice: '36158.02', Change: '-12.5', PercentageChange: '-0.03' })
  expect(fall).toMatchObject({
    LTP: '36158.02',
    NetChangeInRs: '-12.50',
    PercNetChange: '(-0.03%)',
    LTPTrend: 'background-hitmap-hot-6',
    hidefavourite: false,
  })
  // No change means no sign, brackets or colour. Id 1 may be a favourite, id 7 above may not.
  const still = foreignIndex({ ...index, IndexID: '1', ClosePrice: '1', Change: '0', PercentageChange: '0' })
  expect(still).toMatchObject({
    NetChangeInRs: '0.00',
    PercNetChange: '0.00',
    colorTrend: '',
    hidefavourite: true,
  })
})
