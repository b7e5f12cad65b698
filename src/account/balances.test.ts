// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { TransactionService } from '@/services'
import { getBalanceInfo } from './balances'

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
  const loaded = await getBalanceInfo()
  expect(loaded.products).toMatchObject([
    { sProductId: 'EQ', balanceAmountDisplay: '1,00,000.50' },
    { sProductId: 'MF' },
  ])
  expect(g.User.fundsDetails.productWisefundsDetails).toEqual(loaded.products)
  expect(g.User.totalBuyingPower).toBe(2500)
})

test('a list that fails is reported as missing, and the other one is still loaded', async () => {
  products.mockRejectedValue(new Error('offline'))
  const loaded = await getBalanceInfo()
  expect([loaded.products, loaded.periodicities?.length]).toEqual([undefined, 3])
})

test("one user's balances never reach the next", async () => {
  const loading = getBalanceInfo()
  g.User = new clsUser()
  expect([await loading, g.User.fundsDetails]).toEqual([{}, {}])
})
