import { expect, test, vi } from 'vitest'
import { TransactionService } from '@/services'
import { sipOrder } from '@/services/records/equity-sips'
import { sipPlan } from './sip-plan'

const plan = { sip_id: '1', status: 'RUNNING', frequency_details: 'On 5', cap_price: 500 }
const gap = { frequency_details: undefined, cap_price: undefined }

test.each([
  ['a gap in the list', gap, {}, ''],
  ['a gap in the details', {}, gap, ''],
  ['another cap', {}, { cap_price: 600 }, 'This SIP has changed'],
])('%s', async (_, seen, now, notice) => {
  const data = sipOrder({ ...plan, ...now })
  vi.spyOn(TransactionService, 'getEQSIPOrderDetails').mockResolvedValue({ data })
  const answer = await sipPlan(sipOrder({ ...plan, ...seen })).recheck()
  expect(answer.slice(0, 20)).toBe(notice)
})
