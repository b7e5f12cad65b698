// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { applicationOf } from '@/account/testing/applications'
import { toastservice } from '@/core/dialogs'
import * as toasts from '@/core/dialogs/toast-service'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { openBidPayment } from '@/funds/public/pay-bid'
import { TransactionService, type IPOBidRow } from '@/services'
import { ipoDetails } from '@/services/records/public-issues'
import { getUserProfileData } from '@/shell/public/user/user-profile'
import { IssueFacts } from '../details/issue-facts'
import type { Issue } from '../public/issues'
import { issueOf } from '../testing/issues'
import { PopupIpoOrderentry } from './bid-entry.component'

vi.mock('@/core/dialogs')
vi.mock('@/funds/public/pay-bid')
vi.mock('@/shell/public/user/user-profile')

const category = (AppCategoryCode: string, fields = {}) => ({
  AppCategoryCode,
  AppCategoryName: AppCategoryCode,
  BidCutOffFlag: true,
  MinAmount: 0,
  MaxAmount: 200_000,
  DiscountType: 0,
  DiscountValue: 0,
  ...fields,
})
const details = ipoDetails({
  // A series like any other.
  Series: 'NA',
  TickSize: 0.05,
  CategoryWise: [
    category('RETAIL'),
    category('NIB', { BidCutOffFlag: false, MinAmount: 200_000, MaxAmount: 0 }),
    category('EMP', { DiscountValue: 5 }),
    category('SHA', { DiscountType: 1, DiscountValue: 10 }),
    category('POL', { DiscountType: null, DiscountValue: null }),
  ],
})
const issue = issueOf()
const application = applicationOf()

const getIPODetails = vi.spyOn(TransactionService, 'getIPODetails')
beforeEach(() => {
  vi.clearAllMocks()
  getIPODetails.mockResolvedValue({ status: 'Success', data: details })
  g.User = Object.assign(new clsUser(), { userId: 'A1', groupId: 'HO', PAN: 'ABCPR1234K' })
  g.User.profileDPDetails = [
    { dpId: 'D1', clientBeneficiaryId: 'B1', dpType: '', dpName: '', defaultDP: false },
    { dpId: 'D2', clientBeneficiaryId: 'B2', dpType: '', dpName: '', defaultDP: true },
  ]
})

async function open(fields: { order?: Partial<Issue>; application?: IPOBidRow } = {}) {
  const order = { ...issue, ...fields.order }
  const props = {
    order,
    facts: new IssueFacts(order),
    application: fields.application,
  }
  const form = make(PopupIpoOrderentry, { props })
  form.onCreate()
  await vi.waitFor(() => expect(props.facts.details.state).not.toBe('loading'))
  await vi.waitFor(() => expect(form.modifyBidOrder || form.accounts.state !== 'loading').toBe(true))
  return form
}

type Form = Awaited<ReturnType<typeof open>>
/** Enters bids as [price, lots]. */
function enter(form: Form, ...bids: [price: string, lots: string][]) {
  bids.forEach(([price, lots], at) => {
    if (!form.bids[at]) form.addNewBid()
    form.changePrice(form.bids[at]!, price)
    form.changeLot(form.bids[at]!, lots)
  })
}
const refused = () => vi.mocked(toastservice.showWithButton).mock.lastCall?.[0]
const handedOver = () => vi.mocked(openBidPayment).mock.lastCall?.[0]

test('what the form shows is handed over: the largest bid is payable', async () => {
  const form = await open()
  expect([form.totalPayableAmount, form.canPlace, form.account?.dpId]).toEqual([14_886, true, 'D2'])
  // The price that is typed then replaces it.
  form.setBidCutOff(form.bids[0]!, true)
  enter(form, ['800', '3'], ['827', '2'])
  form.setBidCutOff(form.bids[1]!, true)
  form.setDPValue(form.accountOptions[0]!.value)
  form.termsAndCondition = true
  form.placeOrder()
  expect(handedOver()).toEqual({
    totalPayableAmount: 43_200,
    OfferName: 'Acme Ltd',
    LotSize: 18,
    applications: [],
    ipoOEObj: {
      UserID: 'A1',
      GroupID: 'HO',
      UCCClientID: '',
      UCCGroupID: '',
      BidMode: 'N',
      IPOCode: 'ACME',
      Series: 'NA',
      AppCategoryCode: 'RETAIL',
      DPId: 'D1',
      BeneficiaryId: 'B1',
      PaymentMode: '',
      UpiId: '',
      BankId: '',
      BankAccountNo: '',
      TransactionNo: '',
      ReferenceNo: '',
      Bids: [
        { ActivityType: 'N', Cutoff: false, Price: 800, Qty: 54, BidNo: '' },
        { ActivityType: 'N', Cutoff: true, Price: 827, Qty: 36, BidNo: '' },
      ],
    },
  })
})

test('a change keeps the terms of the application, and an added bid is a new one', async () => {
  const form = await open({ application })
  expect([form.totalPayableAmount, form.canPlace]).toEqual([43_200, true])
  form.addNewBid()
  expect(form.canAddBid).toBe(false)
  form.placeOrder()
  expect(handedOver()?.ipoOEObj).toMatchObject({
    BidMode: 'M',
    IPOCode: 'S-ACME',
    AppCategoryCode: 'retail',
    DPId: 'D9',
    BeneficiaryId: 'B9',
    UpiId: 'own@bank',
    TransactionNo: 'T5',
    ReferenceNo: 42,
    Bids: [
      { ActivityType: 'M', Cutoff: false, Price: 800, Qty: 54, BidNo: 'BID 1' },
      { ActivityType: 'M', Cutoff: true, Price: 827, Qty: 36, BidNo: 'BID 2' },
      { ActivityType: 'N', Cutoff: false, Price: 827, Qty: 18, BidNo: '' },
    ],
  })
})

test.each([
  ['RETAIL', '800', 14_400],
  ['EMP', '800', 14_310],
  ['SHA', '801.15', 12_978.63],
  ['POL', '800', 14_400],
])('the amount follows the category: %s at %s pays %d', async (code, price, amount) => {
  const form = await open()
  enter(form, [price, '1'])
  form.setCategory(code)
  expect(form.totalPayableAmount).toBe(amount)
})

test('a discount does not put one lot below the least amount of the issue', async () => {
  const form = await open()
  form.setCategory('SHA')
  expect([form.totalPayableAmount, form.canPlace, form.minimumNote]).toEqual([13_397.4, true, ''])
})

test('another category takes the cut-off from the first bid, and a bid without it stays at the highest price', async () => {
  const form = await open()
  form.termsAndCondition = true
  enter(form, ['800', '15'], ['800', '15'], ['800', '15'])
  const [first, second, third] = form.bids
  for (const bid of [first, second, third]) form.setBidCutOff(bid!, true)
  form.setBidCutOff(third!, false)
  const sentFor = (category: string, lots: string) => {
    form.setCategory(category)
    form.bids.forEach((bid) => form.changeLot(bid, lots))
    form.placeOrder()
    return handedOver()?.ipoOEObj.Bids.map(({ Price, Cutoff }) => `${Price} ${Cutoff}`)
  }
  expect(sentFor('NIB', '15')).toEqual(['827 false', '827 false', '827 false'])
  expect(sentFor('RETAIL', '2')).toEqual(['827 false', '827 true', '827 false'])
})

test.each([
  ['784.95', '1'],
  ['827.05', '1'],
  ['', '1'],
  ['800', '0'],
  ['800', ''],
])(
  'a bid at %j for %j lots keeps the form from being sent, also after another bid is added',
  async (...bid) => {
    const form = await open()
    enter(form, bid)
    form.addNewBid()
    form.setBidCutOff(form.bids[1]!, true)
    expect(form.canPlace).toBe(false)
    form.removeBid(form.bids[0]!)
    expect(form.canPlace).toBe(true)
  },
)

test.each([
  ['RETAIL', ['800.03', '1'], 'Bid 1 entered 800.03 value is not in multiple of price tick which is 0.05'],
  [
    'RETAIL',
    ['800', '14'],
    'RETAIL category bid 1 amount exceeds maximum amount i.e. 200000. To bid for more, please choose another category.',
  ],
  ['NIB', ['800.15', '9'], 'Bid 1 Amount is less than Minimum Amount i.e. 200000'],
  ['NIB', ['801.15', '14'], undefined],
] as [string, [string, string], string | undefined][])(
  '%s with %j is refused: %s',
  async (code, bid, text) => {
    const form = await open()
    form.setCategory(code)
    enter(form, bid)
    form.placeOrder()
    expect(refused()).toBe('Kindly accept the Terms & Conditions')
    vi.mocked(toastservice.showWithButton).mockClear()
    form.termsAndCondition = true
    form.placeOrder()
    expect([refused(), vi.mocked(openBidPayment).mock.calls.length]).toEqual([text, text ? 0 : 1])
  },
)

test('a refusal goes when the bid is corrected', async () => {
  const withdraw = vi.spyOn(toasts, 'withdraw')
  const form = await open()
  form.placeOrder()
  expect(withdraw).not.toHaveBeenCalled()
  form.termsAndCondition = true
  await nextTick()
  expect(withdraw).toHaveBeenCalledExactlyOnceWith('Kindly accept the Terms & Conditions')
})

test('an HNI application can only be raised', async () => {
  const bids = [{ bidNo: 'BID 1', price: 800, lot: 15, cutOff: false, RejectionReason: '' }]
  const form = await open({ application: { ...application, appCategoryCode: 'NIB', bids } })
  enter(form, ['827', '14'])
  form.placeOrder()
  expect(refused()).toBe('The user can only increase the bid quantity and price but cannot lower it')
  enter(form, ['827', '15'])
  form.placeOrder()
  expect(openBidPayment).toHaveBeenCalledOnce()
})

test('without the details or a depository account nothing can be sent until they are loaded', async () => {
  g.User.profileDPDetails = []
  getIPODetails.mockRejectedValueOnce(new Error('offline'))
  const form = await open()
  expect([form.canPlace, form.loadFailure]).toEqual([false, 'The details of the issue could not be loaded.'])
  await form.load()
  expect([form.canPlace, form.loadFailure]).toEqual([false, 'Your depository account could not be loaded.'])
  vi.mocked(getUserProfileData).mockImplementationOnce(async () => {
    g.User.profileDPDetails = [
      { dpId: 'D3', clientBeneficiaryId: 'B3', dpType: '', dpName: '', defaultDP: false },
    ]
  })
  await form.load()
  expect([form.canPlace, form.loadFailure, form.account?.dpId]).toEqual([true, '', 'D3'])
})
