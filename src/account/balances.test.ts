// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { TransactionService } from '@/services'
import { periodicityFunds } from '@/services/records/funds'
import { getBalanceInfo, productBalances } from './balances'

vi.spyOn(console, 'error').mockImplementation(() => {})
const periodicities = vi.spyOn(TransactionService, 'getPeridiocityWiseBalanceInfo')
const products = vi.spyOn(TransactionService, 'getProductWiseBalanceInfo')
const success = (...data: object[]) => ({ status: 'success', data }) as never
const limit = (nTotal: string) => ({ data: [{ sDescription: 'Total Trading Power Limit', nTotal }] })

beforeEach(() => {
  g.User = new clsUser()
  periodicities.mockResolvedValue(success(limit('900'), limit('2500'), { data: [] }))
  products.mockResolvedValue(
    success(
      { sProductId: 'MF', bDefaultProd: '0', balanceAmount: '0' },
      { sProductId: 'EQ', bDefaultProd: '1', balanceAmount: '100000.5' },
    ),
  )
})

test('the default product comes first, and the buying power is the largest limit', async () => {
  const [, products] = await getBalanceInfo()
  expect(products).toMatchObject([
    { sProductId: 'EQ', balanceAmountDisplay: '1,00,000.50' },
    { sProductId: 'MF' },
  ])
  expect(g.User.fundsDetails.productWisefundsDetails).toEqual(products)
  expect(g.User.totalBuyingPower).toBe(2500)
})

test('the buying power leaves out the margin in use', async () => {
  const left = { sDescription: 'Net Available Funds', nTotal: '400' }
  const used = { data: [...limit('2500').data, left] }
  // A periodicity without a trading limit holds money that trading can't use.
  periodicities.mockResolvedValue(success(used, limit('900'), { data: [{ ...left, nTotal: '7000' }] }))
  await getBalanceInfo()
  expect(g.User.totalBuyingPower).toBe(900)
})

test('a list that fails says so, and the other one is still loaded', async () => {
  products.mockRejectedValue(new Error('offline'))
  const [limits, none] = await getBalanceInfo()
  expect([limits?.length, none, productBalances.loaded.state]).toEqual([3, undefined, 'failed'])
})

test.each([
  ['one of the limits', [limit('900'), periodicityFunds(limit('NA'))]],
  ['any limit', [periodicityFunds({ name: 'Normal' })]],
])('without %s the buying power is unknown', async (_name, rows) => {
  periodicities.mockResolvedValue(success(...rows))
  await getBalanceInfo()
  expect(g.User.totalBuyingPower).toBeUndefined()
})

test("one user's balances never reach the next", async () => {
  const loading = getBalanceInfo()
  g.User = new clsUser()
  expect([await loading, g.User.fundsDetails]).toEqual([[undefined, undefined], {}])
})
