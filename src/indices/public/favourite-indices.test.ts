/*
 * Checks how a client's favourites are read, changed and stored, against the app's real storage
 * service and with toasts and market rights mocked. Each test starts with empty storage and a
 * fresh user. Calling `logIn` again within a test drops the list in memory but not the stored one,
 * so the next load shows what was really saved.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { HttpService } from '@/core/http'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService as storage } from '@/core/storage'
import type { IndexMasterRow } from '@/scrips/public/index-master'
import { CDSServicesProvider } from '@/services'
import {
  favouriteIndices,
  isFavouriteIndex,
  loadFavouriteIndices,
  toggleFavouriteIndex,
} from './favourite-indices'
import { foreignIndex, localIndex } from './index-row'
import { groupsOf, loadWorldIndices } from './world-indices'

const index = (nToken: number | string, sIndexDesc: string, nMarketSegmentId: number = c.C_V_NSE_CASH) =>
  ({ nToken, nMarketSegmentId, sIndexDesc }) as IndexMasterRow
/**
 * Holds both defaults, tokens 26000 and 19000, plus one index that is not a default.
 */
const master = [index(26000, 'NIFTY 50'), index(26009, 'NIFTY BANK'), index(19000, 'SENSEX', 8)]
const bank = localIndex(index(26009, 'NIFTY BANK'))
const world = (IndexID: string, ClosePrice = '1') =>
  foreignIndex({
    IndexID,
    IndexName: `World ${IndexID}`,
    IndexCountry: 'USA',
    Date: '',
    ClosePrice,
    Change: '0',
    PercentageChange: '0',
  })

const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
const mayView = vi.spyOn(CommonMethods, 'isMktDataAllowed')
const names = () => favouriteIndices().map(({ sIndexDesc }) => sIndexDesc)

/** A new login: what is known is what the phone has stored. */
function logIn(userId = 'A') {
  // A new user object has no favourites, which is what makes `loadFavouriteIndices` read the
  // storage again.
  g.User = Object.assign(new clsUser(), { userId })
  g.lstAllIndicesList = master
}
beforeEach(async () => {
  await storage.clearStorage()
  said.mockClear()
  mayView.mockReturnValue(true)
  logIn()
})

test('a new client has the two main indices; a third favourite is there after the next login', async () => {
  await loadFavouriteIndices()
  expect(names()).toEqual(['NIFTY 50', 'SENSEX'])
  await toggleFavouriteIndex(bank)
  logIn()
  await loadFavouriteIndices()
  expect(names()).toEqual(['NIFTY 50', 'SENSEX', 'NIFTY BANK'])
  // The storage key contains the user id, so B doesn't get A's third index.
  logIn('B')
  await loadFavouriteIndices()
  expect(names()).toEqual(['NIFTY 50', 'SENSEX'])
})

test('the empty list of a commodity trader is not replaced, or screens that follow it would load forever', async () => {
  // The master has a row, so its absence is not an error, but neither default is in it.
  g.lstAllIndicesList = [index(1, 'MCX BULLDEX', c.C_V_MCX_DERIVATIVES)]
  const before = favouriteIndices()
  expect(await loadFavouriteIndices()).toEqual([])
  // `toBe` compares identity: an equal but new empty array would count as a change for the screens
  // that observe it.
  expect(favouriteIndices()).toBe(before)
})

test('an index is known by segment and token, and is never added twice', async () => {
  // Token as text and another spelling of the name: both rows still give the same segment and
  // token once joined as text.
  const handedOver = localIndex(index('26009', 'Nifty Bank'))
  await toggleFavouriteIndex(bank)
  expect(isFavouriteIndex(handedOver)).toBe(true)
  // Removes the entry that was added as `bank`, because the match ignores the name.
  await toggleFavouriteIndex(handedOver)
  expect(names()).toEqual(['NIFTY 50', 'SENSEX'])
})

test('default indices stay, and the tenth is refused, whatever country it is from', async () => {
  await toggleFavouriteIndex(localIndex(index('19000', 'SENSEX', c.C_V_BSE_CASH)))
  expect(said).toHaveBeenLastCalledWith('SENSEX is a default Index!')
  // Seven of these and the two defaults fill the nine places.
  for (const id of ['1', '2', '3', '4', '5', '8', '9']) await toggleFavouriteIndex(world(id))
  await toggleFavouriteIndex(bank)
  expect(said).toHaveBeenLastCalledWith(expect.stringContaining('only 9 Indices'))
  expect(names()).toHaveLength(9)
})

test('when the favourites cannot be read, a tap changes nothing', async () => {
  await toggleFavouriteIndex(bank)
  logIn()
  // Fails a single read, the one that the toggle needs before it may store anything.
  const read = vi.spyOn(storage, 'getItem').mockRejectedValueOnce(new Error('locked'))
  await expect(toggleFavouriteIndex(world('1'))).rejects.toThrow('locked')
  read.mockRestore()
  // The stored list still has its three entries; a toggle that took the failure for an empty list
  // would have overwritten them.
  await loadFavouriteIndices()
  expect(names()).toEqual(['NIFTY 50', 'SENSEX', 'NIFTY BANK'])
})

test('without the list of indices a new client can add nothing, and later begins with the defaults', async () => {
  g.lstAllIndicesList = []
  // With no rows in memory and no usable reply, the master stays empty, and the defaults can't be
  // built.
  const reply = vi.spyOn(HttpService, 'getJson').mockResolvedValue({ status: false })
  await expect(toggleFavouriteIndex(bank)).rejects.toThrow('missing')
  reply.mockRestore()
  // Brings the master back. Nothing was stored by the failed toggle, so the defaults are built
  // first and the bank is added behind them.
  logIn()
  await toggleFavouriteIndex(bank)
  expect(names()).toEqual(['NIFTY 50', 'SENSEX', 'NIFTY BANK'])
})

test('older lists are taken over without doubles and without what the client may not see', async () => {
  const details = [
    bank,
    localIndex(index('26009', 'NIFTY BANK')),
    localIndex(index(19000, 'SENSEX', c.C_V_BSE_CASH)),
  ]
  // The key without a user id, which is read only when the client has no list of their own.
  await storage.setObject(c.LOCAL_STORAGE_FAVOURITE_INDICES, { allowedSegment: 1, details })
  // Drops SENSEX; the two bank rows, with tokens 26009 and "26009", then shrink to the first.
  mayView.mockImplementation((segment) => Number(segment) === c.C_V_NSE_CASH)
  await loadFavouriteIndices()
  expect(names()).toEqual(['NIFTY BANK'])
})

test('favourites from the world take the values of the world list, which is loaded once a day', async () => {
  const reply = vi.spyOn(CDSServicesProvider, 'getWorldIndices').mockResolvedValue({
    ResponseObject: {
      type: 'success',
      recordcount: 1,
      resultset: [
        {
          IndexID: '1',
          IndexName: 'Dow',
          IndexCountry: 'USA',
          Date: '',
          ClosePrice: '39000',
          Change: '1',
          PercentageChange: '1',
        },
      ],
    },
  })
  // Stored with the price "2", so that the later 39000 can only come from the world list.
  await toggleFavouriteIndex(world('1', '2'))
  await loadFavouriteIndices()
  // The refresh runs in the background after `loadFavouriteIndices` has returned, hence the wait.
  await vi.waitFor(() => expect(favouriteIndices().at(-1)).toMatchObject({ sIndexDesc: 'Dow', LTP: '39000' }))
  await loadWorldIndices()
  expect(reply).toHaveBeenCalledOnce()
  // A day later the remembered day no longer matches, although the user still has the list.
  vi.setSystemTime(Date.now() + 86_400_000)
  await loadWorldIndices()
  vi.useRealTimers()
  expect(reply).toHaveBeenCalledTimes(2)
  // The third index joins the first under USA even though Japan stands between them.
  expect(groupsOf([world('1'), { ...world('2'), IndexCountry: 'Japan' }, world('3')])).toMatchObject([
    { key: 'USA', value: [{ IndexID: '1' }, { IndexID: '3' }] },
    { key: 'Japan' },
  ])
})
