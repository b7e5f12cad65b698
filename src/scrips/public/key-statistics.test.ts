import { expect, test } from 'vitest'
import { clsScripDetail } from '@/core/records'
import { clsBestFiveResponse } from '@/feed/records'
import { keyStatisticsOf, volumeText } from './key-statistics'

test.each([
  [undefined, '-'],
  ['0', '-'],
  ['99999', '99,999'],
  ['100000', '1.00 L'],
  ['798123', '7.98 L'],
  [12_345_678, '1.23 Cr'],
])('a volume of %s reads %s', (volume, text) => expect(volumeText(volume)).toBe(text))

test.each(['09:15:03 2025-06-27', '2025-06-27 091503'])('%s is 09:15:03, without its day', (LUT) => {
  const depth = Object.assign(new clsBestFiveResponse(), { LUT })
  expect(keyStatisticsOf(new clsScripDetail(), depth).LUT).toBe('09:15:03')
})
