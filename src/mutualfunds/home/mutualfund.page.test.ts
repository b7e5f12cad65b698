import { afterEach, expect, test, vi } from 'vitest'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { TransactionService } from '@/services'
import { MutualfundPage } from './mutualfund.page'

afterEach(() => void (g.User.isGuestUser = false))

test('nothing is requested for a guest, whose session the gateway would end', () => {
  const read = vi.spyOn(TransactionService, 'getPortfolioSummary').mockResolvedValue({ status: 'success' })
  g.User.isGuestUser = true
  void make(MutualfundPage).onWillEnter()
  expect(read).not.toHaveBeenCalled()
  g.User.isGuestUser = false
  void make(MutualfundPage).onWillEnter()
  expect(read).toHaveBeenCalledTimes(1)
})
