import { beforeEach, expect, test, vi } from 'vitest'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { nonTransactionService } from '@/services/reference-data'
import { group } from '../testing/groups'
import { fillFavourites, isFavourite, readFavourites, toggleFavourite } from './favourites'

const signIn = (userId: string) => void (g.User = Object.assign(new clsUser(), { userId }))
const store = (value: string, userId = 'A') =>
  LocalStorageService.setItem(`favouriteScreeners_${userId}`, value)
const groups = (count: number) => Array.from({ length: count }, (_, i) => group(`G${i}`))
const has = (count: number) => store(JSON.stringify(groups(count)))
const names = async () => {
  const text = await LocalStorageService.getItem<string>('favouriteScreeners_A')
  return (JSON.parse(text ?? '[]') as { GroupName: string }[]).map(({ GroupName }) => GroupName).join(' ')
}

beforeEach(async () => {
  vi.restoreAllMocks()
  await LocalStorageService.clearStorage()
  g.scannerList = []
  signIn('A')
})

test.each([
  [8, 'new', undefined, 9],
  [9, 'new', 'You can add only 9 Screeners to my favourite. Please remove some before adding a new one', 9],
  [6, 'G0', undefined, 5],
  [5, 'G0', 'There should be atleast 5 Screeners in My Favourite Screeners.', 5],
  [4, 'G0', undefined, 3],
])('with %i favourites a tap on the star of %s', async (count, name, refusal, left) => {
  await has(count)
  await readFavourites()
  const wasFavourite = isFavourite(group(name))
  expect(await toggleFavourite(group(name))).toBe(refusal)
  expect(isFavourite(group(name))).toBe(refusal ? wasFavourite : !wasFavourite)
  expect((await names()).split(' ')).toHaveLength(left)
})

test('two quick taps leave the list as it was', async () => {
  await has(6)
  await Promise.all([toggleFavourite(group('new')), toggleFavourite(group('new'))])
  expect(await names()).toBe('G0 G1 G2 G3 G4 G5')
})

test('nothing is lost when the storage cannot be read, and unreadable text counts as an empty list', async () => {
  await has(9)
  const read = vi.spyOn(LocalStorageService, 'getItem').mockRejectedValue(new Error('locked'))
  await expect(toggleFavourite(group('new'))).rejects.toThrow('locked')
  read.mockRestore()
  expect((await names()).split(' ')).toHaveLength(9)
  await store('{ broken')
  await toggleFavourite(group('new'))
  expect(await names()).toBe('new')
})

test('the next user of the phone has a list of his own', async () => {
  await has(6)
  await readFavourites()
  signIn('B')
  await readFavourites()
  expect(isFavourite(group('G0'))).toBe(false)
  await toggleFavourite(group('G0'))
  expect(await names()).toBe('G0 G1 G2 G3 G4 G5')
})

test('a short list is filled with the price-based groups, beside what the user has chosen', async () => {
  await store(JSON.stringify([group('Own', { Category: 'Volume Based' }), group('G1')]))
  g.scannerList = [...groups(5), group('Other', { Category: 'Volume Based' })]
  await fillFavourites()
  expect(await names()).toBe('Own G1 G0 G2 G3 G4')
})

test('a group that is switched off is not among them', async () => {
  const result = [group('On', { IsEnabled: 1 }), group('Off', { IsEnabled: 0 })]
  vi.spyOn(nonTransactionService, 'getAppZoltScannerDetails').mockResolvedValue({ status: true, result })
  await fillFavourites()
  expect(await names()).toBe('On')
})
