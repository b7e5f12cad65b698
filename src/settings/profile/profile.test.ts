// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { getAcronymUserName, maskNumber } from './profile-data'
import { ProfilePage } from './profile.page'

/**
 * Hoisted because the mock factory below needs it before ordinary constants exist.
 */
const openLink = vi.hoisted(() => vi.fn())
vi.mock('@/core/browser', () => ({ BrowserService: { openLink } }))
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: async () => true }))
vi.mock('@/core/dialogs', () => ({
  AlertService: {
    showAlertWithCallback: () => Promise.resolve(true),
  },
  toastservice: {},
}))

// The last test reads the first recorded call, which would otherwise be left from a blocking test.
beforeEach(() => openLink.mockClear())

// Case is kept, and an apostrophe splits a name into two words.
test.each([
  ['Alpha Beta Gamma', 'AB'],
  ['alpha', 'a'],
  ["D'Souza", 'DS'],
  ['***', ''],
])('the initials of %j are %j', (name, initials) => expect(getAcronymUserName(name)).toBe(initials))

// The mask has eight stars whatever the length, and a number shorter than four characters appears
// whole behind it.
test.each([
  ['1234567890123456', '********3456'],
  ['123', '********123'],
  [undefined, '********'],
])('the account %j is shown as %j', (number, shown) => expect(maskNumber(number, '********')).toBe(shown))

// Both links get the user id in place of {UID}. For the broker's page the query is then packed as
// Base64 into `enct`, with `type=1` after it.
test.each<[string, unknown, string]>([
  ['a page of the broker, packed', 'FALSE', `https://b.example/block?enct=${btoa('id=A1')}&type=1`],
  ['a page of another party, as it is', 'TRUE', 'https://b.example/block?id=A1'],
])('blocking opens %s', async (_, isthirdpartyurl, address) => {
  g.User.userId = 'A1'
  const record = { voluntaryblockingonoff: 'on', voluntaryblockingurl: 'https://b.example/block?id={UID}' }
  g.dConfigMaster.Add('APP_VOLUNTARY_BLOCKING', JSON.stringify({ ...record, isthirdpartyurl, openmode: 0 }))
  const page = make(ProfilePage)
  expect(page.mayBlock).toBe(true)
  await page.blockOnlineAccessConfirmBox()
  // The record sets no `openmodeios`, so it must arrive as undefined.
  const modes = { openmode: 0, openmodeios: undefined }
  expect(openLink).toHaveBeenCalledWith('Voluntary Block Online Access', address, modes)
})

test('closing the account asks the re-KYC page for a closure', async () => {
  // Checked before the record is added, since the settings are shared and would already allow
  // closing afterwards.
  expect(make(ProfilePage).mayClose).toBe(false)
  g.dConfigMaster.Add(
    'APP_EKYC_INFO',
    JSON.stringify({ reekycurl: 'https://b.example/kyc?type={REQUESTTYPE}' }),
  )
  const page = make(ProfilePage)
  expect(page.mayClose).toBe(true)
  await page.closureConfirmation()
  expect(openLink.mock.calls[0]!.slice(0, 2)).toEqual(['Close Account', 'https://b.example/kyc?type=C'])
})
