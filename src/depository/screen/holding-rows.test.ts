import { expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { edisLimits } from '@/services/records/depository'
import {
  requestValue,
  rowsToAuthorise,
  rowsToRevoke,
  validateAuthorisation,
  validateRevocation,
} from './holding-rows'
import { holding, limits } from './testing/fake-depository'

const selling = (quantity: number) => ({ order: { isin: 'TCS', quantity, quantityToHold: quantity } })
const lastFive = { ApprovedQuantity: 20, eDISRequestQty: 5, TotalFreeQty: 5 }

test.each([
  [0, ['70', '40', '0']],
  [1, ['40', '40', '0']],
] as const)('with DPCheck %i the quantities offered are %j', (DPCheck, offered) => {
  const figures = { eDISRequestQty: 40, eDISCheckQty: 30 }
  const holdings = [holding('INFY', figures), holding('ITC', { eDISRequestQty: -5 }), holding('TCS', figures)]
  expect(rowsToAuthorise(holdings, { ...limits, DPCheck }, selling(100)).map((row) => row.nEDISQty)).toEqual(
    offered,
  )
})

test('the value counts whole rupees for each row', () => {
  const holdings = [
    holding('A', { ClosePrice: 12.75, eDISRequestQty: 10 }),
    holding('B', { ClosePrice: 0.5, eDISRequestQty: 3 }),
    holding('C', { ClosePrice: 0.29, eDISRequestQty: 100 }),
  ]
  expect(requestValue(rowsToAuthorise(holdings, limits, {}))).toBe(127 + 1 + 29)
})

test.each([
  ['the last 5 of 25, for a sale', holding('TCS', lastFive), selling(5), '5', ''],
  ['the last 5 of 25, without a sale', holding('TCS', lastFive), {}, '5', ''],
  ['a small holding beside a large sale', holding('ITC', { TotalFreeQty: 8 }), selling(100), '4', ''],
  ['a sale above the free quantity', holding('TCS'), selling(26), '25', c.C_S_EDIS_ODRREQ_ERRMSG4],
  ['less than the sale needs', holding('TCS'), selling(20), '19', c.C_S_EDIS_ODRREQ_ERRMSG4],
  ["less, but today's purchases cover the rest", holding('TCS', { TodayFreeQty: 1 }), selling(20), '19', ''],
  ['more than is left', holding('TCS', lastFive), {}, '6', c.C_S_EDIS_ODRREQ_ERRMSG6],
])('authorising %s', (_, held, purpose, nEDISQty, fault) => {
  const rows = rowsToAuthorise([held], limits, purpose).map((row) => ({ ...row, nEDISQty }))
  expect(validateAuthorisation(rows, limits)).toBe(fault && `1.${fault}`)
})

test('limits are numbered, also when they come as text', () => {
  const used = edisLimits({
    ...limits,
    UserTranCount: '10',
    MaxTranCount: '9',
    Singletrans: '2499',
    ValueUtilized: '97501',
  })
  expect(validateAuthorisation(rowsToAuthorise([holding('TCS')], limits, {}), used)).toBe(
    `1.${c.C_S_EDIS_ODRREQ_ERRMSG1}\n\n2.${c.C_S_EDIS_ODRREQ_ERRMSG2}\n\n3.${c.C_S_EDIS_ODRREQ_ERRMSG3}`,
  )
})

test.each([
  ['', c.C_S_EDIS_ODRREQ_ERRMSG8, '20'],
  ['21', c.C_S_EDIS_ODRREQ_ERRMSG7, '21'],
  ['7', '', '7'],
])('revoking "%s" of 20', (typed, fault, after) => {
  const rows = rowsToRevoke([holding('TCS', lastFive)], {})
  rows[0]!.nEDISQty = typed
  expect([validateRevocation(rows), rows[0]!.nEDISQty, rows[0]!.showInvalidQty]).toEqual([
    fault,
    after,
    !!fault,
  ])
})
