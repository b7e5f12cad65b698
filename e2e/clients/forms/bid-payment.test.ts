import { beforeEach, expect, test } from 'vitest'
import { make } from '@/core/screen'
import { FundsbidPage } from '@/funds/bid/fundsbid.page'
import { TransactionService } from '@/services'
import { cause, configure, logIn } from '../app'
import { bid } from '../calls/trading-calls'

beforeEach(async () => {
  await cause('reset')
  await configure()
  await logIn('ZOLT02')
})

test.each([
  ['arrives', 'accepted'],
  ['is lost', 'unknown'],
])('a bid whose reply %s is %s, and makes exactly one application', async (_, state) => {
  const ipoOEObj = { ...(await bid()), UserID: 'ZOLT02', UpiId: '', PaymentMode: '' }
  const page = make(FundsbidPage, {
    params: { ipoOEObj, totalPayableAmount: 1, LotSize: 1, applications: [] },
  })
  if (state === 'unknown')
    await cause('fault', { call: 'v1/ipo/orders', method: 'POST', loseReply: true, times: 1 })
  page.upi.showUPIIdPopUp = true
  page.upi.getUPIIDvalue('asha@practice')
  await page.onProceed()
  await page.onIPOConfirmOrder()
  await page.onIPOConfirmOrder()
  page.lifespan.finish()

  const applications = (await TransactionService.getIPOOrderBook('')).data!.data
  expect([page.outcome?.state, applications.length]).toEqual([state, 1])
  expect(JSON.stringify(applications)).toContain(page.applicationNo ?? 'asha@practice')
})
