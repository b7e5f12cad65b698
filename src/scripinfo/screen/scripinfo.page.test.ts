// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { clsUser, type clsScripDetail } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { clsBestFiveResponse } from '@/feed/records'
import { spreadTicket } from '@/multileg/multileg.routes'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { TransactionService } from '@/services/transaction'
import { quoteScreen } from '../scripinfo.routes'
import { crude, future, indexFuture, onBse, onNse, scrip } from '../testing/sample-scrips'
import { ScripinfoPage } from './scripinfo.page'

const { listingsOf } = vi.hoisted(() => ({ listingsOf: vi.fn() }))
vi.mock('@/scrips/public/share-listings', () => ({ listingsOf }))
const device = vi.hoisted(() => ({ phoneKind: 'android' }))
vi.mock('@/platform/runtime', async (original) => ({
  ...(await original<object>()),
  get phoneKind() {
    return device.phoneKind
  },
}))

/** The scrips whose depth is subscribed. */
let depths: string[]
const ticket = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})
const spread = vi.spyOn(spreadTicket, 'go').mockImplementation(() => {})
const said = vi.spyOn(AlertService, 'showAlert').mockImplementation(async () => {})
const isAllowed = vi.spyOn(CommonMethods, 'isLoginAllowed')

let page: ScripinfoPage
async function open(shown: clsScripDetail) {
  quoteScreen.put(shown)
  page = make(ScripinfoPage)
  page.lifespan.enter()
  await page.onCreate()
  return page
}

const onDepthRequest = ({ OperationType, Scrip }: { OperationType: unknown; Scrip: clsScripDetail }) => {
  const key = `${OperationType === c.ADD ? '+' : '-'}${Scrip.scripDet.token}`
  depths.push(key)
}

beforeEach(() => {
  g.User = new clsUser()
  g.User.bcastExchangeAllowed = c.C_S_NSE_DERV_API
  g.dConfigMaster.Clear()
  g.dConfigMaster.Add('APP_CMOT_MODE', '2')
  isAllowed.mockReturnValue(true)
  listingsOf.mockResolvedValue([onNse(), onBse()])
  depths = []
  device.phoneKind = 'android'
  g.pubsub.subscribe('B5REQ', onDepthRequest as never)
  vi.clearAllMocks()
})
afterEach(() => {
  page.lifespan.finish()
  g.pubsub.unsubscribe('B5REQ', onDepthRequest as never)
})

const bseOption = () => scrip(c.C_V_BSE_DERIVATIVES, 9, { InstrumentName: 'OPTSTK' })
test.each<[string, clsScripDetail, missing: string[], last: string]>([
  ['a share with options', onNse(), [], 'Company Information'],
  [
    'a share without',
    scrip(c.C_V_NSE_CASH, 1, { FOExists: 0 }),
    ['Futures', 'Option Chain'],
    'Company Information',
  ],
  ['a future', future(), [], 'Contract Information'],
  [
    'a spread',
    scrip(c.C_V_NSE_DERIVATIVES, 1, { Spread: 1 }),
    ['Futures', 'Option Chain'],
    'Contract Information',
  ],
  ['a BSE option', bseOption(), [], 'Company Information'],
  ['a commodity', crude(), ['Events'], 'Contract Information'],
])('the tabs of %s', async (_, shown, missing, last) => {
  const texts = (await open(shown)).headerTabs.map(({ text }) => text)
  const usual = ['Overview', 'Events', 'Recommendations', 'Alerts', 'Analysis', 'Futures', 'Option Chain']
  expect(texts).toEqual([...usual.filter((text) => !missing.includes(text)), last])
})

test('without corporate data there are no events, without derivatives no chain', async () => {
  g.dConfigMaster.Add('APP_CMOT_MODE', '0')
  g.User.bcastExchangeAllowed = ''
  const texts = (await open(onNse())).headerTabs.map(({ text }) => text)
  expect(texts).toEqual(['Overview', 'Recommendations', 'Alerts', 'Analysis', 'Company Information'])
})

test.each([
  ['2,788.10', 'buy', { buySell: c.C_V_ORDER_SELL, orderPrice: 2788.1 }],
  ['2,788.20', 'sell', { buySell: c.C_V_ORDER_BUY, orderPrice: 2788.2 }],
] as const)('the tapped price %s of a %s order is taken', async (shown, level, order) => {
  const { actions, selectedScrip } = await open(onNse())
  actions.priceSelected(shown, level)
  expect(ticket).toHaveBeenCalledWith(expect.objectContaining({ ...order, orderQty: 1 }))
  expect(ticket.mock.calls[0]![0].scripDetl?.scripDet.token).toBe(selectedScrip.scripDet.token)
})

test('an empty level, a guest and an offer for sale open no sell ticket; a spread opens its own', async () => {
  await open(onNse())
  page.actions.priceSelected('-', 'buy')
  g.User.isGuestUser = true
  vi.spyOn(AlertService, 'showAlertForGuestUser').mockImplementation(async () => {})
  page.actions.showOrderEntry('S')
  g.User.isGuestUser = false
  await open(scrip(c.C_V_OFS_IPO_BONDS, 7))
  page.actions.showOrderEntry('S')
  expect(said).toHaveBeenCalledWith('Only Buy Order allowed for this segment', 'Order Error!')
  expect(ticket).not.toHaveBeenCalled()
  await open(scrip(c.C_V_NSE_DERIVATIVES, 8, { Spread: 1 }))
  page.actions.priceSelected('2.00', 'sell')
  expect(spread).toHaveBeenCalledWith(expect.objectContaining({ buySell: c.C_V_ORDER_SELL, orderPrice: 0 }))
})

test('the quote follows the exchange switch and a tapped future; recommendations stay with the share', async () => {
  await open(onNse())
  page.segmentChanged('Recommendations')
  page.segmentChanged('CompanyInfo')
  page.toggleExchange('BSE')
  expect(page.selectedSegment).toBe('CompanyInfo')
  expect(page.visitedSegments).toEqual(['Recommendations', 'CompanyInfo'])
  expect(page.advisedScrip.scripDet.token).toBe(500325)
  expect(page.advisesAnother).toBe(false)
  page.futureClick(future())
  expect(page.advisesAnother).toBe(true)
  expect(page.selectedSegment).toBe('Overview')
  expect(page.selectedScrip.scripDet.token).toBe(35001)
  expect(page.advisedScrip.scripDet.token).toBe(500325)
  // The contract itself has no options, but the way back to those of the share stays.
  expect(page.headerTabs.map(({ value }) => value)).toContain('OptionChain')
  expect(depths).toEqual(['+2885', '+500325', '-2885', '+35001', '-500325'])
})

test('the prices of one exchange are not offered on the other', async () => {
  await open(onNse())
  const Scrip = page.selectedScrip.scripDet
  g.pubsub.publish('B5RES', Object.assign(new clsBestFiveResponse(), { Scrip }))
  await vi.waitFor(() => expect(page.quote.depth?.Scrip).toEqual(Scrip))
  page.toggleExchange('BSE')
  expect(page.quote.depth).toBeUndefined()
})

test('a tap on a future takes the events away for good', async () => {
  await open(future())
  const hasEvents = () => page.headerTabs.some(({ value }) => value === 'Events')
  expect(hasEvents()).toBe(true)
  page.futureClick(future())
  expect([hasEvents(), page.isComCurScrip]).toEqual([false, true])
  page.toggleExchange('NSE')
  expect(hasEvents()).toBe(false)
})

test('the calls on a contract are not taken for calls on its share', async () => {
  const subjects = [(await open(future())).advisedSubject]
  for (const exchange of ['NSE', 'BSE']) {
    page.toggleExchange(exchange)
    subjects.push(page.advisedSubject)
  }
  expect(subjects[1]).not.toBe(subjects[0])
  expect(subjects[2]).toBe(subjects[1])
})

test('back from an order, the quote shows what is held now', async () => {
  const request = vi.spyOn(TransactionService, 'getHoldingsDataForWatchList')
  const { ISIN } = onNse()
  const answer = (TOTALFREEQUANTITY: number) =>
    request.mockResolvedValue({
      status: 1,
      data: [{ nMarketSegmentId: 1, nToken: '2885', ISIN, TOTALFREEQUANTITY }],
    } as never)
  const isShown = (quantity: number) =>
    vi.waitFor(() => expect(page.quote.holding?.TOTALFREEQUANTITY).toBe(quantity))
  answer(10)
  await open(onNse())
  page.onWillEnter()
  await isShown(10)
  answer(4)
  g.pubsub.publish('ONLINE_TRANS_MESSAGE', { MessageType: c.VEDI_MESSAGETYPE_TRADE } as never)
  page.onWillEnter()
  await isShown(4)
})

test('an index future has a spot price, a share has none', async () => {
  expect((await open(indexFuture())).quote.spotTick).toBeDefined()
  expect((await open(onNse())).quote.spotTick).toBeUndefined()
})

test('a guest has a price but no depth', async () => {
  g.User.isGuestUser = true
  await open(onNse())
  expect(depths).toEqual([])
})

test('the header has two thresholds, so that it does not flicker', async () => {
  await open(onNse())
  const forms = [60, 81, 60, 49].map((top) => {
    page.scrollContent(top)
    return page.showExpandHeader
  })
  expect(forms).toEqual([false, true, true, false])
})

test('a swipe moves between the tabs on show and stops at the ends', async () => {
  await open(crude())
  page.onScripInfoSwipe(-1, { distance: 200, speed: 0.2 })
  expect(page.selectedSegment).toBe('Overview')
  page.onScripInfoSwipe(1, { distance: 200, speed: 0.2 })
  expect(page.selectedSegment).toBe('Recommendations')
})

test.each([
  [149, 0.7, 'Recommendations'],
  [150, 0.7, 'Events'],
  [149, 0.6, 'Events'],
])(
  'on an iPhone a swipe of %i pixels at %d leads from the second tab to %s',
  async (distance, speed, tab) => {
    device.phoneKind = 'ios'
    await open(onNse())
    page.segmentChanged('Events')
    page.onScripInfoSwipe(1, { distance, speed })
    expect(page.selectedSegment).toBe(tab)
  },
)
