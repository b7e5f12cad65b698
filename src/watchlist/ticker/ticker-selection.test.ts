import { expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { defaultSelection } from './ticker-selection'

const [nse, bse] = [c.C_V_NSE_CASH, c.C_V_BSE_CASH]
const index = (nMarketSegmentId: number, nToken: string) => ({ nMarketSegmentId, nToken, sIndexDesc: nToken })
const master = [
  ...[index(nse, '26017'), index(nse, '26009'), index(nse, '26000')],
  ...[index(bse, '19002'), index(bse, '19000')],
]

test.each([
  [[nse, bse], '26000 19000'],
  [[nse], '26000 26009'],
  [[bse], '19000 19002'],
  [[], ''],
])('who may see the segments %o has the indices "%s"', (allowed: number[], tokens) => {
  vi.spyOn(CommonMethods, 'isMktDataAllowed').mockImplementation((one) => allowed.includes(Number(one)))
  const seen = master.filter(({ nMarketSegmentId }) => allowed.includes(nMarketSegmentId))
  expect(
    defaultSelection(seen)
      .map(({ nToken }) => nToken)
      .join(' '),
  ).toBe(tokens)
})
