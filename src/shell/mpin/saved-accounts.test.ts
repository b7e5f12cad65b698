import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { savedUsers, saveUser, type SavedUserRecord } from '../session'
import { LandingChoice } from './landing-choice'
import { SavedAccounts } from './saved-accounts'

const user = (userId: string, daysAgo: number, fields: Partial<SavedUserRecord> = {}): SavedUserRecord => ({
  userId,
  aliasID: '',
  groupId: '',
  userName: '',
  mpinInvalidAttempt: 0,
  MPINEnable: 'Y',
  Fingerprint: 'N',
  TOTPEnable: 'N',
  LastLoginTime: g.dateFormatter.format(new Date(Date.now() - daysAgo * 86_400_000), 'yyyy-MMM-dd HH:mm:ss'),
  ...fields,
})

async function load(...users: SavedUserRecord[]) {
  await Promise.all(users.map(saveUser))
  const accounts = new SavedAccounts()
  await accounts.load()
  return accounts
}

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-03-07T12:00:00') })
  await LocalStorageService.clearStorage()
  g.dConfigMaster.Clear()
})
afterEach(() => vi.useRealTimers())

test('one client has the star, on the phone too, and it can be taken back', async () => {
  const accounts = await load(user('A1', 0, { Favourite: 'Y' }), user('B2', 1))
  const stars = async () => (await savedUsers()).map(({ userId, Favourite }) => userId + Favourite).sort()
  await accounts.favUnFavUser(accounts.userAccList[1]!)
  expect(await stars()).toEqual(['A1N', 'B2Y'])
  await accounts.favUnFavUser(accounts.userAccList[1]!)
  expect(await stars()).toEqual(['A1N', 'B2N'])
})

test.each([
  ['C3', {}, 'C3'],
  ['', { Favourite: 'Y' }, 'B2'],
  // The favourite needs a full login today, so its M-PIN would not be accepted.
  ['', { Favourite: 'Y', LastLoginTime: '2024-Mar-04 09:00:00' }, 'A1'],
  ['NOBODY', {}, 'A1'],
] as const)(
  'while the app is about "%s", and B2 is %o, %s is shown first',
  async (present, fields, first) => {
    const accounts = await load(user('C3', 2), user('B2', 0.1, fields), user('A1', 0))
    expect(accounts.first(present)?.userId).toBe(first)
  },
)

test.each([
  [{ pageId: 4, pageRoute: 'Portfolio' }, { pageId: 2, pageRoute: 'Market' }, 'Portfolio', false],
  [undefined, { pageId: 2, pageRoute: 'Market' }, 'Market', true],
  [undefined, undefined, 'Orders', false],
])("the client's page %o, the phone's %o: %s", async (own, common, page, keepsCommon) => {
  const key = c.LOCAL_STORAGE_USER_PREFERRED_LANDING_PAGE
  g.dConfigMaster.Add('APP_REGISTER_USER_LANDING_PAGE', '3')
  await LocalStorageService.setObject(`${key}_A1`, own)
  await LocalStorageService.setObject(key, common)
  const landing = new LandingChoice()
  await landing.getLandingPage('A1')
  expect(landing.landingPagePref.pageRoute).toBe(page)
  expect((await LocalStorageService.getItem(key)) !== null).toBe(keepsCommon)
})
