import { expect, test } from 'vitest'
import { clsConstants } from '@/core/constants'
import { clsScripKey } from './scrip-key'

test.each([
  [1, '2885', '1-1-2885'],
  ['3', 2885, '3-8-2885'],
  [1, '', '1-1'],
  [1, ' ', '1-1'],
  [99, '2885', '99--1-2885'],
])('segment %o with token %o is %s', (segment, token, text) => {
  expect(new clsScripKey(segment, token).toString()).toBe(text)
})

test('a new segment brings its mapped id along, and no text gets one', () => {
  const key = new clsScripKey(clsConstants.C_V_NSE_CASH, '2885')
  key.MktSegId = clsConstants.C_V_BSE_CASH
  expect(key.MapMktSegId).toBe(clsConstants.C_V_MAPPED_BSE_CASH)
  key.MktSegId = 'NSE'
  expect(key.MapMktSegId).toBe(-1)
})

test('commodity contracts of NSE and BSE have a mapped id like all others', () => {
  const { C_V_NSECOMM_DERIVATIVES, C_V_BSECOMM_DERIVATIVES } = clsConstants
  expect(
    [C_V_NSECOMM_DERIVATIVES, C_V_BSECOMM_DERIVATIVES].map((id) => new clsScripKey(id).MapMktSegId),
  ).toEqual([clsConstants.C_V_MAPPED_NSECOMM_DERIVATIVES, clsConstants.C_V_MAPPED_BSECOMM_DERIVATIVES])
})

test('a key that was stored as JSON comes back whole, with plain ids for order carts', () => {
  const stored = JSON.stringify(new clsScripKey(3, '500325'))
  expect(JSON.parse(stored)).toMatchObject({ token: '500325', _MktSegId: 3, _MapMktSegId: 8 })
  const key = Object.assign(new clsScripKey(), JSON.parse(stored))
  expect([key.toString(), key.MktSegId, key.MapMktSegId]).toEqual(['3-8-500325', 3, 8])
})
