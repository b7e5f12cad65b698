// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { AlertService, toastservice } from '@/core/dialogs'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { nonTransactionService, TransactionService } from '@/services'
import { RestApiService } from '@/services/authentication'
import { edisRevokeSummary } from '@/services/records/depository'
import { userProfile } from '@/services/records/login'
import { EDISSummaryComponent } from './edis-summary.component'
import type { EDISSummaryProps } from './summary-requests'
import { fakePage, holding, saleOf, summaryOf, userAt } from './testing/fake-depository'
import { TpinComponent } from './tpin.component'

vi.spyOn(AlertService, 'showAlertCallbackWithSingleButton').mockResolvedValue(true)
vi.spyOn(console, 'error').mockImplementation(() => {})
const summary = vi.spyOn(TransactionService, 'getEDISSummaryDetails')
const cartSummary = vi.spyOn(TransactionService, 'getEDISMultiScripSummaryDetails')
const revokeSummary = vi.spyOn(TransactionService, 'getEDISRevokeSummary')
const alert = vi.spyOn(AlertService, 'showAlert').mockResolvedValue(undefined)
const toast = vi.spyOn(toastservice, 'showAtBottom').mockReturnValue(undefined)
const emit = vi.fn()
const covered = summaryOf({ ResponseStatus: false })
let page: ReturnType<typeof fakePage>

async function open(props: EDISSummaryProps = {}) {
  const screen = make(EDISSummaryComponent, { props, emit })
  await screen.onCreate()?.catch(() => {})
  return screen
}
const rowsOf = ({ list }: EDISSummaryComponent) =>
  list.shown.map(
    (row) => `${row.sISINCode}${row.isSelected ? ' selected' : ''}${row.isLocked ? ' locked' : ''}`,
  )
const resultOf = (statuses: Record<string, string>) => ({
  Status: 'Success',
  ScripDetails: JSON.stringify(
    Object.entries(statuses).map(([ISIN, Status]) => ({ ISIN, Status, Qty: 25, RefNo: `R-${ISIN}` })),
  ),
})

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  userAt('CDSL')
  page = fakePage()
  summary.mockResolvedValue(summaryOf())
  const edis_summary = [
    holding('INFY', { ApprovedQuantity: 10, RevokeAllow: true }),
    holding('ITC'),
    holding('TCS', { ApprovedQuantity: 5 }),
  ]
  revokeSummary.mockResolvedValue({
    status: 'Success',
    data: edisRevokeSummary({ edis_summary, DPQtyTable: edis_summary }),
  })
})

test("a sale closes the screen with its own row's reference, and leaves no locked row behind", async () => {
  const screen = await open({ sale: saleOf() })
  expect(rowsOf(screen)).toEqual(['TCS selected locked', 'INFY'])
  screen.list.selectAllRecords()
  void screen.submitRequest()
  void screen.submitRequest()
  await page.finish(resultOf({ INFY: 'Success', TCS: 'Success' }))
  expect([page.urls.length, page.fields.exchangeCd, page.scrips]).toEqual([
    1,
    'BSE',
    [
      ['TCS', 25],
      ['INFY', 25],
    ],
  ])
  expect(emit.mock.calls).toMatchObject([
    [
      'close',
      { goOn: true, record: { eDISReqId: 'R-TCS', sISINCode: 'TCS', sMktsegId: 3, nApprovedFreeQty: 25 } },
    ],
  ])
  expect(rowsOf(await open())).toEqual(['INFY selected', 'TCS selected'])
})

test("the screen says so and stays when the depository refuses the sale's own scrip", async () => {
  const screen = await open({ sale: saleOf() })
  screen.list.selectAllRecords()
  void screen.submitRequest()
  await page.finish(resultOf({ INFY: 'Success', TCS: 'Failed' }))
  expect([emit.mock.calls, alert.mock.calls]).toEqual([[], [['The depository did not authorise TCS LTD.']]])
  expect(summary).toHaveBeenCalledTimes(2)
})

test('shares whose ISINs are padded are found in the answer of the page', async () => {
  summary.mockResolvedValue(summaryOf({ DPQtyTable: [holding('TCS', { sISINCode: 'TCS  ' })] }))
  const screen = await open({ sale: saleOf() })
  void screen.submitRequest()
  await page.finish(resultOf({ TCS: 'Success' }))
  expect(emit.mock.calls).toMatchObject([['close', { goOn: true, record: { eDISReqId: 'R-TCS' } }]])
})

test.each([[{ Status: 'Failed' }], [{ Status: 'OK' }], ['<html>'], [undefined]])(
  'page result %o keeps the screen open and usable',
  async (result) => {
    const screen = await open({ sale: saleOf() })
    void screen.submitRequest()
    await (result ? page.finish(result) : page.exit())
    await vi.advanceTimersByTimeAsync(1500)
    expect([emit.mock.calls, screen.submitIsInProgress, screen.list.canSubmit, vi.getTimerCount()]).toEqual([
      [],
      false,
      true,
      0,
    ])
  },
)

test.each([
  [covered, true],
  [summaryOf({ ResponseStatus: undefined, DPQtyTable: [] }), true],
  [summaryOf({ ResponseStatus: false, ErrorCode: 'EDIS02' }), false],
  [{ status: 'error', errorString: 'Down' } as never, false],
])('a summary without a list closes the screen (%#)', async (reply, goOn) => {
  summary.mockResolvedValue(reply)
  await open({ sale: saleOf() })
  expect(emit.mock.calls).toEqual([['close', { goOn }]])
})

test('the page stays when nothing needs authorising, so that the user can revoke', async () => {
  summary.mockResolvedValue(covered)
  const screen = await open()
  expect([emit.mock.calls, screen.emptyView.title]).toEqual([[], 'Nothing needs to be authorised'])
  await screen.segmentChanged('Revoke')
  expect(rowsOf(screen)).toEqual(['INFY selected', 'TCS locked'])
})

test('a cart lists a share once, and goes on when the gateway wants nothing more', async () => {
  g.User.interopSettingDetails = [{ nInteropPreferredCCL: 1, nCombinedSegmentId: 51, sSegment: 'CASH' }]
  const tcs = { ISIN: 'TCS', nSettlementType: '1' }
  cartSummary.mockResolvedValueOnce(summaryOf({ DPDetail: [tcs, tcs] })).mockResolvedValue(covered)
  const screen = await open({ cart: [saleOf(), saleOf({ quantity: 2 })] })
  expect(cartSummary.mock.lastCall![0].scripDetails).toMatchObject([
    { sellQty: 20, mktSegID: 51 },
    { sellQty: 2 },
  ])
  await screen.segmentChanged('Revoke')
  expect(rowsOf(screen)).toEqual(['TCS locked'])
  await screen.segmentChanged('Authenticate')
  expect(rowsOf(screen)).toEqual(['TCS selected locked'])
  void screen.submitRequest()
  await page.finish(resultOf({ TCS: 'Success' }))
  expect([page.scrips, emit.mock.calls]).toEqual([[['TCS', 25]], [['close', { goOn: true }]]])
})

test.each([[[]], [[{ ISIN: 'TCS', nSettlementType: '' }]], [[{ ISIN: '', nSettlementType: 1 }]]])(
  'a cart finds its shares when the reply names them as %j',
  async (DPDetail) => {
    cartSummary.mockResolvedValueOnce(summaryOf({ DPDetail }))
    const DPQtyTable = [holding('TCS', { ApprovedQuantity: 5 })]
    revokeSummary.mockResolvedValue({ status: 'Success', data: edisRevokeSummary({ DPDetail, DPQtyTable }) })
    const screen = await open({ cart: [saleOf()] })
    expect(rowsOf(screen)).toEqual(['TCS selected locked'])
    await screen.segmentChanged('Revoke')
    expect(rowsOf(screen)).toEqual(['TCS locked'])
  },
)

test('after a browser tab the gateway decides whether the sale goes on', async () => {
  userAt('NSDL', 'TRUE')
  const screen = await open({ sale: saleOf() })
  summary.mockResolvedValue(covered)
  const submitted = screen.submitRequest()
  await vi.advanceTimersByTimeAsync(1)
  page.load()
  await page.exit()
  await submitted
  expect(emit.mock.calls).toEqual([['close', { goOn: true }]])
})

test('the footer counts what will be sent, and nothing is sent without a selection', async () => {
  const screen = await open()
  screen.list.searchText = ' inf'
  expect([rowsOf(screen), screen.list.selectedScripDisp]).toEqual([['INFY selected'], '2 Scrip(s)'])
  screen.list.selectAllRecords()
  await screen.submitRequest()
  expect([screen.list.selectedScripDisp, screen.submitIsInProgress, page.urls]).toEqual([
    '0 Scrip(s)',
    false,
    [],
  ])
})

test('a quantity that is too small for the sale blocks the button until it is changed', async () => {
  const { list } = await open({ sale: saleOf() })
  const row = list.rows[0]!
  list.setQuantity(row, '19')
  list.onEDISQtyChange(row)
  expect([row.showInvalidQty, list.canSubmit]).toEqual([true, false])
  list.setQuantity(row, '20')
  list.setQuantity(row, '20.5')
  expect([row.nEDISQty, list.canSubmit]).toEqual(['20', true])
})

test.each([
  ['CDSL', ['INFY selected', 'TCS locked'], false],
  ['NSDL', ['INFY selected', 'TCS selected'], true],
])('what %s lets the user revoke', async (name, rows, isFree) => {
  userAt(name, 'TRUE')
  const screen = await open()
  await screen.segmentChanged('Revoke')
  expect([rowsOf(screen), screen.canEdit(screen.list.rows[0]!), !screen.revokeDisclaimer]).toEqual([
    rows,
    isFree,
    isFree,
  ])
})

test('a late reply does not fill the other tab, and a refused revocation list is a failure', async () => {
  let reply = (_: never) => {}
  summary.mockReturnValue(new Promise((resolve) => (reply = resolve)))
  revokeSummary.mockResolvedValue({ status: 'error' })
  const screen = make(EDISSummaryComponent, { emit })
  const created = screen.onCreate()
  await vi.waitFor(() => expect(summary).toHaveBeenCalled())
  await screen.segmentChanged('Revoke').catch(() => {})
  reply(summaryOf())
  await created
  expect([rowsOf(screen), screen.content.state]).toEqual([[], 'failed'])
})

test('without an account nothing is requested', async () => {
  g.User.DPDetails = []
  vi.spyOn(TransactionService, 'getDPDetails').mockResolvedValueOnce({ status: 'Success', data: [] })
  await open()
  expect([toast.mock.calls, summary.mock.calls]).toEqual([[['DP details not available.']], []])
})

test('the TPIN is offered although the login could not load the profile', async () => {
  g.User.profileDPDetails = []
  const account = { dpId: '1', clientBeneficiaryId: '2', dpType: 'CDSL', dpName: '', defaultDP: true }
  vi.spyOn(RestApiService, 'getProfileResponse')
    .mockRejectedValueOnce({ status: 0 })
    .mockResolvedValue({ status: 'success', data: userProfile({ dp_details: [account] }) })
  const isOffered = async () => {
    const tpin = make(TpinComponent)
    await tpin.onCreate()
    return tpin.isCDSLMode
  }
  expect([await isOffered(), await isOffered()]).toEqual([false, true])
})

test('the TPIN button comes back at once after a failure, and 11 seconds after a success', async () => {
  g.User.profileDPDetails = [
    { dpId: '1', clientBeneficiaryId: '2', dpType: 'CDSL', dpName: '', defaultDP: true },
  ]
  vi.spyOn(nonTransactionService, 'generateTPIN')
    .mockRejectedValueOnce({ status: 0 })
    .mockResolvedValue({ status: 'success' })
  const tpin = make(TpinComponent)
  await tpin.generateTPIN()
  expect(tpin.enableTPINRequest).toBe(true)
  await tpin.generateTPIN()
  vi.advanceTimersByTime(10_000)
  expect([tpin.timerValue, tpin.enableTPINRequest]).toEqual([0, false])
  vi.advanceTimersByTime(1000)
  expect([tpin.enableTPINRequest, vi.getTimerCount()]).toEqual([true, 0])
})
