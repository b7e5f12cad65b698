import { expect, test } from 'vitest'
import { Dictionary, StringBuilder } from '.'

test('whole numbers come first, ascending; then the others as they were added', () => {
  const entries = new Dictionary<number>()
  for (const key of ['20', 3, 'NSE', '100', 'BSE', '07', '-1']) entries.Add(key, 0)
  expect(entries.Keys()).toEqual(['3', '20', '100', 'NSE', 'BSE', '07', '-1'])
  entries.Add('NSE', 1)
  entries.Remove('BSE')
  entries.Add('BSE', 2)
  expect(entries.Keys()).toEqual(['3', '20', '100', 'NSE', '07', '-1', 'BSE'])
  expect(entries.Values()).toEqual([0, 0, 0, 1, 0, 0, 2])
})

test('a number and its text name one entry; the count follows', () => {
  const entries = new Dictionary<string>()
  entries.Add(15, 'a')
  entries.Add('15', 'b')
  expect([entries.Count(), entries.getItem(15)]).toEqual([1, 'b'])
  expect([entries.Remove('16'), entries.Count()]).toEqual([undefined, 1])
  expect([entries.Remove(15), entries.Count(), entries.getItem('15')]).toEqual(['b', 0, null])
})

test('words that every object knows are keys like any other', () => {
  const entries = new Dictionary<string>()
  expect([entries.ContainsKey('constructor'), entries.getItem('toString')]).toEqual([false, null])
  entries.Add('__proto__', 'x')
  expect([entries.Keys(), entries.getItem('__proto__')]).toEqual([['__proto__'], 'x'])
  entries.Clear()
  expect([entries.Count(), entries.getItem('__proto__')]).toEqual([0, null])
})

test('lines are parted, never ended', () => {
  const text = new StringBuilder()
  text.Append('')
  text.Append(null)
  text.appendLine('')
  expect([text.isEmpty(), text.toString()]).toEqual([true, ''])
  text.appendLine('a')
  text.appendLine('')
  text.appendLine('b')
  text.Append(1.5)
  text.Append(false)
  expect(text.toString()).toBe('a\r\n\r\nb1.5false')
})
