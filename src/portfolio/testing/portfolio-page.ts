import { afterEach, beforeEach, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { Dictionary } from '@/core/dictionary'
import { clsScripKey, clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { clsTouchlineResponse } from '@/feed/records'
import { glbEvtService, TransactionService, type HoldingRow } from '@/services'
import { feedKeyOf, type RowOfScrip } from '@/services/scrips'
import { PortfolioPage } from '../portfolio.page'

// Sets up the portfolio's page class with a fake gateway. Begin with `import '../testing/portfolio-page'`: it mocks the
// screen's imports.

const { lookUpScrips } = vi.hoisted(() => ({ lookUpScrips: vi.fn() }))
vi.mock('@/services/scrips', async (original) => ({ ...(await original<object>()), lookUpScrips }))
vi.mock('@/account/balances')
vi.mock('@/positions/public/net-positions', () => ({
  NetPositions: class {
    netpositionSelection = 'daily'
    ConstNetPosition = []
    getNetPositionData = async () => {}
    closeSheets = () => {}
  },
}))

export const share = (
  nToken: number,
  quantity: number,
  nBuyAvgPrice: number,
  more: Partial<HoldingRow> = {},
) =>
  ({
    nMarketSegmentId: 1,
    nToken,
    sSymbol: `S${nToken}`,
    ISIN: `IN${nToken}  `,
    TOTALFREEQUANTITY: quantity,
    sAllAvailable: quantity,
    nBuyAvgPrice,
    nNormal_MarketAllowed: 1,
    ...more,
  }) as HoldingRow

export const gateway = <Name extends keyof typeof TransactionService>(name: Name) =>
  vi.spyOn(TransactionService, name as 'getSchemeHolding') as unknown as ReturnType<typeof vi.fn>
export const success = (data: unknown) => ({ status: 'success', data })
export function deferred() {
  let resolve!: (value: unknown) => void
  return { promise: new Promise((done) => (resolve = done)), resolve: (value: unknown) => resolve(value) }
}

export let page: PortfolioPage
/** What the gateway returns for the next request. */
export const account = { held: [] as HoldingRow[] }
export let stockView: ReturnType<typeof vi.fn>
export let said: ReturnType<typeof vi.fn>

export async function open(...rows: HoldingRow[]) {
  page?.lifespan.finish()
  account.held = rows
  page = make(PortfolioPage)
  await page.onCreate()
  page.lifespan.enter()
  await page.onWillEnter()
}
export function quote(token: number, LTP: number, ClosePrice: number) {
  const Scrip = new clsScripKey(1, token)
  g.pubsub.publish(
    'MTLRES',
    Object.assign(new clsTouchlineResponse(), { Scrip, LTP: LTP.toFixed(2), ClosePrice }),
  )
}
export const second = () => vi.advanceTimersByTimeAsync(1100)
export const shown = () => page.holdings.filterHoldingData.map(({ row }) => row.nToken)
export const first = () => page.holdings.holdingData[0]!

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] })
  vi.stubGlobal('requestAnimationFrame', undefined)
  await LocalStorageService.clearStorage()
  g.User = Object.assign(new clsUser(), { userId: 'A' })
  g.mfAllowed = false
  g.dConfigMaster = new Dictionary()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(glbEvtService, 'fetchEvents').mockResolvedValue()
  said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
  stockView = gateway('getHoldingsDataForWatchList').mockImplementation(async () => ({
    status: 'Success',
    data: account.held,
  }))
  lookUpScrips.mockImplementation(async (rows: RowOfScrip[]) =>
    rows.map((row) => ({ scripDet: feedKeyOf(row), InstrumentName: 'EQUITIES' })),
  )
})
afterEach(() => {
  page.lifespan.finish()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

export { lookUpScrips }
