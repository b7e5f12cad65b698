// @vitest-environment happy-dom
import './testing/portfolio-page'
import { describe, expect, test, vi } from 'vitest'
import { holdings } from '@/account/holdings'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { clsUser, type clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { clsTradingMethod } from '@/market'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { writePreferredExchange } from '@/orderentry/public/preferred-exchange'
import { quoteScreen } from '@/scripinfo/scripinfo.routes'
import { type HoldingRow } from '@/services'
import type { Criteria } from './holdings/criteria'
import { investedText, textsOf } from './holdings/texts'
import {
  account,
  deferred,
  first,
  lookUpScrips,
  open,
  page,
  quote,
  said,
  second,
  share,
  shown,
  stockView,
} from './testing/portfolio-page'

describe('valuation', () => {
  test.each([
    ['older shares', {}, 90, '+50.00 (+5.56%)'],
    ['four of ten bought today', { sCurvRecvFree: 4, nTodayAvgBuyPrice: 100 }, 90, '+10.00 (+1.06%)'],
    ['all bought today', { sCurvRecvFree: 10, nTodayAvgBuyPrice: 100 }, 90, '-50.00 (-5.00%)'],
    ['a purchase without a price', { sCurvRecvFree: 4, nTodayAvgBuyPrice: 0 }, 90, '+90.00 (+10.47%)'],
    ['no previous close', {}, 0, '0.00 (0.00%)'],
  ])("today's profit of %s is the same in the row and on the card", async (_, more, close, text) => {
    await open(share(1, 10, 80, more))
    quote(1, 95, close)
    await second()
    const { today, overall } = textsOf(first())
    expect(`${today.change} ${today.percent}`).toBe(text)
    expect(overall).toMatchObject({ change: '+150.00', percent: '(+18.75%)' })
    expect(page.totals).toMatchObject({
      today: first().value!.TodaysPandL,
      todayPercent: first().value!.perTodaysPandL,
    })
  })

  test.each([
    ['leaves out', 10, '+50.00'],
    ['includes', 30, '-50.00'],
  ])(
    "an available quantity that %s today's purchases values what it counts",
    async (_, available, change) => {
      g.dConfigMaster.Add('APP_EXCLUDE_DELIVERY_POSITION', 'ON')
      await open(share(1, 30, 80, { sAllAvailable: available, sCurvRecvFree: 20, nTodayAvgBuyPrice: 100 }))
      quote(1, 95, 90)
      await second()
      expect(textsOf(first()).today.change).toBe(change)
    },
  )

  test('there is no profit before the first price, and a holding without one is no loss', async () => {
    await open(share(1, 10, 80), share(2, 5, 200), share(3, 7, 10, { nNormal_MarketAllowed: 0 }))
    expect(page.totals).toEqual({ investedValue: 1800 })
    expect(textsOf(first())).toMatchObject({ ltp: '–', today: { change: '–', percent: '' } })
    quote(1, 95, 90)
    quote(3, 50, 50)
    await vi.advanceTimersByTimeAsync(100)
    expect(page.totals).toMatchObject({ currentValue: 950, overall: 150, overallPercent: 18.75 })
    expect(page.holdingsCount).toBe('3 holdings, 2 without a price')
  })

  test('a holding without an average price counts in the current value, not in the overall profit', async () => {
    await open(share(1, 10, 80), share(2, 100, 0))
    quote(1, 95, 90)
    quote(2, 500, 500)
    await second()
    expect(page.totals).toMatchObject({
      currentValue: 50950,
      investedValue: 800,
      overall: 150,
      overallPercent: 18.75,
    })
  })

  test('a holding of unknown size is in no sum, and the card says that one is missing', async () => {
    await open(share(1, 10, 80), { ...share(2, 5, 200), TOTALFREEQUANTITY: undefined })
    quote(1, 95, 90)
    quote(2, 500, 500)
    await second()
    expect(page.totals).toMatchObject({ currentValue: 950, investedValue: NaN, overall: 150 })
    expect(page.holdingsCount).toBe('2 holdings, 1 without a price')
    expect(page.holdings.holdingData.map(investedText)).toEqual(['800.00', '–'])
  })

  test('after an hour of ticks and three refreshes the totals equal the sum of the rows as shown', async () => {
    let seed = 7
    const random = (below: number) => (seed = (seed * 48271) % 2147483647) % below
    const tokens = Array.from({ length: 500 }, (_, at) => at + 1)
    await open(...tokens.map((token) => share(token, 1 + random(900), random(3_000_000) / 1000)))
    for (let refresh = 0; refresh < 3; refresh++) {
      // Twenty minutes at 2,000 a second. Only the last round goes through the feed, which would take too long.
      const rows = page.holdings.holdingData
      for (let tick = 0; tick < 2_400_000; tick++) {
        rows[random(500)]!.take({ LTP: String((1 + random(300_000)) / 100), ClosePrice: 1500.05 })
        if (tick % 2000 === 0) page.holdings.updateSummary()
      }
      for (const token of tokens) quote(token, (1 + random(300_000)) / 100, 1500.05)
      await second()
      await page.refresh()
    }
    const paise = (text: string) => Number(text.replace(/[,.]/g, ''))
    const sum = (field: 'today' | 'overall') =>
      page.holdings.holdingData.reduce((total, row) => total + paise(textsOf(row)[field].change), 0) / 100
    expect(page.totals).toMatchObject({ today: sum('today'), overall: sum('overall') })
    expect(page.holdings.unpriced).toBe(0)
  }, 30_000)
})

describe('loading', () => {
  test('a share that the next response lacks, or has none available of, is gone for other screens too', async () => {
    g.dConfigMaster.Add('APP_EXCLUDE_DELIVERY_POSITION', 'ON')
    await open(share(1, 10, 80), share(2, 5, 200), share(3, 5, 200))
    account.held = [share(1, 10, 80, { sAllAvailable: 4 }), share(2, 5, 200, { sAllAvailable: 0 })]
    await page.refresh()
    expect([...g.User.HoldingHash.keys()]).toEqual(['1_1', 'IN1'])
    expect(g.User.HoldingHash.get('IN1')?.TOTALFREEQUANTITY).toBe(4)
    expect(page.totals.investedValue).toBe(320)
  })

  test.each([
    ['fails', () => Promise.reject(new Error('offline'))],
    ['is refused', async () => ({ status: 'error' })],
  ])('when the fresh read %s, the cached rows stay and the failure is told', async (_, reply) => {
    stockView
      .mockImplementationOnce(async () => ({ status: 1, data: account.held }))
      .mockImplementation(reply)
    await open(share(1, 10, 80))
    expect([page.holdings.loaded.state, shown()]).toEqual(['failed', [1]])
    g.User = new clsUser()
    await open(share(1, 10, 80))
    expect([page.holdings.loaded.state, page.totals]).toEqual(['failed', {}])
  })

  test('a late response replaces neither a newer one nor the holdings of the next user', async () => {
    await open(share(1, 10, 80))
    for (const meanwhile of [() => holdings.read(), async () => void (g.User = new clsUser())]) {
      const late = deferred()
      stockView.mockReturnValueOnce(late.promise)
      const slow = page.refresh()
      await meanwhile()
      late.resolve({ status: 'Success', data: [share(9, 1, 1)] })
      await slow
      expect(g.User.HoldingHash.has('IN9')).toBe(false)
    }
  })
})

describe('sort and filter', () => {
  const rows = [share(1, 100, 99), share(2, 100, 80), share(3, 10, 0), share(4, 10, 50)]
  async function apply(criteria: Criteria) {
    page.showFilter()
    page.holdings.filter.tempHolding = criteria
    await page.holdings.filter.saveTocache()
  }
  async function price() {
    quote(1, 100, 99)
    quote(2, 90, 92)
    quote(3, 70, 60)
    await second()
  }

  test.each<[Criteria, number[]]>([
    [{}, [1, 2, 3, 4]],
    [{ sortalpha: { sort: 'desc' } }, [4, 3, 2, 1]],
    [{ sortCMV: { sort: 'asc' } }, [3, 2, 1, 4]],
    [{ overallPandL: { sort: 'desc' } }, [2, 1, 3, 4]],
    [{ sortalpha: { sort: 'desc' }, daysPandL: { sort: 'desc' } }, [3, 1, 2, 4]],
    [{ overallPandL: { min: '100', max: '999' } }, [1]],
    [{ daysPandLPer: { sort: 'asc', max: '2' } }, [2, 1]],
  ])('%j shows %j', async (criteria, order) => {
    await open(...rows)
    await price()
    await apply(criteria)
    expect(shown()).toEqual(order)
  })

  test('the orders come back for their user only, and take effect with the first prices', async () => {
    await open(...rows)
    await apply({ sortCMV: { sort: 'asc' }, daysPandL: { sort: 'desc', min: '5' } })
    expect(JSON.parse((await LocalStorageService.getItem(c.LOCAL_STORAGE_HOLDINGS_FILTER))!)).toEqual([
      { filterId: 'A', filter: { sortCMV: 'asc', daysPandL: { sort: 'desc' }, filterCount: 2 } },
    ])
    g.User.userId = 'B'
    await open(...rows)
    expect(page.holdings.filter.chips).toEqual([])
    await apply({ sortalpha: { sort: 'desc' } })
    g.User.userId = 'A'
    await open(...rows)
    await price()
    expect(shown()).toEqual([3, 2, 1, 4])
    await page.holdings.filter.chips[0]!.clear()
    expect(page.holdings.filter.chips.map(({ text }) => text)).toEqual(["Day's P/L : High to Low"])
  })
})

describe('the holding sheet', () => {
  async function openSheet(more: Partial<HoldingRow> = {}) {
    await open(share(1, 10, 80, more), share(2, 5, 200))
    quote(1, 95, 90)
    await second()
    page.sheet.getHoldingDetailsData(first())
  }
  const allowOnly = (...segments: number[]) =>
    vi.spyOn(CommonMethods, 'isLoginAllowed').mockImplementation((id) => segments.includes(Number(id)))
  const pairOf = ({ scripDet }: clsScripDetail) => `${scripDet.MapMktSegId}:${scripDet.token}`

  test.each([
    [
      'S',
      [1, 3],
      '1:1',
      { buySell: c.C_V_ORDER_SELL, orderQty: 10, orderPrice: 95, segmentsAllowed: '8:500' },
    ],
    [
      'B',
      [1],
      '1:1',
      { buySell: c.C_V_ORDER_BUY, orderQty: 0, orderPrice: 0, segmentsAllowed: '8:500,2:77' },
    ],
    ['S', [3], '8:500', { orderQty: 10, orderPrice: 0, segmentsAllowed: '8:500' }],
  ] as const)(
    'side %s with segments %j opens the ticket on %s, once',
    async (side, segments, pair, fields) => {
      const go = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})
      allowOnly(...segments)
      await openSheet({ OtherSegmentTokens: '8:500,2:77' })
      await Promise.all([page.sheet.showOrderEntry(side), page.sheet.showOrderEntry(side)])
      expect(go).toHaveBeenCalledExactlyOnceWith(
        expect.objectContaining({
          ...fields,
          productType: c.C_S_PRODUCTTYPE_DELIVERY_TEXT,
          isHoldingScrip: true,
        }),
      )
      expect(pairOf(go.mock.calls[0]![0]!.scripDetl!)).toBe(pair)
    },
  )

  test('a sale of shares whose number is unknown begins without a quantity', async () => {
    const go = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})
    allowOnly(1)
    await openSheet({ TOTALFREEQUANTITY: undefined })
    await page.sheet.showOrderEntry('S')
    expect(go.mock.calls[0]![0]).toMatchObject({ orderQty: 0 })
  })

  test('no ticket opens without a segment, without the scrip, or for a holding that is no longer shown', async () => {
    const go = vi.spyOn(orderTicket, 'go')
    const alert = vi.spyOn(clsTradingMethod, 'showTradingNotAllowedAlert').mockImplementation(() => {})
    await openSheet()
    allowOnly()
    await page.sheet.showOrderEntry('S')
    expect(alert).toHaveBeenCalledOnce()
    allowOnly(1)
    lookUpScrips.mockRejectedValueOnce(new Error('offline'))
    await page.sheet.showOrderEntry('S')
    expect(said).toHaveBeenCalledWith('Unable to get scrip details.')
    const selling = page.sheet.showOrderEntry('S')
    page.sheet.getHoldingDetailsData(page.holdings.holdingData[1]!)
    await selling
    expect(go).not.toHaveBeenCalled()
  })

  test('a look-up that hangs ends with its sheet, and holds up no other holding', async () => {
    const go = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})
    allowOnly(1)
    await openSheet()
    const { promise, resolve } = deferred()
    lookUpScrips.mockReturnValueOnce(promise)
    void page.sheet.showOrderEntry('B')
    page.sheet.showHoldingDetails = false
    await vi.advanceTimersByTimeAsync(0)
    page.sheet.getHoldingDetailsData(page.holdings.holdingData[1]!)
    await page.sheet.showOrderEntry('S')
    resolve([{}])
    await vi.advanceTimersByTimeAsync(0)
    expect(go).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ orderQty: 5 }))
  })

  test('shares that are not listed have no token or symbol, and still open their own sheets', async () => {
    const unlisted = { nMarketSegmentId: 0, nNormal_MarketAllowed: 0, sSymbol: null as unknown as string }
    await open(...['INX', 'INY', 'INY'].map((ISIN, at) => share(0, at + 1, 80, { ...unlisted, ISIN })))
    const sheets = page.holdings.holdingData.map((holding) => {
      page.sheet.getHoldingDetailsData(holding)
      const { row } = page.sheet.selectedHoldingItem!
      return [row.sSymbol, row.TOTALFREEQUANTITY]
    })
    expect(sheets).toEqual([
      ['INX', 1],
      ['INY', 2],
      ['INY', 3],
    ])
  })

  test('the quote is that of the preferred scrip', async () => {
    const go = vi.spyOn(quoteScreen, 'go').mockImplementation(() => {})
    await openSheet({ nPreferredMTMMarketSegmentId: 8, nPreferredMTMToken: 500 })
    await page.sheet.openScripInfo()
    expect(pairOf(go.mock.calls[0]![0]!)).toBe('8:500')
  })

  test('the breakdown bypasses the cache, tells of a failure and is fetched once', async () => {
    await openSheet()
    stockView.mockClear().mockRejectedValueOnce(new Error('offline'))
    await page.sheet.getHoldingDetailsDetails()
    expect(page.sheet.breakdown.state).toBe('failed')
    account.held = [share(1, 10, 80, { sDPAvailable: 20, nTotalDPBlock: 10, sDPFree: 10 })]
    await page.sheet.loadBreakdown()
    await page.sheet.getHoldingDetailsDetails()
    await page.sheet.getHoldingDetailsDetails()
    expect(page.sheet.breakdown.data?.at(-1)).toEqual({ place: 'DP', quantities: [20, undefined, 10, 10] })
    expect(stockView.mock.calls).toEqual(Array(2).fill(['IN1', 'ALL', 'true']))
  })

  test('the breakdown of a share in two depository accounts is that of the chosen one', async () => {
    await open(share(1, 10, 80, { sDPFree: 10 }), share(1, 4, 80, { sDPFree: 4 }))
    page.sheet.getHoldingDetailsData(page.holdings.holdingData[1]!)
    await page.sheet.getHoldingDetailsDetails()
    expect(page.sheet.selectedHoldingItem!.row).toMatchObject({ hasPlaces: true, sDPFree: 4 })
  })

  test.each([
    ['IN1', 1],
    ['', 0],
  ])('a holding with the ISIN "%s" does not take the breakdown of another share', async (ISIN, requests) => {
    await openSheet({ ISIN })
    stockView.mockClear()
    account.held = [share(2, 7, 80, { sDPFree: 7 })]
    await page.sheet.getHoldingDetailsDetails()
    expect(page.sheet.breakdown.state).toBe('failed')
    expect(stockView).toHaveBeenCalledTimes(requests)
  })
})

describe('the screen', () => {
  test('the tab is restored; an unreadable record opens the holdings', async () => {
    await open()
    page.positions.netpositionSelection = 'expiry'
    await page.segmentChanged('Positions')
    await open()
    expect([page.portfolio, page.positions.netpositionSelection]).toEqual(['Positions', 'expiry'])
    await LocalStorageService.setItem(`A_${c.LOCAL_STORAGE_USER_TAB_PREFERENCE_PORTFOLIO}`, '{')
    await open()
    expect(page.portfolio).toBe('Holdings')
  })

  test('the menu offers the pledge only with holdings, and the reset after a restart until it is confirmed', async () => {
    g.dConfigMaster.Add('DEFAULT_EXCHANGE_HOLDING', 'ON')
    const entries = () => page.menu.kebabMenu.map(({ text }) => text)
    g.User.ClientFacilityTemplate.Add(c.C_V_MENU_PLEDGE, '1')
    await open()
    expect(entries()).toEqual([])
    await writePreferredExchange('8')
    g.User.defaultExchange = ''
    await open(share(1, 10, 80))
    vi.spyOn(AlertService, 'showAlertWithCallback').mockResolvedValueOnce(false).mockResolvedValueOnce(true)
    await page.menu.deleteDefaultExchange()
    expect(entries()).toEqual(['Pledge Holdings', 'Reset Default Exchange'])
    await page.menu.deleteDefaultExchange()
    await page.menu.kebabMenuUpdate()
    expect(entries()).toEqual(['Pledge Holdings'])
  })
})
