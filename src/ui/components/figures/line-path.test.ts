import { expect, test } from 'vitest'
import { linePath } from './line-path'

test('the line fills the box between its highest and lowest value, the baseline included', () => {
  const { line, top } = linePath([10, 20, 15], 5)
  expect(line).toBe('M0 64.67L50 6L100 35.33')
  expect([top(20), top(5)]).toEqual([6, 94])
})

test('nothing, one value and equal values draw no nonsense', () => {
  expect(linePath([])).toMatchObject({ line: '', area: '', last: undefined })
  expect(linePath([7]).line).toBe('M0 50')
  expect(linePath([7, NaN, 7]).line).toBe('M0 50L100 50')
})
