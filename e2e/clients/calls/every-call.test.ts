import { beforeAll, describe, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import type * as Kinds from '@/core/kinds'
import { g } from '@/core/state'
import {
  AlertEngineService as a,
  isRefused,
  RestApiService as r,
  replyText,
  TransactionService as t,
  type ApiResponse,
  type WithdrawalRequest,
} from '@/services'
import { cause, configure, logIn } from '../app'
import { bracket, draft, nifty, part, reliance } from '../order-drafts'
import { services } from './every-call'
import { brokenPromises, unseenRecords } from './promised-replies'

/** The fields of every kind of record, until a reply has brought them. */
const awaited = vi.hoisted(() => [] as { names: Set<string>; isRead: boolean }[])
vi.mock('@/core/kinds', async (importOriginal) => {
  const kinds = await importOriginal<typeof Kinds>()
  const record: typeof kinds.record = (fields) => {
    const read = kinds.record(fields)
    const own = { names: new Set(Object.keys(fields)), isRead: false }
    awaited.push(own)
    return (value) => {
      if (kinds.isRecord(value)) {
        own.isRead = true
        for (const name of Object.keys(value)) own.names.delete(name)
      }
      return read(value)
    }
  }
  return { ...kinds, record }
})

const text = (part: string) => expect.stringContaining(part) as string
const declined = (message: string) => ({ status: 'error', message: text(message) })
const rejected = (status: number, message: string) => ({ status, error: { message: text(message) } })

const oneShare = { quantity: 1, product_type: 'CARRYFORWARD' } as const
const login = { user_id: 'ZOLT01', login_type: 'PASSWORD', second_auth_type: 'REGISTER' } as const

/** Invalid calls, and what the caller gets: a response with an error status, or a rejection. */
const refusals: [string, () => Promise<unknown>, object][] = [
  [
    'more than the client can pay',
    () => t.placeOrder(draft({ quantity: 9000 })),
    declined('Insufficient funds'),
  ],
  ['less than a lot', () => t.placeOrder(draft(oneShare, nifty())), declined('multiple of the lot size')],
  [
    'a price between two ticks',
    () => t.placeOrder(draft({ order_type: 'RL', price: part(reliance(), 1) + 0.01 })),
    declined('tick size'),
  ],
  [
    'a stop-loss above the purchase',
    () => t.placeCoverOrder({ ...bracket(), stoploss_leg: { legs: [{ trigger_price: 1e5, price: 1e5 }] } }),
    declined('The stop-loss trigger is on the wrong side of the price'),
  ],
  [
    'one order of a batch',
    () => t.bulkOrderEntry([draft(), draft({ quantity: 9000 })]),
    { status: 'success', data: [{ status: 'success' }, declined('Insufficient funds')] },
  ],
  [
    'to cancel what is done',
    async () => t.cancelOrder('NSE_EQ', (await t.placeOrder(draft())).data!.orderId),
    declined('The order is not open any more'),
  ],
  // The number arrives unchanged, with or without encryption.
  ['an unknown order', () => t.cancelOrder('NSE_EQ', 'A/1&2 %'), rejected(404, 'There is no order A/1&2 %')],
  [
    'to withdraw more than there is',
    () => t.withdrawFunds({ amount: 1e9, productId: '1' } as WithdrawalRequest),
    declined('The amount is more than you can withdraw'),
  ],
  ['an alert that is gone', () => a.deleteAlert('0'), rejected(404, 'There is no such alert')],
  [
    'a wrong password',
    () => r.getLoginResponse({ ...login, password: 'Practice@0' }),
    { errorCode: c.ECODE_INCORRECT_CLIENTID_OR_PASSWORD, message: 'Incorrect User ID or password.' },
  ],
  [
    'a wrong M-PIN',
    () => r.getChangeMPINResponse({ user_id: 'ZOLT01', old_mpin: '0000', new_mpin: '1111' }),
    { errorCode: c.ECODE_INVALID_MPIN, message: 'Incorrect M-PIN. 2 attempts left.' },
  ],
  [
    'a wrong one-time password',
    () => r.getForgotPasswordResponse({ user_id: 'ZOLT01', otp: '000000' }),
    { code: c.ECODE_OTP_VALIDATION_CHECK, message: 'Incorrect OTP.' },
  ],
]

async function begin(encrypted: boolean) {
  await cause('reset')
  await cause('notice', { userId: 'ZOLT01', title: 'Charges', text: 'They have changed.' })
  await configure()
  await logIn()
  if (!encrypted) g.encKeyServer = ''
}

// The key that the first login has agreed on lasts as long as the app, so the plain payloads come second.
describe.each([
  ['encrypted', true],
  ['plain', false],
])('with %s payloads', (_, encrypted) => {
  beforeAll(() => begin(encrypted))

  // First, because the calls end with a logout.
  test.each(refusals)('%s is refused', async (_, call, refusal) => {
    const answer = await call().catch((reason: unknown) => reason)
    expect(answer).toMatchObject(refusal)
  })

  for (const [service, calls] of Object.entries(services))
    test.each(Object.entries(calls))(`${service}.%s resolves with its record`, async (name, call) => {
      const reply = await call()
      expect(brokenPromises(service, name, reply)).toEqual([])
      expect(isRefused(reply as ApiResponse), replyText(reply as ApiResponse)).toBe(false)
      expect(!!g.encKeyServer).toBe(encrypted)
    })
})

test('every record type was seen at least once', () => {
  // This broker has no names of its own for products, and no list of shares for savings plans.
  const none = [
    'exchange, series, symbol',
    'sDefaultProductType, sDescription, sRemarks, nDefaultProductSequence',
  ]
  expect(unseenRecords().sort()).toEqual(none.sort())
})

// Reading a reply adds the fields that it lacks, so a name that the two sides write differently shows only here.
test('the broker sends every field that the app reads', () => {
  const missing = awaited.filter(({ isRead }) => isRead).flatMap(({ names }) => [...names])
  const rare = [
    // Of other payment routes, logins and carts than those of these calls.
    ...['orderId', 'checkoutKey', 'payeeUpiId', 'clientRecord', 'logonstatus', 'messageCode', 'sso_response'],
    ...['requestBody', 'validity_days', 'maturityDate', 'expiryInMilliSec', 'nTodayAvgBuyPrice', 'Discount'],
    ...['Special Long Margin', 'Special Short Margin'],
    ...['Exposure/ Special Margin Long', 'Exposure/ Special Margin Short'],
    // Only other gateways send these.
    ...['display_transaction_type', 'nMarketSegmetId', 'BestSellQuantity'],
  ]
  expect(missing.sort()).toEqual(rare.sort())
})
