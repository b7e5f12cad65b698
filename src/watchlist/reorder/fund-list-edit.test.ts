/*
 * Runs the edit of a fund list from the marks and moves up to the request that would reach the
 * gateway. The gateway's read and write calls are replaced by spies, so each test decides what the
 * list holds by the time it is saved. The screen opens with A, B and C, while the re-read gives X,
 * A and C.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { TransactionService, WatchlistService, type MFProfileScheme } from '@/services'
import { FundListEdit } from './fund-list-edit'

const { root } = vi.hoisted(() => ({ root: vi.fn() }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), root }))
vi.mock('../public/save-progress', async (original) => ({
  ...(await original<object>()),
  // Runs the save directly, without the progress sheet and its delay.
  saveWithProgress: (_step: string, save: () => Promise<unknown>) => save(),
}))
const read = vi.spyOn(TransactionService, 'getUserProfileDetails')
const send = vi.spyOn(WatchlistService, 'createMFProfile')
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: async () => true }))

const funds = (codes: string) =>
  [...codes].map((scheme_code) => ({ exchange_code: 3, scheme_code }) as MFProfileScheme)
const open = (type: 'REMOVE' | 'REORDER') =>
  new FundListEdit({
    type,
    mfSegmentSelected: true,
    profile: { profile_id: 7, profile_name: 'FUNDS' },
    mfScripList: funds('ABC'),
  })
const sent = () => send.mock.lastCall?.[0].scheme_list.map(({ scheme_code }) => scheme_code).join('')

beforeEach(() => {
  // This empties only the call records, so the results are set again below; the last test's `read`
  // would otherwise stay in force.
  vi.clearAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  send.mockResolvedValue({ status: 'success' })
  // While the screen is open, another device removes B and adds X.
  read.mockResolvedValue({ status: 'success', data: funds('XAC') })
})

test('removing a fund keeps the changes of another device', async () => {
  const edit = open('REMOVE')
  edit.removeScrip(edit.all[0]!)
  await edit.done()
  // X, A, C without A; B does not come back.
  expect(sent()).toBe('XC')
})

test('reordering keeps the changes of another device', async () => {
  const edit = open('REORDER')
  edit.doReorder(edit.all.toReversed())
  await edit.done()
  // The order asked for is C, B, A. B is no longer stored and drops out, and X, which the order
  // does not name, goes last.
  expect(sent()).toBe('CAX')
  expect(root).toHaveBeenCalledOnce()
})

test.each(['error', 'success'])('nothing is saved when re-reading gives %s and no funds', async (status) => {
  read.mockResolvedValue({ status })
  await open('REORDER').done()
  expect([send.mock.calls, root.mock.calls]).toEqual([[], []])
  expect(said).toHaveBeenCalledExactlyOnceWith('Something went wrong, Kindly Delete Scrip Again')
})
