// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { AlertService, toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { TransactionService } from '@/services'
import { modal } from '@/ui/overlays'
import { fakePage, holding, saleOf, summaryOf, userAt } from '../screen/testing/fake-depository'
import {
  checkDepository,
  checkDepositoryForCart,
  checkForEDISFlag,
  reportAuthorisation,
  type EDISRequestRecord,
} from './depository-check'

vi.mock('@/ui/overlays', async (original) => ({
  ...(await original<object>()),
  modal: vi.fn(),
}))
vi.mock('../screen/edis-summary.component.vue', () => ({ default: {} }))
vi.spyOn(console, 'error').mockImplementation(() => {})
const summary = vi.spyOn(TransactionService, 'getEDISSummaryDetails')
const accounts = vi.spyOn(TransactionService, 'getDPDetails').mockRejectedValue(new Error('offline'))
const refusal = vi.spyOn(AlertService, 'showAlertCallbackWithSingleButton').mockResolvedValue(true)
const toast = vi.spyOn(toastservice, 'showWithButton').mockReturnValue(undefined)
const screenCloses = (result?: object) =>
  vi.mocked(modal).mockReturnValue({ result: Promise.resolve(result) } as never)
let page: ReturnType<typeof fakePage>

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  userAt('NSDL')
  page = fakePage()
  summary.mockResolvedValue(summaryOf())
})

test.each([
  ['a delivery sale', true, saleOf(), {}, {}],
  ['an after-market delivery sale', true, saleOf({ productType: 'AMO_DELIVERY' }), {}, {}],
  ['a purchase', false, saleOf({ side: 'BUY' }), {}, {}],
  ['an intraday sale', false, saleOf({ productType: 'MARGIN' }), {}, {}],
  ['a future', false, saleOf({}, 'FUTSTK'), {}, {}],
  ['a power of attorney', false, saleOf(), {}, { POAStatus: true }],
  ['an MTF sale', false, saleOf({ productType: 'MTF' }), {}, {}],
  [
    'an MTF sale where the broker asks for it',
    true,
    saleOf({ productType: 'MTF' }),
    {},
    { EdisForMTF: true },
  ],
  ['a modification within the pending quantity', false, saleOf(), { lastPendingQty: 20 }, {}],
  ['a modification above it', true, saleOf(), { lastPendingQty: 19 }, {}],
])('%s needs an authorisation: %s', (_, needed, sale, options, user) => {
  Object.assign(g.User, user)
  expect(checkForEDISFlag(sale, options)).toBe(needed)
})

test.each(['no', 'an unnamed'])('with %s depository account the sale stops and says why', async (kind) => {
  const told = vi.spyOn(toastservice, 'showAtBottom').mockReturnValue(undefined)
  if (kind === 'no') g.User.DPDetails = []
  else userAt('')
  expect([await checkDepository(saleOf()), await checkDepositoryForCart([saleOf()])]).toEqual([
    { goOn: false },
    { goOn: false },
  ])
  expect(told.mock.calls).toEqual([['DP details not available.'], ['DP details not available.']])
})

test('an account that the login could not load is asked for at the sale', async () => {
  const data = g.User.DPDetails
  g.User.DPDetails = []
  accounts.mockResolvedValueOnce({ status: 'Success', data })
  summary.mockResolvedValue(summaryOf({ ResponseStatus: false }))
  expect(await checkDepository(saleOf())).toEqual({ goOn: true })
})

test.each([
  ['CDSL', ''],
  ['NSDL', 'true'],
])(
  '%s %s: the screen gets the added quantity, and stops the sale when it is dismissed',
  async (name, multi) => {
    userAt(name, multi)
    screenCloses(undefined)
    expect(await checkDepository(saleOf({ quantity: 150 }), { lastPendingQty: 100 })).toEqual({ goOn: false })
    expect(vi.mocked(modal).mock.lastCall![1]).toMatchObject({ sale: { quantity: 50 } })
  },
)

test('a cart takes only its delivery sales to the screen', async () => {
  userAt('CDSL')
  screenCloses({ goOn: true })
  const others = [saleOf({ side: 'BUY' }), saleOf({ productType: 'MARGIN' })]
  expect(await checkDepositoryForCart(others)).toEqual({ goOn: true })
  expect(modal).not.toHaveBeenCalled()
  expect(await checkDepositoryForCart([...others, saleOf()])).toEqual({ goOn: true })
  expect(vi.mocked(modal).mock.lastCall![1]).toEqual({ cart: [saleOf()] })
})

test.each([
  ['Success', true],
  ['Failed', false],
])('a cart at single-ISIN NSDL gets a page for each share, in turn (the last: %s)', async (Status, goOn) => {
  const infy = saleOf({ quantity: 7 })
  infy.scrip.ISIN = 'INFY'
  const again = saleOf({ quantity: 2 })
  again.scrip.ISIN = 'TCS  '
  summary.mockResolvedValueOnce(summaryOf()).mockResolvedValueOnce(summaryOf({ DPDetail: null }))
  const check = checkDepositoryForCart([saleOf(), infy, again])
  await page.finish({ Status: 'Success' })
  expect(page.scrips).toEqual([['TCS', 22]])
  await vi.advanceTimersByTimeAsync(1500)
  expect([page.close.mock.calls.length, page.urls.length]).toEqual([1, 1])
  await vi.advanceTimersByTimeAsync(500)
  await page.finish({ Status })
  expect([page.scrips, await check]).toEqual([[['INFY', 7]], { goOn }])
})

test.each([
  [[holding('TCS', { ApprovedQuantity: 10, eDISRequestQty: 15, eDISCheckQty: 10 })], 15],
  [[], 25],
])('the page is not asked for shares that are authorised already (%#)', async (DPQtyTable, quantity) => {
  summary.mockResolvedValue(summaryOf({ DPQtyTable }))
  void checkDepository(saleOf(), { freeQty: 25 })
  await page.exit()
  expect(page.scrips).toEqual([['TCS', quantity]])
})

test('a summary that does not name its share means the one that is sold', async () => {
  const DPDetail = { ISIN: '', QuantityToHold: 20, SecurityDescription: '', nSettlementType: '' }
  summary.mockResolvedValue(summaryOf({ DPDetail }))
  void checkDepository(saleOf())
  await page.exit()
  expect(page.scrips).toEqual([['TCS', 20]])
  expect(page.fields.ScripDetails).toContain('"SettlmtCycle":"T1"')
})

test.each([
  ['nothing to authorise', summaryOf({ ResponseStatus: false }), true, undefined],
  ['a refusal', summaryOf({ ResponseStatus: false, ErrorCode: 'EDIS02' }), false, 'Too many on BSE.'],
  [
    'an unknown code',
    summaryOf({ ResponseStatus: false, ErrorCode: 'X' }),
    false,
    'The depository authorisation is not available.',
  ],
  ['an error', { status: 'error', errorString: 'Down' } as never, false, 'Down'],
  ['no reply', undefined, true, undefined],
])('summary with %s', async (_, reply, goOn, text) => {
  if (reply) summary.mockResolvedValue(reply)
  else summary.mockRejectedValue({ status: 0 })
  expect([await checkDepository(saleOf()), page.urls]).toEqual([{ goOn }, []])
  expect(refusal.mock.lastCall?.[0]).toBe(text)
})

test.each([
  [{}, 20],
  [{ freeQty: 25 }, 25],
  [{ freeQty: 0 }, 20],
])('with %o the page is asked for %i of the one scrip', async (options, quantity) => {
  userAt('NSDL', 'ON')
  const check = checkDepository(saleOf(), options)
  await page.finish({ Status: 'Success', RefNum: 'R1', BlkQty: 20 })
  expect(summary).toHaveBeenCalledWith(20, 8, '532540', 'NSDL', 8, '')
  expect(page.scrips).toEqual([['TCS', quantity]])
  expect(await check).toEqual({
    goOn: true,
    record: {
      eDISReqId: 'R1',
      sISINCode: 'TCS',
      sDepository: 'NSDL',
      sDPId: '12081600',
      sMktsegId: 3,
      sToken: '532540',
      nTotalAvailableQty: 20,
      nApprovedFreeQty: quantity,
      status: 'Success',
    },
  })
  expect(g.User.DPDetails[0]!.ISIN).toBeUndefined()
})

test.each([
  [{ Status: 'OK' }, true, 0],
  [{ status: 'true' }, true, 0],
  [{ status: 'success' }, true, 0],
  [{ Status: 'Failure' }, false, 1],
  ['<html>', false, 0],
  [undefined, false, 0],
])('page result %o: goes on %s', async (result, goOn, toasts) => {
  const check = checkDepository(saleOf())
  await (result ? page.finish(result) : page.exit())
  expect([(await check).goOn, toast.mock.calls.length]).toEqual([goOn, toasts])
})

test('an after-market sale goes straight to the page, even at CDSL', async () => {
  userAt('CDSL')
  const check = checkDepository(saleOf(), { isAMO: true, freeQty: 25 })
  await page.finish({ Status: 'Success', RefNum: 'R1', BlkQty: 3 })
  expect(await check).toMatchObject({ record: { nTotalAvailableQty: 25, nApprovedFreeQty: 20 } })
  expect([page.fields.amo, page.scrips, summary.mock.calls]).toEqual(['Y', [['TCS', 20]], []])
})

test.each([
  [true, 'Success', true],
  [true, 'FAILED', false],
  [false, 'SUCCESS', false],
])('after-market in a browser tab: loaded %s, gateway says %s', async (loads, sStatus, goOn) => {
  userAt('NSDL', 'TRUE')
  vi.spyOn(TransactionService, 'getEDISResponse').mockResolvedValue({ status: 'success', data: { sStatus } })
  const check = checkDepository(saleOf(), { isAMO: true })
  await vi.advanceTimersByTimeAsync(1)
  if (loads) page.load()
  await page.exit()
  expect(await check).toMatchObject(goOn ? { goOn, record: { eDISReqId: page.fields.ReqId } } : { goOn })
})

test('both reports are sent even if the first fails, and none without a reference', () => {
  const update = vi.spyOn(TransactionService, 'updateEDISRefNo').mockRejectedValue(new Error('offline'))
  const insert = vi.spyOn(TransactionService, 'insertEDISResponse').mockResolvedValue({})
  const order = { orderId: 'O1', clientOrderNumber: 4, quantity: 20, productType: 'DELIVERY' }
  reportAuthorisation(undefined, order)
  reportAuthorisation({ eDISReqId: '' } as EDISRequestRecord, order)
  reportAuthorisation({ eDISReqId: 'R1', status: 'Success' } as EDISRequestRecord, order)
  expect(update.mock.calls).toEqual([['O1', 'R1']])
  expect(insert.mock.calls).toEqual([
    [
      {
        eDISReqId: 'R1',
        sUserCode: '7',
        sRequestType: ' Order Entry',
        nOrderQty: 20,
        nClientOrderNo: 4,
        sProductCode: 'ZOLT',
        sProductType: 'D',
      },
    ],
  ])
})
