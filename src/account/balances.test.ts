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
  periodicities.mockResolvedValue(success(limit('900'), limit('2500')))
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

test('a list that fails says so, and the other one is still loaded', async () => {
  products.mockRejectedValue(new Error('offline'))
  const [limits, none] = await getBalanceInfo()
  expect([limits?.length, none, productBalances.loaded.state]).toEqual([2, undefined, 'failed'])
})

test.each([
  ['an unknown limit', limit('NA')],
  ['no limit', { data: [{ sDescription: 'Net Available Funds', nTotal: '7000' }] }],
])('a periodicity with %s does not hide the limits of the others', async (_name, row) => {
  periodicities.mockResolvedValue(success(periodicityFunds(row), limit('900')))
  await getBalanceInfo()
  expect(g.User.totalBuyingPower).toBe(900)
  periodicities.mockResolvedValue(success(periodicityFunds(row)))
  await getBalanceInfo()
  expect(g.User.totalBuyingPower).toBe(900)
})

test("one user's balances never reach the next", async () => {
  const loading = getBalanceInfo()
  g.User = new clsUser()
  expect([await loading, g.User.fundsDetails]).toEqual([[undefined, undefined], {}])
})
