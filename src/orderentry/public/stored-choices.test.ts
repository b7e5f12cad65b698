// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { readFavouriteUnit, writeFavouriteUnit } from './favourite-unit'
import { readPreferredExchange, writePreferredExchange } from './preferred-exchange'
import { isSlicingOn, writeSlicingSwitch } from './slicing-switches'

function logIn(userId: string, slicing = '1') {
  g.User = Object.assign(new clsUser(), { userId })
  g.User.ClientFacilityTemplate.Add('ORDERSLICING', slicing)
}

beforeEach(async () => {
  await LocalStorageService.clearStorage()
  logIn('A')
})

test('each group of segments has its own favourite unit, also when two are stored at once', async () => {
  await Promise.all([
    writeFavouriteUnit('NSE', 'FUTIDX', 'Quantity', true),
    writeFavouriteUnit('NSE', 'EQUITIES', 'Amount', true),
  ])
  expect(await readFavouriteUnit('BSE', 'OPTSTK')).toBe('Quantity')
  await writeFavouriteUnit('NSE', 'FUTIDX', 'Quantity', false)
  expect(await readFavouriteUnit('NSE', 'FUTIDX')).toBeUndefined()
  expect(await readFavouriteUnit('NSE', 'EQUITIES')).toBe('Amount')
})

test('slicing is switched by segment and user, and needs the facility', async () => {
  const switches = () => Promise.all([c.C_V_NSE_DERIVATIVES, c.C_V_BSE_DERIVATIVES].map(isSlicingOn))
  await writeSlicingSwitch(c.C_V_NSE_DERIVATIVES, true)
  await writeSlicingSwitch(c.C_V_BSE_DERIVATIVES, false)
  expect(await switches()).toEqual([true, false])
  logIn('B')
  expect(await switches()).toEqual([false, false])
  logIn('A', '0')
  expect(await switches()).toEqual([false, false])
})

test("the preferred exchange outlives its user's session until it is reset", async () => {
  await writePreferredExchange(8)
  logIn('B')
  expect(await readPreferredExchange()).toBe('')
  logIn('A')
  expect([await readPreferredExchange(), g.User.defaultExchange]).toEqual(['8', '8'])
  await writePreferredExchange('')
  expect(await readPreferredExchange()).toBe('')
})
