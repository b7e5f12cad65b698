import { expect, test } from 'vitest'
import { g } from '@/core/state'
import {
  CallBackPipe,
  CamelCasePipe,
  CommaFormattedNumberPipe,
  DynamicProductPipe,
  FormattedNumbersPipe,
  FormattedQtyPipe,
} from '.'

test('products are called as the broker calls them, else in plain words', () => {
  expect(['INTRADAY', 'SIP', ''].map(DynamicProductPipe)).toEqual(['Intraday', 'SIP', ''])
  g.User.dynamicproductTypes = [{ sDefaultProductType: 'Intraday', sDescription: 'Day trade' }]
  expect(DynamicProductPipe('intraday')).toBe('Day trade')
  g.User.dynamicproductTypes = []
})

test('numbers and names', () => {
  expect(['', 0, '0.00', '1234567.5'].map(FormattedNumbersPipe)).toEqual([0, 0, 0, '12,34,567.50'])
  expect(CommaFormattedNumberPipe(1234567.12345)).toBe('12,34,567.12345')
  expect(FormattedQtyPipe(-25)).toBe(25)
  expect(CamelCasePipe('  tata   MOTORS ltd')).toBe('Tata Motors Ltd')
  expect(CallBackPipe([1, 2, 3], (n) => n > 1)).toEqual([2, 3])
})
