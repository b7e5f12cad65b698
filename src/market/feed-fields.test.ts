import { expect, test } from 'vitest'
import { chartSymbols } from '@/core/constants/market/chart-symbols'
import { clsTradingMethod as trading } from '@/market'

test('fields by tag', () => {
  const fields = trading.LookUp('1=A|2=B|undefined|1=C|')
  expect(['1', '2', '', '9'].map((tag) => fields.getItem(tag))).toEqual(['C', 'B', null, null])
  expect(fields.Keys()).toEqual(['1', '2', ''])
  expect(trading.RecordDelimitLookUp('7=X$8=Y').getItem('8')).toBe('Y')
  expect(trading.LookUp(undefined).Count()).toBe(0)
})

test('one field of a message', () => {
  const message = '64=202|164=1|4=price=100|4=later'
  expect([4, '64', 5].map((tag) => trading.FindValue(message, tag))).toEqual(['price=100', '202', ''])
  expect(trading.RemoveFieldDelimiter('1=A|')).toBe('1=A')
})

test('texts for people', () => {
  expect([undefined, '217=Price=100 reached', 'Margin short'].map(trading.getErrorMsg)).toEqual([
    '',
    'Price=100 reached',
    'Margin short',
  ])
})

test('the compact chart text', () => {
  const encode = (text: string) =>
    Object.entries(chartSymbols)
      .sort(([, a], [, b]) => b.length - a.length)
      .reduce((packed, [symbol, piece]) => packed.replaceAll(piece, symbol), text)
  const day = '250075,1200,0,-350,4100500'
  expect(encode(day).length).toBeLessThan(day.length)
  expect(trading.decryptChartData(encode(day))).toBe(day)
  expect(trading.decryptChartData('1,2,+3')).toBe('1,2,+3')
})
