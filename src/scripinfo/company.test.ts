import { expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { companyPathOf } from './company'
import { crude, future, indexFuture, onBse, onNse, scrip } from './testing/sample-scrips'

test.each([
  ['a share', onNse(), '/NSE_EQ/2885'],
  ['its listing on the BSE', onBse(), '/BSE_EQ/500325'],
  ['a future, by its share', future(), '/NSE_EQ/2885'],
  ['an index future', indexFuture(), undefined],
  ['an index', scrip(c.C_V_NSE_CASH, 26000, { spotIndex: 1 }), undefined],
  ['a commodity', crude(), undefined],
  [
    'a contract that names no share',
    scrip(c.C_V_NSE_DERIVATIVES, 1, { InstrumentName: 'FUTSTK' }),
    undefined,
  ],
])('%s', (_, shown, path) => {
  expect(companyPathOf(shown)).toBe(path)
})
