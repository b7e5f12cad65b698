import { beforeEach, expect, test, vi } from 'vitest'
import {
  TransactionService,
  WatchlistService,
  type MFProfileScheme,
  type MFWatchlistProfile,
} from '@/services'
import { FundListCreator } from './fund-lists'

const readLists = vi.spyOn(TransactionService, 'getMFProfileList')
const send = vi.spyOn(WatchlistService, 'createMFProfile')
const funds = (codes: string) =>
  [...codes].map((scheme_code) => ({ exchange_code: 3, scheme_code }) as MFProfileScheme)
vi.spyOn(TransactionService, 'getUserProfileDetails').mockResolvedValue({
  status: 'success',
  data: funds('AB'),
})

const list = { profile_id: 7, profile_name: 'MINE' }
const onGateway = (...lists: object[]) =>
  readLists.mockResolvedValue({
    status: 'success',
    data: { UserDefinedProfiles: lists as MFWatchlistProfile[], SystemDefinedProfiles: [] },
  })

let creator: FundListCreator
beforeEach(async () => {
  creator = new FundListCreator()
  send.mockRejectedValueOnce(new Error('No response'))
  await expect(creator.create('MINE', funds('AB'))).rejects.toThrow()
  const ProfileDetail = [{ nProfileId: 7, sProfileName: 'MINE' }]
  send.mockReset().mockResolvedValue({ status: 'success', data: { ProfileDetail } })
})

test.each([
  ['reached the gateway', [list], { profile_id: 7, update_type: 'R' }],
  ['did not reach the gateway', [], { profile_id: '-1', update_type: 'A' }],
])('a retry with other picks leaves one list when the first request %s', async (_, lists, request) => {
  onGateway(...lists)
  expect(await creator.create('MINE', funds('BC'))).toEqual(list)
  expect(send.mock.calls).toMatchObject([[{ ...request, scheme_list: funds('BC') }]])
})

test('a retry sends nothing while the lists cannot be read', async () => {
  readLists.mockResolvedValue({ status: 'error' })
  await expect(creator.create('MINE', funds('AB'))).rejects.toThrow()
  expect(send).not.toHaveBeenCalled()
})
