// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { readLists, readSchemes } from '@/account/fund-lists'
import { clsConstants } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { CDSServicesProvider, type MFHoldingRow, type MFProfileScheme } from '@/services'
import { schemePerformance } from '@/services/records/mutual-funds/fund-analytics'
import type { WatchlistPage } from '../screen/watchlist.page'
import { FundFilter } from './fund-filter'
import { asRow, type FundRow } from './fund-rows'
import { WatchlistFunds } from './funds'

const { go } = vi.hoisted(() => ({ go: vi.fn() }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), go }))
vi.mock('@/account/fund-lists')
vi.mock('../public/save-progress', () => ({
  tryAgain: 'again',
  saveWithProgress: (_step: string, save: () => Promise<unknown>) => save().catch(() => false),
}))

const scheme = (scheme_code: string, more: Partial<MFProfileScheme> = {}): MFProfileScheme => ({
  scheme_code,
  text_scheme_code: `T${scheme_code}`,
  scheme_name: scheme_code,
  exchange_code: 1,
  scheme_type: 'EQUITY',
  amc_code: 'DECCAN',
  amc_name: 'Deccan',
  option_code: 'G',
  option_name: 'Growth',
  isin: '',
  nav: 10,
  nav_date: '',
  min_purchase_amount_for_new_investors: 500,
  ...more,
})
const list = (profile_id: string, is_system_profile: 'Y' | 'N' = 'N') => ({
  profile_id,
  profile_name: profile_id,
  is_system_profile,
  scheme_list: [],
  is_default: 'N' as const,
})
const [a, b] = [list('a'), list('b')]

/** Pending responses of the gateway, resolved when the test wants. */
let answers: Record<string, ((schemes: MFProfileScheme[]) => void)[]>
const answer = async (id: string, ...codes: string[]) => {
  answers[id]!.shift()!(codes.map((code) => scheme(code)))
  await vi.waitFor(() => {})
}
const details = vi.mocked(readSchemes)
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

let funds: WatchlistFunds
beforeEach(async () => {
  vi.clearAllMocks()
  await LocalStorageService.clearStorage()
  g.ClearGlobalObjects()
  g.User = Object.assign(new clsUser(), { userId: 'A' })
  answers = { a: [], b: [] }
  details.mockImplementation(({ profile_id }) => new Promise((resolve) => answers[profile_id]!.push(resolve)))
  vi.mocked(readLists).mockResolvedValue([a, b])
  funds = new WatchlistFunds({
    sheets: {},
    mfSegmentSelected: true,
    lifespan: { phase: 'shown' },
  } as WatchlistPage)
  void funds.loadMFProfileList()
  await vi.waitFor(() => expect(answers.a).toHaveLength(1))
})

const codes = () => funds.mfTemporaryArrayData.map(({ scheme_code }) => scheme_code)

test('a slow reply for one list never stands under the name of another, nor is it saved there', async () => {
  void funds.onMFProfileChange(b)
  const opening = funds.reOrderMFScrip()
  await answer('a', 'A1', 'A2')
  expect([funds.selMFProfileName, codes()]).toEqual(['b', []])
  expect(go).not.toHaveBeenCalled()

  await answer('b', 'OLD')
  await answer('b', 'B1')
  await opening
  expect(codes()).toEqual(['B1'])
  const [[, handedOver]] = go.mock.calls as [[object, { profile: object; mfScripList: MFProfileScheme[] }]]
  expect([handedOver.profile, handedOver.mfScripList.map((one) => one.scheme_code)]).toEqual([b, ['B1']])
})

test('a list whose schemes could not be loaded is not handed over as an empty one', async () => {
  details.mockRejectedValue(new Error('offline'))
  await funds.reload()
  expect(funds.schemes.state).toBe('failed')
  await funds.addMFScripToWatchlist()
  expect(go).not.toHaveBeenCalled()
  expect(said).toHaveBeenCalledExactlyOnceWith('again')

  details.mockResolvedValue([scheme('A1')])
  await funds.addMFScripToWatchlist()
  expect(go.mock.calls[0]![1]).toMatchObject({
    profile: a,
    scrips: [{ scheme_code: 'A1', exchange_code: 1 }],
  })
})

test('pulling down leaves a list that was deleted elsewhere; a passing failure keeps list, sort and filter', async () => {
  await answer('a', 'A1', 'A2')
  funds.filter.setMFSortType('symbol', 'DESC')
  funds.filter.apply()
  details.mockRejectedValueOnce(new Error('offline')).mockResolvedValue([scheme('A1'), scheme('A2')])
  await funds.reload()
  await funds.reload()
  expect([funds.selMFProfileName, codes()]).toEqual(['a', ['A2', 'A1']])

  details.mockRejectedValueOnce(new Error('There is no such list')).mockResolvedValue([scheme('B1')])
  vi.mocked(readLists).mockResolvedValue([b])
  await funds.reload()
  expect([funds.selMFProfileName, codes()]).toEqual(['b', ['B1']])

  details.mockResolvedValueOnce([]).mockResolvedValue([scheme('A1')])
  vi.mocked(readLists).mockResolvedValue([a])
  await funds.reload()
  expect([funds.selMFProfileName, codes()]).toEqual(['a', ['A1']])
})

test.each(['addMFScripToWatchlist', 'removeMFScripFromWatchlist', 'reOrderMFScrip'] as const)(
  '%s hands over a fund that another device has added since the list was loaded',
  async (action) => {
    await answer('a', 'A1')
    details.mockResolvedValue([scheme('A1'), scheme('GOLD')])
    await funds[action]()
    const { scrips, mfScripList } = go.mock.calls[0]![1] as Record<string, MFProfileScheme[] | undefined>
    expect((scrips ?? mfScripList)?.map(({ scheme_code }) => scheme_code)).toEqual(['A1', 'GOLD'])
  },
)

test('a scheme without figures has no headline and harms no other; each is asked for once', async () => {
  const ask = vi.spyOn(CDSServicesProvider, 'getMFSchemePerformance').mockImplementation(async (query) => ({
    ResponseObject: {
      type: 'success',
      recordcount: query.endsWith('TNEW') ? 0 : 1,
      resultset: query.endsWith('TNEW')
        ? []
        : [schemePerformance({ three_year: '', one_year: 12.345, one_month: 1 })],
    },
  }))
  await answer('a', 'NEW', 'A1')
  await Promise.all([funds.follow(['NEW', 'A1']), funds.follow(['A1'])])
  await funds.follow(['A1'])
  expect(ask).toHaveBeenCalledTimes(2)
  expect(funds.returns.headline('TNEW')).toBeUndefined()
  expect(funds.returns.headline('TA1')).toEqual({ return_of_investment: '12.3', performanceLabel: '1Y' })
})

test.each([
  [
    { transaction_mode: clsConstants.C_S_MF_TRANSMODE_DEMAT_VALUE, actual_units: 8 },
    '8.00',
    '7.0000',
    '140.0000',
  ],
  [{ transaction_mode: 'other', actual_units: 0 }, '10.00', '7.5000', '150.0000'],
])(
  'of a holding %o, what no order holds can be sold',
  (fields, total_unit, actual_order_units, actual_order_amount) => {
    const units = { total_unit: 10, demat_blocked_units: 1, physical_blocked_units: 2.5 }
    const holding = { text_scheme_code: 'TA', nav: 20, ...units, ...fields } as MFHoldingRow
    expect(asRow(scheme('A'), [holding])).toMatchObject({
      nav: 20,
      total_unit,
      actual_order_units,
      actual_order_amount,
    })
  },
)

test('a fund that is held in several folios is shown with all of them', () => {
  const folio = (total_unit: number, overall_gain_loss?: number) =>
    ({ text_scheme_code: 'TA', total_unit, investment_value: '1000', overall_gain_loss }) as MFHoldingRow
  const held = [folio(1569.5, 300), folio(206, -100)]
  const figures = { total_unit: '1775.50', overall_gain_loss: 200, percentage: '10.00' }
  expect(asRow(scheme('A'), held)).toMatchObject(figures)
  const unknown = { total_unit: '1776.50', overall_gain_loss: undefined, percentage: undefined }
  expect(asRow(scheme('A'), [...held, folio(1)])).toMatchObject(unknown)
})

test('a scheme without its code is not taken for a held one that lacks its own', () => {
  const holding = { text_scheme_code: '', total_unit: 10, nav: 20 } as MFHoldingRow
  const row = asRow(scheme('A', { text_scheme_code: '' }), [holding])
  expect(row).toMatchObject({ portfolioDataAvailable: false, nav: 10 })
})

const rows = [
  ['b', 'X', 'DEBT', 9],
  ['a', 'X', 'DEBT', 100],
  ['C', 'Y', 'EQUITY', 20],
].map(([name, amc_code, scheme_type, nav]) =>
  asRow(scheme(String(name), { amc_code, scheme_type, nav } as Partial<MFProfileScheme>), []),
)

test.each<[string, (filter: FundFilter) => void, string]>([
  ['nothing chosen', () => {}, 'baC'],
  ['names by character codes', (f) => f.setMFSortType('symbol', 'ASC'), 'Cab'],
  ['NAV as a number', (f) => f.setMFSortType('netChngInNavRs', 'DESC'), 'aCb'],
  ['a second tap takes it back', (f) => [1, 2].forEach(() => f.setMFSortType('symbol', 'ASC')), 'baC'],
  ['one group', (f) => f.setMFFilterType('DEBT', 'scheme_type'), 'ba'],
  [
    'a group that would leave nothing is passed over',
    (f) => {
      f.setMFFilterType('X', 'amc_code')
      f.setMFFilterType('EQUITY', 'scheme_type')
    },
    'ba',
  ],
])('%s', (_what, choose, expected) => {
  const filter = new FundFilter()
  choose(filter)
  expect(filter.rowsOf(rows)).toEqual(rows)
  filter.apply()
  const shown = filter.rowsOf(rows).map((row: FundRow) => row.scheme_name)
  expect(shown.join('')).toBe(expected)
})
