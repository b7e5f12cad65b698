import { expect, test } from 'vitest'
import { volumeText } from './key-statistics'

test.each([
  [undefined, '-'],
  ['0', '-'],
  ['99999', '99,999'],
  ['100000', '1.00 L'],
  ['798123', '7.98 L'],
  [12_345_678, '1.23 Cr'],
])('a volume of %s reads %s', (volume, text) => expect(volumeText(volume)).toBe(text))
