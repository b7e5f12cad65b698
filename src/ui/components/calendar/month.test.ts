import { expect, test } from 'vitest'
import { monthCells, monthsOn } from './month'

test('a month begins below its weekday and ends with its last day', () => {
  const cells = monthCells(new Date(2024, 1, 15))
  expect(cells.findIndex(Boolean)).toBe(4)
  expect(cells.at(-1)).toEqual(new Date(2024, 1, 29))
})

test('a day that the next month lacks becomes its last', () => {
  expect(monthsOn(new Date(2024, 0, 31), 1)).toEqual(new Date(2024, 1, 29))
  expect(monthsOn(new Date(2024, 0, 31), -2)).toEqual(new Date(2023, 10, 30))
})
