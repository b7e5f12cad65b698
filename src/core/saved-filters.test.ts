/*
 * Checks that saved filters under one storage key stay apart by user and list when writes overlap,
 * and that unusable stored text reads as no filter.
 */
import { expect, test } from 'vitest'
import { savedFilters } from './saved-filters'
import { g } from './state'
import { LocalStorageService } from './storage'

test("one user's save or clear never touches another's, even while writes overlap", async () => {
  const [screen, otherScreen] = [savedFilters<string>('filters'), savedFilters<string>('filters')]
  g.User.userId = 'A'
  void screen.save('first')
  void otherScreen.save('of list 7', 7)
  void screen.save('latest')
  // `save` takes the user id when it is called, not when its turn comes, so the three writes above
  // still belong to A.
  g.User.userId = 'B'
  void otherScreen.save('of B')
  expect(await screen.read()).toBe('of B')
  await screen.clear()
  expect([await screen.read(), await screen.read(7)]).toEqual([undefined, undefined])
  // Each save drops its old record and appends the new one, so 'latest' stands behind A_7.
  expect(JSON.parse((await LocalStorageService.getItem<string>('filters'))!)).toEqual([
    { filterId: 'A_7', filter: 'of list 7' },
    { filterId: 'A', filter: 'latest' },
  ])
})

test.each(['{broken', 'null', '{}', '[null]'])('the stored text %s counts as no filter', async (text) => {
  await LocalStorageService.setItem('damaged', text)
  const saved = savedFilters<string>('damaged')
  expect(await saved.read()).toBeUndefined()
  await saved.save('new')
  expect(await saved.read()).toBe('new')
})
