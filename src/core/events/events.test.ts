import { afterEach, expect, test, vi } from 'vitest'
import { Events } from './events'

afterEach(() => vi.restoreAllMocks())

test('handlers run in order, inside publish, with the same object; one that throws stops nobody', () => {
  const bus = new Events()
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const seen: unknown[] = []
  const payload = { LTP: '1' }
  bus.subscribe(
    'QUOTE',
    (quote: unknown) => seen.push('first', quote),
    () => {
      throw new Error('broken screen')
    },
    (quote: unknown) => seen.push('last', quote),
  )
  expect(bus.publish('QUOTE', payload)).toEqual([2, null, 4])
  expect(seen).toEqual(['first', payload, 'last', payload])
  expect(seen[1]).toBe(payload)
  expect(log).toHaveBeenCalledOnce()
  expect(bus.publish('NOBODY')).toBeNull()
})

test('a handler is taken back by itself, one registration at a time; a topic as a whole', () => {
  const bus = new Events()
  const mine = vi.fn()
  const other = vi.fn()
  bus.subscribe('MENU_THEME', mine, mine, other)
  expect(bus.unsubscribe('MENU_THEME', mine)).toBe(true)
  expect(bus.unsubscribe('MENU_THEME', () => {})).toBe(false)
  bus.publish('MENU_THEME')
  expect(mine).toHaveBeenCalledOnce()
  expect(other).toHaveBeenCalledOnce()

  expect(bus.unsubscribe('MENU_THEME')).toBe(true)
  expect(bus.unsubscribe('MENU_THEME')).toBe(false)
  bus.subscribe('MENU_THEME', mine)
  bus.unsubscribe('MENU_THEME', mine)
  expect(bus.publish('MENU_THEME')).toBeNull()
})

test('a delivery reaches those who were subscribed when it began, also when the topic removes itself', () => {
  const bus = new Events()
  const late = vi.fn()
  const second = vi.fn()
  bus.subscribe('MF_ALLOWED', () => {
    bus.subscribe('MF_ALLOWED', late)
    bus.unsubscribe('MF_ALLOWED')
  })
  bus.subscribe('MF_ALLOWED', second)
  bus.publish('MF_ALLOWED')
  expect(second).toHaveBeenCalledOnce()
  expect(late).not.toHaveBeenCalled()
})
