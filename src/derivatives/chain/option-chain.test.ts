// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, reactive, type App } from 'vue'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { SqliteService, type ScripRequest, type ScripRow } from '@/core/database'
import { future } from '@/core/database/testing/sample-rows'
import { clsScripKey } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { clsTouchlineResponse } from '@/feed/records'
import type { ChainContract } from '../public/chain-contract'
import type { ChainProps } from '../public/chain-input'
import OptionChainView from '../public/option-chain.component.vue'
import { OptionChain } from './option-chain'

// Without a layout the real list draws no rows.
vi.mock('@/ui/components/lists/virtual-list.vue', () => ({
  default: ({ items }: { items: unknown[] }, { slots }: { slots: { default(row: object): [] } }) =>
    items.map((item) => h('li', slots.default({ item }))),
}))

const [near, far] = ['27JUN2024', '25JUL2024']
/**
 * The name carries the row: "110CE" gives the token "110CE", the type "CE", the strike text
 * "110.00" and the number 11000. Fields in `more` are spread last and win.
 */
const option = (name: string, more: Partial<ScripRow> = {}) =>
  future(1, {
    nToken: name,
    sInstrumentName: 'OPTSTK',
    sOptionType: name.slice(-2),
    nStrikePrice1: parseFloat(name).toFixed(2),
    nStrikePrice: parseFloat(name) * 100,
    nExpiryDate1: near,
    ...more,
  })
/**
 * Strikes start at 100 and rise by 10, each with a call and a put, so `ladder(120)` ends at 1290.
 */
const ladder = (count: number, more: Partial<ScripRow> = {}) =>
  Array.from({ length: count }, (_, at) =>
    ['CE', 'PE'].map((type) => option(`${100 + at * 10}${type}`, more)),
  ).flat()

let master: ScripRow[] = []
const getScrips = vi.fn<(query: string, request: ScripRequest) => Promise<unknown>>()
vi.spyOn(SqliteService, 'getScrips').mockImplementation(getScrips as never)

/**
 * The tokens subscribed at the moment, rebuilt from the requests on the bus. Every test must leave
 * it empty, or `afterEach` fails.
 */
const subscribed = new Set<string>()
g.pubsub.subscribe('MTLREQ', ({ OperationType, ScripList }) => {
  for (const { token } of ScripList) subscribed[OperationType === 1 ? 'add' : 'delete'](String(token))
})

const settled = () => vi.advanceTimersByTimeAsync(100)
/**
 * Only 3045, the underlying, is quoted in segment 1; any other token counts as an option of
 * segment 2. The close of 10.00 is the base of the expected percentage changes.
 */
async function quote(token: string, LTP: string, more = {}) {
  const Scrip = new clsScripKey(token === '3045' ? 1 : 2, token)
  const fields = { Scrip, LTP, ClosePrice: '10.00', PriceFormat: 2 }
  g.pubsub.publish('MTLRES', Object.assign(new clsTouchlineResponse(), fields, more))
  await settled()
}

/**
 * Reactive, so that a test can change a prop and the chain's observers run.
 */
const propsOf = (more: Partial<ChainProps>) =>
  reactive<ChainProps>({ source: { symbol: 'SBIN', segment: 2, expiries: [near, far] }, ...more })

let chain: OptionChain | undefined
let app: App | undefined
async function open(more: Partial<ChainProps> = {}) {
  const props = propsOf(more)
  chain = make(OptionChain, { props })
  chain.onCreate()
  await settled()
  return { chain, props }
}
const pairsOf = ({ rows }: OptionChain) =>
  rows.map(({ CE, PE }) => `${CE?.row.nToken ?? '-'} ${PE?.row.nToken ?? '-'}`)
const endsOf = ({ rows }: OptionChain) => [rows[0]?.strike, rows.at(-1)?.strike]

beforeEach(() => {
  // Months count from 0, so this is 28 May 2024, when both expiries are still running.
  vi.useFakeTimers({ now: new Date(2024, 4, 28, 10) })
  // The mock reads `master` at the time of the call, so a test can swap the rows between two
  // loads.
  getScrips.mockReset().mockImplementation(async () => master)
})
afterEach(() => {
  // The chain and the view have to end before the check below, because that is what gives up their
  // subscriptions.
  chain?.lifespan.finish()
  app?.unmount()
  chain = app = undefined
  expect(subscribed.size).toBe(0)
  vi.useRealTimers()
})

test('calls and puts are paired by strike, of one segment and expiry only', async () => {
  // The last two puts would complete the rows of 1100 and 1200 if the filter on segment or expiry
  // let them through. 950 must come before 1000, which an order by text would reverse.
  master = [
    ...['1000CE', '1100CE', '1200CE', '950PE', '1000PE'].map((name) => option(name)),
    option('1100PE', { nMarketSegmentId: 4 }),
    option('1200PE', { nExpiryDate1: far }),
    future(1, { nExpiryDate1: near }),
  ]
  expect(pairsOf((await open()).chain)).toEqual(['- 950PE', '1000CE 1000PE', '1100CE -', '1200CE -'])
})

test.each([
  [false, ['100CE -']],
  [true, []],
])('an expiry with only calls, when both sides are needed: %s', async (needsBothSides, pairs) => {
  // Where both sides are needed, one type alone makes the whole expiry empty, not half filled.
  master = [option('100CE')]
  expect(pairsOf((await open({ needsBothSides })).chain)).toEqual(pairs)
})

test.each([
  ['EQUITIES', 'OPTSTK'],
  ['FUTIDX', 'OPTIDX'],
  ['FUTCOM', 'OPTFUT'],
])("the expiries of %s are loaded as %s, sorted, and open at the host's", async (instrumentName, options) => {
  // Answers the query for expiries only; the one for strikes falls back to `master`. The symbol of
  // the first row replaces "other" in the second query, with its "&" escaped in the path.
  getScrips.mockResolvedValueOnce([{ key: far, sSymbol: 'M&M' }, { key: near }])
  // The host's spelling differs in case from the loaded "25JUL2024", and must still win over the
  // earlier expiry.
  const source = { symbol: 'other', segment: 2, expiries: { token: 7, instrumentName }, expiry: '25Jul2024' }
  const { chain } = await open({ source })
  expect([chain.expiries, chain.expiry]).toEqual([[near, far], far])
  expect(getScrips.mock.calls.map(([, { urlpath, viewAllowed }]) => [urlpath, viewAllowed])).toEqual([
    [`7/${options}/2`, 2],
    [`null/${far}/M%26M/2`, 2],
  ])
})

test('a segment that the user may not see is not queried', async () => {
  // Mask 9 and segment 2 have no bit in common (1001 and 0010), so the search ends before any
  // query.
  const { chain } = await open({ source: { symbol: 'SBIN', segment: 2, expiries: [near], viewMask: 9 } })
  expect([chain.isLoading, chain.rows, getScrips.mock.calls]).toEqual([false, [], []])
})

test('an expiry is read once, unless that failed, and its late rows never show under another chip', async () => {
  master = [option('100CE'), option('200CE', { nExpiryDate1: far })]
  // A failed read is not kept, so the retry queries again. The expiry is already set by then,
  // which spares a new search for expiries.
  getScrips.mockRejectedValueOnce(new Error('offline'))
  const { chain } = await open()
  expect([chain.isLoading, chain.hasFailed, chain.rows]).toEqual([false, true, []])
  await chain.retry()
  expect(chain.hasFailed).toBe(false)

  // The far rows take 50 ms, while the near ones are kept and show at once. The late reply is
  // stored under its own expiry, but its load number is outdated, so it must not replace the rows
  // on show.
  getScrips.mockImplementationOnce(() => new Promise((resolve) => setTimeout(resolve, 50, master)))
  void chain.ShowOptionChain(far)
  await chain.ShowOptionChain(near)
  await settled()
  expect(pairsOf(chain)).toEqual(['100CE -'])
  await chain.ShowOptionChain(far)
  // Three queries in all: the failed one, the retry and the slow one. The last switch is served
  // from the kept rows.
  expect([pairsOf(chain), getScrips.mock.calls.length]).toEqual([['200CE -'], 3])
})

test.each([
  [near, [far]],
  [far, [far]],
])('open at %s over the night in which the first expiry ends', async (expiry, expiries) => {
  // One minute before midnight in India. The two minutes that pass below make the near expiry a
  // past one.
  vi.setSystemTime('2024-06-27T23:59:00+05:30')
  master = [option('100CE'), option('200CE', { nExpiryDate1: far })]
  const { chain } = await open()
  await chain.ShowOptionChain(expiry)
  const before = chain.strikes
  await vi.advanceTimersByTimeAsync(120_000)
  await chain.onWillEnter()
  expect([chain.expiries, chain.expiry, pairsOf(chain)]).toEqual([expiries, far, ['200CE -']])
  // With the far expiry open only the list of expiries shrinks, and the strikes remain the same
  // array. With the near one open the chain loads anew.
  expect(chain.strikes === before).toBe(expiry === far)
})

test('a new scrip master brings the options on show their new lots, and the list stays where it is', async () => {
  g.dbBuildVersion = ''
  master = ladder(9, { nRegularLot: 50 })
  const { chain } = await open()
  // Strikes are renewed only in the phase "shown", so the chain has to be entered first.
  chain.lifespan.enter()
  // The first version is taken over without a reload, as the rows were loaded while it was still
  // empty.
  g.dbBuildVersion = 'yesterday'
  await settled()
  // Puts 150 (100 + 5 × 10) at the top of the view, the strike to which the renewed list must
  // return.
  chain.follow(5, 7)
  const lots = () => [...new Set(chain.strikes.map(({ CE }) => CE?.row.nRegularLot))]
  expect(lots()).toEqual([50])
  master = ladder(9, { nRegularLot: 25 })
  g.dbBuildVersion = 'today'
  await settled()
  expect([lots(), chain.target]).toEqual([[25], { strike: 150, at: 'top' }])
})

test('only the rows in view and the underlying are subscribed, and nothing while the chain is paused', async () => {
  master = ladder(121)
  const { chain, props } = await open({ paused: true })
  expect(getScrips).not.toHaveBeenCalled()
  props.paused = false
  await settled()
  chain.follow(0, 2)
  // Rows 1 and 2 are the strikes 110 and 120, as the end is excluded. The contracts of 100 from
  // the call before must be given up.
  chain.follow(1, 3)
  expect([...subscribed].sort()).toEqual(['110CE', '110PE', '120CE', '120PE', '3045'])
  props.paused = true
  await settled()
  expect(subscribed.size).toBe(0)
})

test('a new source starts afresh, and a market without a spot price has no underlying or IV', async () => {
  const segment = c.C_V_MAPPED_NSECOMM_DERIVATIVES
  master = [option('100CE'), option('500CE', { nMarketSegmentId: segment })]
  const { chain, props } = await open()
  chain.follow(0, 1)
  // The chain compares sources by their JSON, so another segment is enough to drop the old strikes
  // and underlying.
  props.source = { ...props.source, segment }
  await settled()
  chain.follow(0, 1)
  expect([[...subscribed], chain.spotTick, chain.rows[0]!.CE!.analytics]).toEqual([
    ['500CE'],
    undefined,
    undefined,
  ])
})

test('the window is cut and centred at the first spot price, and its ends add exactly the other rows', async () => {
  master = ladder(120)
  const { chain } = await open({ windowed: true })
  // Without a spot price the middle is at index -1, and 20 rows beyond it end at index 19, the
  // strike 290.
  expect([endsOf(chain), chain.target]).toEqual([[100, 290], undefined])
  await quote('3045', '502.45')
  const { target } = chain
  // 510 is the first strike at or above 502.45 and has index 41. With 20 rows on either side the
  // window runs from index 21 to 61, which is 310 to 710.
  expect([endsOf(chain), target, chain.inputStrikePrice]).toEqual([
    [310, 710],
    { strike: 510, at: 'middle' },
    '510',
  ])

  await quote('3045', '515.00')
  // Compares identity: a new object, even with the same strike, would scroll the list again.
  expect(chain.target).toBe(target)
  expect([chain.follow(10, 20), chain.rows.length]).toEqual([0, 41])
  // Reaching the top lists the 21 strikes from 100 to 300 and returns their number. The lower end
  // stays at 710 until the view gets there.
  expect([chain.follow(0, 10), endsOf(chain)]).toEqual([21, [100, 710]])
  chain.follow(52, 62)
  expect(chain.rows).toEqual(chain.strikes)
  chain.scrollToLabel()
  expect(chain.inputStrikePrice).toBe('520')
})

test('a picked strike outside the window is listed; a spot above all strikes moves nothing', async () => {
  master = ladder(120)
  const { chain } = await open({ windowed: true })
  // Index 110 is beyond the 20 rows listed without a spot price, so the window opens to the last
  // strike.
  chain.strikePriceChange(1200)
  // The picker steps by itself, up to the last strike.
  for (let step = 0; step < 20; step++) chain.plusminusstrike('plus')
  // Nine steps lead from 1200 to 1290; the other eleven find no strike beside it and change
  // nothing.
  expect([chain.inputStrikePrice, chain.strikeBeside('plus')]).toEqual(['1290', undefined])
  chain.plusminusstrike('minus')
  expect(chain.inputStrikePrice).toBe('1280')
  // The first spot price normally cuts the window anew, but not after a strike has been picked.
  // Nor does any strike reach 5000, so the call below leaves the target alone.
  await quote('3045', '5000.00')
  chain.scrollToLabel()
  expect([endsOf(chain), chain.target]).toEqual([[100, 1290], { strike: 1200, at: 'top' }])
})

async function mount(more: Partial<ChainProps> = {}) {
  // Ten rows of the row height 49, since a DOM without layout measures nothing.
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(490)
  const props = propsOf(more)
  const tapped: unknown[] = []
  const onTap = ({ row }: ChainContract) => tapped.push(row.nToken)
  const place = document.createElement('div')
  // The props are spread inside `render`, so that a later change such as `props.locked` is tracked
  // and draws the view again.
  app = createApp({ render: () => h(OptionChainView, { ...props, onTap }) })
  app.mount(place)
  await settled()
  const all = (selector: string) => [...place.querySelectorAll<HTMLElement>(selector)]
  // Takes the innermost elements in document order and leaves out those without text.
  const texts = (selector: string) =>
    all(`${selector} *`).flatMap((element) => (!element.children.length && element.textContent?.trim()) || [])
  const tap = async (text: string) => {
    all('button')
      .find((button) => button.textContent?.trim().startsWith(text))!
      .click()
    await settled()
  }
  return { props, tapped, all, texts, tap }
}

test('browsing: both sides, then one side with its IV or greeks, solved only while they are shown', async () => {
  master = ['100CE', '100PE', '110CE'].map((name) => option(name))
  const solve = vi.spyOn(CommonMethods, 'ImpliedVolatility')
  const { tapped, all, texts, tap } = await mount()
  await quote('3045', '101.00')
  await quote('100CE', '3.16', { OpenInt: '1234567', PercOpenInt: '-3.456', Volume: 4500 })
  await quote('110CE', '0.05', { OpenInt: '617000', PercOpenInt: '0' })
  // 1234567 contracts are 12.35 lakh, and 3.16 against the close of 10.00 is a fall of 68.40%.
  const call = ['12.35', '(-3.46%)', '3.16', '(-68.40%)']
  expect(texts('li:first-of-type')).toEqual(['100 CE', ...call, '100', '100 PE', '-', '-'])
  expect(all('.itm').map((side) => side.firstElementChild?.textContent)).toEqual(['100 CE'])
  // Bars are relative to the largest interest on their side: 617000 / 1234567 rounds to 0.50. The
  // put has no quote and therefore no bar.
  expect(all('.z-chain-bar').map(({ style }) => style.transform)).toEqual(['scaleX(1.00)', 'scaleX(0.50)'])
  expect(all('li:last-of-type button')).toHaveLength(1)
  expect(solve).not.toHaveBeenCalled()

  await tap('Calls')
  expect(texts('.z-chain-titles')).toEqual(['IV', 'Volume', 'OI (lakh)', 'LTP', 'Strike'])
  expect(texts('li:first-of-type')).toEqual(['100 CE', '20.18', '4,500', ...call, '100'])
  // Its price is the previous close.
  expect(texts('li:last-of-type').slice(0, 3)).toEqual(['110 CE', '-', '-'])
  await tap('Greeks')
  // Calls stand left of the strike, so their columns and greeks run in reverse, with Delta nearest
  // to it.
  expect(texts('.z-chain-titles').slice(0, 4)).toEqual(['Vega', 'Gamma', 'Theta', 'Delta'])
  expect(texts('li:first-of-type .is-greeks')).toEqual(['0.1107', '0.0654', '-0.0477', '0.6153'])

  await tap('Back')
  await tap('Puts')
  // The choice of greeks outlasts the way back to both sides. The put was never quoted, so there
  // is nothing to solve.
  expect(texts('li:first-of-type .is-greeks')).toEqual(['-', '-', '-', '-'])
  await tap('100 PE')
  expect(tapped).toEqual(['100PE'])
})

test('picking: only the host ticks a box, and a locked chain leaves the ticked ones enabled', async () => {
  master = ['100CE', '100PE', '110CE'].map((name) => option(name))
  // "4_110CE" names another segment than the listed 110 CE, whose box must stay empty although the
  // token is the same.
  const { props, tapped, all, tap } = await mount({ picked: ['2_100PE', '4_110CE'] })
  const boxes = () =>
    all('[role=checkbox]').map((box) =>
      box.hasAttribute('disabled') ? 'locked' : box.getAttribute('aria-checked'),
    )
  // The tap is reported to the host, but the box stays unticked because `picked` has not changed.
  await tap('100 CE')
  expect([tapped, boxes()]).toEqual([['100CE'], ['false', 'true', 'false']])
  props.locked = true
  await settled()
  expect(boxes()).toEqual(['locked', 'true', 'locked'])
})
