/*
 * Runs the leg lookup and the contract search against a mocked scrip database, a fake clock and
 * the app's own event bus. Each group has an `open` that builds the widget and stores it in
 * `shown`. After each test that widget is ended, and no price subscription may be left.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { SpeechService } from '@/core/browser'
import { SqliteService, type ScripRequest, type ScripRow } from '@/core/database'
import { future, scrip } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import { clsScripKey } from '@/core/records'
import { make, type Widget } from '@/core/screen'
import { g } from '@/core/state'
import { premiumOf } from '@/derivatives/public/premium'
import { legOfRow } from '@/exchange/orders/spread-leg'
import { clsTouchlineResponse } from '@/feed/records'
import { feedKeyOf } from '@/services/scrips'
import { ContractSearch } from './contract-search'
import { legText, MultilegLookupPage } from './multileg-lookup.page'

const getScrips = vi.fn<(query: string, request: ScripRequest) => Promise<ScripRow[]>>()
vi.spyOn(SqliteService, 'getScrips').mockImplementation(getScrips as never)
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

/**
 * Mirrors the live-price requests as "segment_token" keys. A set keeps the order of insertion, so
 * the tests can compare it as a list.
 */
const subscribed = new Set<string>()
g.pubsub.subscribe('MTLREQ', ({ OperationType, ScripList }) => {
  for (const key of ScripList)
    subscribed[OperationType === 1 ? 'add' : 'delete'](`${key.MapMktSegId}_${key.token}`)
})
/**
 * Months count from 0, so this is noon on 26 June 2024.
 */
const now = new Date(2024, 5, 26, 12)
const wait = (milliseconds = 100) => vi.advanceTimersByTimeAsync(milliseconds)

let shown: Widget
beforeEach(() => {
  vi.useFakeTimers({ now })
  getScrips.mockReset()
  said.mockClear()
})
afterEach(() => {
  // Ending the widget must come first, since that is what gives its subscriptions back.
  shown.lifespan.finish()
  expect(subscribed.size).toBe(0)
  vi.useRealTimers()
})

describe('the lookup', () => {
  const onBSE = { sExchange: 'BSE', nMarketSegmentId: 4 }
  // The rows below are built while the tests are being collected, before `beforeEach` runs, so the
  // clock has to be set here for their expiry days to fit.
  vi.setSystemTime(now)
  // Counted from 26 June, the offsets -2, 1 and 29 give 24 June, 27 June and 25 July.
  const [expired, june, july] = [future(-2), future(1, { nToken: 1 }), future(29, { nToken: 2 })]
  vi.useRealTimers()
  // It keeps token 1 of the NSE contract, so only the segment tells the two apart.
  const juneOnBSE = { ...june, ...onBSE }
  const call = { ...june, nToken: 9, sInstrumentName: 'OPTSTK', sOptionType: 'CE', nStrikePrice1: '600' }
  const shares = [
    scrip(),
    scrip({ sSeries: 'N2', nToken: 7 }),
    scrip({ ...onBSE, nMarketSegmentId: 8, nToken: 500 }),
  ]
  const contracts = [expired, june, july, future(1, { nToken: 3, nSpread: 1 }), juneOnBSE]

  async function open(master = [...shares, ...contracts], exchange = 'NSE') {
    // A request that names no instrument matches every row, because each name starts with an empty
    // text.
    getScrips.mockImplementation(async (_, { sInstrumentName = '' }) =>
      master.filter((row) => row.sInstrumentName.startsWith(sInstrumentName)),
    )
    // Four lots mark the leg handed in; one made afresh from a row has one lot.
    const legdetails = [legOfRow(june, { totallegLot: 4 })]
    const emit = vi.fn()
    const page = (shown = make(MultilegLookupPage, {
      props: { scrip: { legdetails, symbol: 'SBIN', exchange } },
      emit,
    }))
    await page.onCreate()
    await wait()
    return { page, legdetails, emit }
  }

  test('lists the running futures of the exchange without spreads, and subscribes to what is on show', async () => {
    const { page } = await open()
    expect(page.underlying.exchangelist).toEqual(['NSE', 'BSE'])
    // These are the share and its two running futures; the spread with token 3 and the BSE
    // contract with token 1 stay out.
    expect([...subscribed]).toEqual(['1_3045', '2_1', '2_2'])
    page.toggleExchange('BSE')
    await wait()
    expect([...subscribed]).toEqual(['8_500', '4_1'])
    await page.tabSelection('OPT')
    await wait()
    // The future leaves with its tab, while the share stays because the page still needs the spot
    // price.
    expect([...subscribed]).toEqual(['8_500'])
    // The options are looked for in the derivative segment 4, but their expiries through the
    // share's token 500.
    expect(page.underlying.chainSource).toMatchObject({ segment: 4, expiries: { token: 500 } })
  })

  test('a premium needs both prices', async () => {
    const { page } = await open()
    const premium = () => premiumOf(page.quotes.tick(feedKeyOf(june)), page.spot)
    const premiums = [premium()]
    // The future's price arrives first and gives no premium yet; with the share's, 598.85 - 600.10
    // = -1.25.
    for (const [segment, token, LTP] of [
      [2, 1, '598.85'],
      [1, 3045, '600.10'],
    ] as const) {
      const Scrip = new clsScripKey(segment, token)
      g.pubsub.publish('MTLRES', Object.assign(new clsTouchlineResponse(), { Scrip, LTP }))
      await wait()
      premiums.push(premium())
    }
    expect(premiums).toEqual([undefined, undefined, '-1.25'])
  })

  test('an index, which has no share, gets its price and options through its futures', async () => {
    // Without a share row, the asset token of the future supplies the key of the underlying.
    const { page } = await open([{ ...june, sInstrumentName: 'FUTIDX', nAssetToken: 26_000 }])
    expect([...subscribed]).toContain('1_26000')
    expect(page.underlying.chainSource?.expiries).toEqual({ token: 26_000, instrumentName: 'FUTIDX' })
  })

  test('a failed query is not taken for an empty one, and is repeated with the next tab', async () => {
    // These two replies are used up first, the shares and then the failure; later queries get the
    // rows that `open` sets.
    getScrips.mockResolvedValueOnce(shares).mockRejectedValueOnce(new Error('offline'))
    const { page } = await open([...shares, july])
    const { underlying } = page
    expect([underlying.isLoading, underlying.failure]).toEqual([false, 'The contracts could not be loaded.'])
    // Choosing the tab that is already open is enough to repeat the failed query.
    await page.tabSelection('FUT')
    expect([underlying.futData, underlying.failure]).toEqual([[july], undefined])
  })

  test('legs are appended up to three, and known by segment and token', async () => {
    const { page, emit } = await open()
    expect([page.isLeg(june), page.isLeg(juneOnBSE)]).toEqual([true, false])
    page.checkUncheck(juneOnBSE)
    page.checkUncheck(call, '12.35')
    // June, its BSE twin and the call already make three legs, so July is not taken.
    page.checkUncheck(july)
    expect(page.arrList.map(legText)).toEqual(['27 JUN FUT', '27 JUN FUT', '27 JUN 600 CE'])
    // Removing the BSE leg makes room, and July then goes to the end, behind the call.
    page.checkUncheck(juneOnBSE)
    page.checkUncheck(july)
    page.addScrip()
    expect(emit.mock.calls).toMatchObject([
      [
        'close',
        [
          { legToken: 1, legmapmktsegid: 2, totallegLot: 4 },
          { legToken: 9, legprice: '12.35', selmarketlegPrice: '12.35', totallegLot: 1 },
          { legToken: 2, legprice: '0.00' },
        ],
      ],
    ])
  })

  test('a leg of the order that is taken out and put back keeps its terms', async () => {
    const { page } = await open()
    // The first call removes the leg and the second restores it from the order handed in, hence
    // four lots and not one.
    page.checkUncheck(june)
    page.checkUncheck(june)
    expect(page.arrList).toMatchObject([{ legToken: 1, totallegLot: 4 }])
  })

  test('one leg is refused, and going back leaves the legs of the order as they were', async () => {
    const { page, legdetails, emit } = await open()
    page.addScrip()
    expect(said).toHaveBeenCalledWith('Minimum 2 legs is required')
    page.checkUncheck(june)
    page.goBack()
    // The page removed the leg from its own list only, so the order still has one.
    expect([legdetails.length, emit.mock.calls]).toEqual([1, [['close', undefined]]])
  })

  test('a search result closes it, unless that is a leg already', async () => {
    // MCX is not among the derivative segments, so the page offers the search and `onCreate`
    // returns before any query.
    const { page, emit } = await open([], 'MCX')
    expect([page.isSearch, getScrips.mock.calls]).toEqual([true, []])
    page.addScrip({ _source: june })
    expect(said).toHaveBeenCalledWith('Scrip already selected, Kindly select another Scrip')
    page.addScrip({ _source: juneOnBSE })
    expect(emit.mock.calls).toEqual([['close', { _source: juneOnBSE }]])
  })
})

describe('the search', () => {
  function open(exchange = 'MCX') {
    const search = (shown = make(ContractSearch, { props: { exchange } }))
    search.onCreate()
    // The default pause of 500 ms is long enough for the typing pause to end and the query to be
    // sent.
    const type = async (text: string, pause = 500) => {
      search.searchText = text
      search.search()
      await wait(pause)
    }
    return { search, type, tokens: () => search.lookupData?.shown.map(({ nToken }) => nToken) }
  }
  const rows = (count: number, from = 0) =>
    Array.from({ length: count }, (_, at) => future(1, { nToken: from + at }))

  test('sends the last text with exchange, kind and the trading mask, and leaves spreads out', async () => {
    g.User.loginAllowed = 18
    getScrips.mockResolvedValue([future(1, { nToken: 1 }), future(1, { nToken: 2, nSpread: 1 })])
    const { search, type, tokens } = open('NSE COMM')
    // Each new text cancels the search still waiting for the one before, so the only query is for
    // ' gold ', trimmed and in capitals.
    for (const text of ['go', 'gol']) await type(text, 400)
    await type(' gold ')
    expect([tokens(), [...subscribed]]).toEqual([[1], ['2_1']])
    // The kind changes without typing, so the search repeats the text it last sent.
    await search.segmentChanged('OPT')
    expect(getScrips.mock.calls.map(([, request]) => request)).toMatchObject([
      {
        sSearchText: 'GOLD',
        otherParam: 'NSECOMM FUT',
        viewAllowed: 18,
        urlpath: 'GOLD%20NSECOMM%20FUT/18/0/25/true',
      },
      { otherParam: 'NSECOMM OPT' },
    ])

    // One letter is too short to search: the list goes, the kind falls back from options to
    // futures and the subscription ends.
    await type('g')
    expect([tokens(), search.scripdetails, search.futureOption, subscribed.size]).toEqual([
      undefined,
      'FUT',
      false,
      0,
    ])
  })

  test('pages until a short page', async () => {
    // `pageNo` counts rows, not pages: 0, 25 and 50 bring 25 + 25 + 10 = 60 rows. The short third
    // page ends the list, so the last two calls of `more` send nothing.
    getScrips.mockImplementation(async (_, { pageNo = 0 }) => rows(pageNo < 50 ? 25 : 10, pageNo))
    const { search, type, tokens } = open()
    await type('gold')
    for (let times = 0; times < 4; times++) await search.lookupData!.more()
    expect([tokens()?.length, getScrips.mock.calls.length]).toEqual([60, 3])
  })

  test('"Clear" waits for the response, and a late response is never shown', async () => {
    // The reply to 'gold' takes 2000 ms, so it is still awaited when `clearSearch` is called and
    // the text stays.
    getScrips.mockImplementationOnce(() => new Promise((resolve) => setTimeout(resolve, 2000, rows(1, 7))))
    getScrips.mockResolvedValue(rows(1, 8))
    const { search, type, tokens } = open()
    await type('gold')
    search.clearSearch()
    expect(search.searchText).toBe('gold')
    // Within these 3000 ms the late row 7 arrives too, but it fills a list that 'silver' has
    // already replaced.
    await type('silver', 3000)
    expect(tokens()).toEqual([8])
    search.clearSearch()
    expect([search.searchText, tokens()]).toEqual(['', undefined])
  })

  test('spoken text is searched; silence keeps the list and hides its buttons', async () => {
    getScrips.mockResolvedValue(rows(1))
    vi.spyOn(SpeechService, 'ShowVoiceModel').mockResolvedValueOnce(' gold ').mockResolvedValueOnce('')
    const { search, tokens } = open()
    for (const expected of [
      ['GOLD', true, [0]],
      ['', false, [0]],
    ]) {
      // Each call empties the text before it listens. An empty text hides the buttons but does not
      // drop the results, so after silence row 0 is still listed.
      await search.ShowVoiceModel()
      await wait(500)
      expect([search.searchText, search.futureOption, tokens()]).toEqual(expected)
    }
  })
})
