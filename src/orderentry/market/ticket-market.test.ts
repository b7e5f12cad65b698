import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { toastservice } from '@/core/dialogs'
import type { clsOrderEntryFormDetl, ScripMasterRow } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { nonTransactionService as gateway } from '@/services'
import { securityInfo } from '@/services/records/scrip-information'
import * as overlays from '@/ui/overlays'
import { readPreferredExchange, writePreferredExchange } from '../public/preferred-exchange'
import { TicketSip } from '../sip/ticket-sip'
import { closeTickets, logIn, openTicket, quote } from '../ticket/testing/open-ticket'
import type { PopupOrderEntry } from '../ticket/ticket.page'

const row = (nMarketSegmentId: number, nToken: number, fields: object) =>
  ({ nMarketSegmentId, nToken, sSymbol: 'ACME', nRegularLot: 1, nPriceTick: 5, ...fields }) as ScripMasterRow
const share = { sInstrumentName: 'EQUITIES', sSeries: 'EQ', sISINCode: 'INE1' }
const call = { sInstrumentName: 'OPTSTK', nExpiryDate: 2e9, nStrikePrice1: '100', sOptionType: 'CE' }
const [nse, bse, msx] = [c.C_V_MAPPED_NSE_CASH, c.C_V_MAPPED_BSE_CASH, c.C_V_MAPPED_MSX_CASH]
const shares = [row(bse, 2, share), row(nse, 1, share), row(bse, 3, share), row(msx, 4, share)]
const scripOf = (one: ScripMasterRow) => CommonMethods.getScripObject(one).scripDetail

const toast = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
const query = vi.fn<(name: string) => Promise<ScripMasterRow[]>>()
const configure = (key: string, isOn: boolean) => g.dConfigMaster.Add(key, isOn ? 'ON' : 'OFF')

beforeEach(async () => {
  logIn()
  await writePreferredExchange('')
  toast.mockClear()
  vi.spyOn(SqliteService, 'getScrips').mockImplementation(
    query.mockReset().mockResolvedValue(shares) as never,
  )
  vi.spyOn(CommonMethods, 'isLoginAllowed').mockImplementation((segment) => segment !== c.C_V_MSX_CASH)
  configure('DEFAULT_EXCHANGE_HOLDING', true)
  configure('APP_EXCHANGE_NEUTRAL', false)
})
afterEach(closeTickets)

const settle = () => new Promise((resolve) => setTimeout(resolve))
const tokens = ({ market }: PopupOrderEntry) =>
  market.exchangeScripList.map(({ scripDet }) => Number(scripDet.token))

async function ticket(fields: Partial<clsOrderEntryFormDetl> = {}, own = shares[1]!) {
  const page = openTicket(scripOf(own), fields)
  await settle()
  return page
}

const holding = {
  pageSource: c.C_V_STOCKVIEW_PAGENO,
  buySell: c.C_V_ORDER_SELL,
  productType: 'DELIVERY',
  orderQty: 40,
  orderPrice: 101,
  segmentsAllowed: `${bse}:2`,
}

describe('the listings', () => {
  test('of a share are its own, then the first on each exchange where the user may trade', async () => {
    expect(tokens(await ticket())).toEqual([1, 2])
    const again = await ticket({}, shares[2])
    expect([tokens(again), again.sheet, query.mock.calls.length]).toEqual([[3, 1], '', 1])
  })

  test('of an option have its expiry, strike and type', async () => {
    const other = c.C_V_MAPPED_BSE_DERIVATIVES
    const own = row(c.C_V_MAPPED_NSE_DERIVATIVES, 10, call)
    const unlike = [{ nStrikePrice1: '105' }, { sOptionType: 'PE' }, { nExpiryDate: 2.1e9 }]
    query.mockResolvedValue([
      shares[0]!,
      ...unlike.map((fields) => row(other, 11, { ...call, ...fields })),
      row(other, 12, call),
      own,
    ])
    const page = await ticket({}, own)
    query.mockResolvedValueOnce([])
    await page.market.findContractListings()
    await page.market.findContractListings()
    expect([tokens(page), page.market.hasChips]).toEqual([[10, 12], false])

    // Otherwise a move back would take its limit from an old depth.
    const want = vi.spyOn(page.quotes, 'want')
    page.market.moveTo(page.market.exchangeScripList[1]!)
    expect(want.mock.lastCall![1].map(({ token }) => Number(token))).toContain(10)
  })

  test('of a modification are its own scrip alone', async () => {
    const page = await ticket({ ...holding, pageSource: c.C_V_ORDERBOOK_PAGENO })
    expect([tokens(page), page.sheet]).toEqual([[1], ''])
  })

  test('of a holding come from its tokens when the ISIN finds none', async () => {
    query.mockResolvedValueOnce([])
    expect(tokens(await ticket(holding))).toEqual([1, 2])
    query.mockResolvedValueOnce([]).mockRejectedValueOnce(new Error('offline'))
    expect((await ticket(holding)).sheet).toBe('')
    expect(toast).toHaveBeenCalledWith('Unable to get scrip details.')
  })
})

test("a chip moves the order to that exchange's price and products", async () => {
  const page = await ticket()
  const other = page.market.exchangeScripList[1]!
  quote(page, '100.00', '100.05')
  quote(page, '101.00', '101.10', other)
  page.market.moveTo(other)
  expect([page.draft.scrip.ExchangeName, page.draft.price, tokens(page)]).toEqual(['BSE', '101.10', [1, 2]])
  expect(page.products.arrProductTypes).not.toContain('COVER')
})

test("a chip leaves the client's own limit as it is", async () => {
  const page = await ticket()
  const other = page.market.exchangeScripList[1]!
  quote(page, '100.00', '100.05')
  quote(page, '101.00', '101.10', other)
  page.pricing.setPrice('95')
  page.market.moveTo(other)
  expect([page.draft.scrip.ExchangeName, page.draft.price]).toEqual(['BSE', '95'])
})

test('a user without products on NSE is led to BSE, and finds its tabs there', async () => {
  g.User.exchangeWiseProductTypes.NSE_EQ = []
  vi.spyOn(TicketSip.prototype, 'isOffered', 'get').mockReturnValueOnce(true)
  vi.spyOn(overlays, 'choose').mockResolvedValueOnce(true)
  const { draft } = await ticket()
  expect([draft.scrip.ExchangeName, draft.product]).toEqual(['BSE', 'DELIVERY'])
})

describe('the chooser', () => {
  test.each([
    ['', 'exchange', 'NSE', '', '101.00'],
    // The last price that a holding brings is one of its own exchange.
    [bse, '', 'BSE', 'BSE', '96.00'],
    [msx, '', 'NSE', 'MSX', '101.00'],
  ])('with the preferred exchange "%s"', async (preferred, sheet, exchange, name, price) => {
    await writePreferredExchange(preferred)
    const page = await ticket(holding)
    const { draft, market, sheet: shown } = page
    quote(page, '96.00', '96.05')
    expect([shown, draft.scrip.ExchangeName, market.chooser.preferredName]).toEqual([sheet, exchange, name])
    expect(draft).toMatchObject({ quantity: 40, price, product: 'DELIVERY', side: 'SELL' })
  })

  test.each<[string, (page: PopupOrderEntry) => unknown, object]>([
    [
      'a typed limit',
      (page) => page.pricing.setPrice('105.00'),
      { scrip: { ExchangeName: 'BSE' }, price: '105.00' },
    ],
    [
      'a chosen stop-loss tab',
      (page) => page.pricing.deliveryPriceTypeSegmentChanges(c.C_S_ORDER_SLMARKET_TEXT),
      { scrip: { ExchangeName: 'NSE' }, priceTab: c.C_S_ORDER_SLMARKET_TEXT },
    ],
    [
      'a chosen validity',
      (page) => page.validity.setValidity('DAY'),
      { scrip: { ExchangeName: 'NSE' }, validity: 'DAY' },
    ],
    [
      'the only exchange with products',
      () => (g.User.exchangeWiseProductTypes.BSE_EQ = []),
      { scrip: { ExchangeName: 'NSE' } },
    ],
  ])('the preferred exchange does not replace %s', async (_, act, draft) => {
    await writePreferredExchange(bse)
    const page = openTicket(scripOf(shares[1]!), holding)
    act(page)
    await settle()
    expect(page.draft).toMatchObject(draft)
  })

  test('opens for every share where exchanges are treated alike, and ignores a preference that is switched off', async () => {
    configure('APP_EXCHANGE_NEUTRAL', true)
    configure('DEFAULT_EXCHANGE_HOLDING', false)
    await writePreferredExchange(bse)
    const page = await ticket()
    expect([page.sheet, page.draft.scrip.ExchangeName]).toEqual(['exchange', 'NSE'])
    expect((await ticket({ pageSource: c.C_V_REORDER_PAGENO })).sheet).toBe('')
  })

  test.each([
    [1, String(bse)],
    [2, ''],
  ])('after %d taps on a heart "Continue" stores "%s"', async (taps, stored) => {
    const page = await ticket(holding)
    const { chooser, exchangeScripList } = page.market
    for (let tap = 0; tap < taps; tap++) chooser.toggleHeart(exchangeScripList[1]!)
    await chooser.saveDefaultExchange()
    g.User.defaultExchange = ''
    expect([await readPreferredExchange(), page.draft.scrip.ExchangeName, page.sheet]).toEqual([
      stored,
      'BSE',
      '',
    ])
  })

  test('an exchange that is preferred later does not turn a stop-loss into a limit order', async () => {
    const page = await ticket(holding)
    const { chooser, exchangeScripList } = page.market
    page.pricing.deliveryPriceTypeSegmentChanges(c.C_S_ORDER_SLLIMIT_TEXT)
    const terms = { priceTab: c.C_S_ORDER_SLLIMIT_TEXT, price: '93.00', trigger: '94.00' }
    page.pricing.setPrice(terms.price)
    page.pricing.setTrigger(terms.trigger)
    chooser.open('preference')
    chooser.toggleHeart(exchangeScripList[1]!)
    await chooser.saveDefaultExchange()
    quote(page, '100.00', '100.05')
    expect(page.draft).toMatchObject({ scrip: { ExchangeName: 'BSE' }, ...terms })
  })

  test('the order of a cart keeps its exchange and its type, also where exchanges are treated alike', async () => {
    configure('APP_EXCHANGE_NEUTRAL', true)
    await writePreferredExchange(bse)
    const page = await ticket({ pageSource: c.C_V_ORDERCART_PAGENO, orderType: 'RL-MKT' })
    expect([page.draft.scrip.ExchangeName, page.draft.priceTab, page.sheet]).toEqual([
      'NSE',
      c.C_S_ORDER_MARKET_TEXT,
      '',
    ])
  })

  test('a recommended bracket order stays where it can be one', async () => {
    configure('APP_EXCHANGE_NEUTRAL', true)
    await writePreferredExchange(bse)
    const recommended = { pageSource: c.C_V_RECOMMENDATION_PAGE, productType: 'BRACKET', orderPrice: 100 }
    const { draft } = await ticket(recommended)
    expect([draft.scrip.ExchangeName, draft.product]).toEqual(['NSE', 'BRACKET'])
    g.User.exchangeWiseProductTypes.BSE_EQ!.push('BRACKET')
    expect((await ticket(recommended)).draft.scrip.ExchangeName).toBe('BSE')
  })

  test('a failed write neither moves the order nor reports success', async () => {
    const page = await ticket(holding)
    vi.spyOn(LocalStorageService, 'setItem').mockRejectedValueOnce(new Error('full'))
    page.market.chooser.toggleHeart(page.market.exchangeScripList[1]!)
    await expect(page.market.chooser.saveDefaultExchange()).rejects.toThrow()
    expect([page.draft.scrip.ExchangeName, toast.mock.calls]).toEqual(['NSE', []])
  })
})

test('statistics are those of the listing on show, and are requested once', async () => {
  const result = securityInfo({
    secInfo: [{ nIssuedCapital: 125000 }],
    pivot: [{ PrevHigh: '110', PrevLow: '90', PrevClose: '100' }],
  })
  const requested = vi.spyOn(gateway, 'getSecurityInfo').mockResolvedValueOnce({ status: true, result })
  const page = await ticket()
  const {
    statistics,
    exchangeScripList: [own, other],
  } = page.market
  await statistics.getSecurityContractInfo()
  expect([statistics.PPPoint?.resistance1, statistics.segmentFacts]).toEqual([
    '110.00',
    [{ text: 'Market Cap', value: '-' }],
  ])
  quote(page, '100.00', '100.05')
  page.depthOf()!.ClosePrc = '100.00'
  expect(statistics.segmentFacts[0]!.value).toBe('1.25 Cr')

  page.market.moveTo(other!)
  await statistics.getSecurityContractInfo()
  expect([statistics.PPPoint, statistics.information.state]).toEqual([undefined, 'failed'])
  page.market.moveTo(own!)
  await statistics.getSecurityContractInfo()
  expect(requested).toHaveBeenCalledTimes(2)

  const option = await ticket({}, row(c.C_V_MAPPED_NSE_DERIVATIVES, 10, call))
  expect(option.market.statistics.segmentFacts).toEqual([
    { text: 'OI', value: '-' },
    { text: 'LPPR', value: '0.00-0.00' },
  ])
})
