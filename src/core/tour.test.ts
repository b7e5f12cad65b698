// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { Tour } from './tour'

const hints = ['a', 'b'].map((id) => ({ id, text: id }))

beforeEach(() => LocalStorageService.clearStorage())

async function starts(name: string, userId: string, canStart = true) {
  g.User.userId = userId
  const tour = new Tour(name, hints, { canStart: () => canStart })
  await tour.startUserJourney()
  return tour.end()
}

test('a tour runs once per name and user, and stays due while its screen is not ready', async () => {
  expect(await starts('funds', 'A', false)).toBe(false)
  expect(await starts('funds', 'A')).toBe(true)
  expect(await starts('orders', 'A')).toBe(true)
  expect(await starts('funds', 'A')).toBe(false)
  expect(await starts('funds', 'B')).toBe(true)
})

test('the screen hears of each hint and of the end', async () => {
  const shown: unknown[] = []
  const tour = new Tour('funds', hints, { canStart: () => true, onChange: (hint) => shown.push(hint?.id) })
  await tour.startUserJourney()
  tour.next()
  expect(tour.hint).toMatchObject({ id: 'b', step: 2, of: 2 })
  tour.next()
  expect(shown).toEqual(['a', 'b', undefined])
})
