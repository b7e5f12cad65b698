// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { clsConstants as c, type Product } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import type { ScripMasterRow } from '@/core/records'
import { g } from '@/core/state'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { scripStore } from '@/services'
import { squareOffOrders, squareOffTicket } from '../positions.routes'
import type { NetPositions } from '../public/net-positions'
import { gateway, opened, pass, reads, toasts } from '../testing/host'
import { inBothLists, onTwoExchanges, row } from '../testing/positions'

const { tell } = vi.hoisted(() => ({ tell: vi.fn() }))
vi.mock('@/ui/overlays', async (original) => ({ ...(await original<object>()), tell }))
const toAll = vi.spyOn(squareOffOrders, 'go').mockImplementation(() => {})
const toOne = vi.spyOn(squareOffTicket, 'go').mockImplementation(() => {})
const toTicket = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})
const lookUp = vi.spyOn(scripStore, 'getScrips')

const handed = (screen = toAll) =>
  screen.mock.calls.map(([rows]) => rows.map((one) => `${one.symbol} ${one.exchange} ${one.open_quantity}`))
const squareOff = ({ actions }: NetPositions) => actions.squareOffPosition()
const product = (product_type: Product) => row(product_type, 5, 100, { product_type })

test('square-off of all takes the whole chosen list, once, without flat, cover and bracket positions', async () => {
  const others = inBothLists(row('FLAT', 0), product('COVER'), product('BRACKET'), product('MTF'))
  const positions = await opened([row('N', 50), row('N', 150, 100, { daily_or_expiry: 'EXPIRY' }), ...others])
  await positions.filter.onSegmentChange('Commodity')
  g.User.EdisForMTF = true
  await Promise.all([positions.actions.squareOffAllOrders(), positions.actions.squareOffAllOrders()])
  g.User.POAStatus = false
  positions.chooseMode('expiry')
  await positions.actions.squareOffAllOrders()
  expect(handed()).toEqual([['N NSE_EQ 50', 'MTF NSE_EQ 5'], ['N NSE_EQ 150']])
})

test.each([
  [[row('A', 0)], 'No positions available for square off'],
  [new Error('offline'), 'Positions could not be refreshed, so nothing was squared off.'],
])('no square-off starts from the rows on show: %j', async (fresh, toast) => {
  for (const action of ['squareOffPosition', 'squareOffAllOrders'] as const) {
    const { actions, shownRows } = await opened([row('A', 100)])
    actions.showPositionDetailsPopup(shownRows.daily[0]!)
    gateway.ordinary = fresh
    await actions[action]()
  }
  expect([handed(), handed(toOne), toasts.mock.calls]).toEqual([[], [], [[toast], [toast]]])
})

test('sheets that were opened while the positions were read do not stay above the square-off', async () => {
  const { actions, filter, summary } = await opened([row('A', 100)])
  const started = actions.squareOffAllOrders()
  filter.showFilterForNetposition()
  summary.showPositionSummarydetails()
  await started
  expect([handed().length, filter.sortFilterPopupPosition, summary.showPositionSummary]).toEqual([
    1,
    false,
    false,
  ])
})

test.each([
  ['sold what was bought before', -100, 0, []],
  ['sold a part of it', -50, 50, []],
  ['sold more than that', -150, -50, ['A NSE_EQ -50']],
  ['bought back a part of a short position', 30, -70, []],
  ['bought more', 50, 150, ['A NSE_EQ 50']],
])('who has today %s closes no more than is open', async (_, today, overall, expected) => {
  const rows = [row('A', today), row('A', overall, 100, { daily_or_expiry: 'EXPIRY' })]
  const { actions, shownRows } = await opened([...rows, ...inBothLists(row('B', 1))])
  actions.showPositionDetailsPopup(shownRows.daily[0]!)
  expect(actions.offersSquareOff).toBe(expected.length > 0)
  await actions.squareOffPosition()
  await actions.squareOffAllOrders()
  expect([handed(toOne), handed()]).toEqual([
    expected.length ? [expected] : [],
    [[...expected, 'B NSE_EQ 1']],
  ])
})

test.each<[string, string, Parameters<typeof row>[3]]>([
  [
    'MCX_FO without its lot',
    'details',
    { exchange: 'MCX_FO', instrument: 'FUTCOM', market_lot: null as never },
  ],
  ['a cover position', 'exit its order', { product_type: 'COVER' }],
  ['funded shares', 'depository', { product_type: 'MTF' }],
  ['an ordinary one', '', {}],
  ['a closed one', '', { net_quantity: 0 }],
])('who finds no "Square Off" learns why: %s', async (_, reason, changes) => {
  Object.assign(g.User, { POAStatus: false, EdisForMTF: true })
  const { actions, shownRows } = await opened([row('A', 5, 100, changes)])
  actions.showPositionDetailsPopup(shownRows.daily[0]!)
  expect(actions.obstacle).toContain(reason)
  expect(Boolean(actions.obstacle)).toBe(Boolean(reason))
})

test('a position can be closed without knowing what was paid for it', async () => {
  const unknown = { buy_quantity: undefined, buy_value: undefined }
  const { actions, shownRows } = await opened([row('A', -5, 100, unknown)])
  actions.showPositionDetailsPopup(shownRows.daily[0]!)
  expect([actions.offersSquareOff, actions.obstacle]).toEqual([true, ''])
  await actions.squareOffPosition()
  expect(handed(toOne)).toEqual([['A NSE_EQ -5']])
})

test('shares sold on the other exchange do not open a position there', async () => {
  const [today, overall] = [onTwoExchanges(0, -60), onTwoExchanges(100, -60)]
  const before = (rows: typeof today.ordinary) =>
    rows.map((one) => ({ ...one, daily_or_expiry: 'EXPIRY' as const }))
  const { actions } = await opened({
    ordinary: [...today.ordinary, ...before(overall.ordinary)],
    interop: [...today.interop, ...before(overall.interop)],
  })
  await actions.squareOffAllOrders()
  expect(handed()).toEqual([])
})

test.each([
  [100, -100, []],
  [120, -20, ['TWO NSE_EQ 100']],
])('under "All", %i on one exchange and %i on the other close only what is open', async (nse, bse, legs) => {
  const positions = await opened(onTwoExchanges(nse, bse))
  await positions.filter.onSegmentChange('All')
  positions.actions.showPositionDetailsPopup(positions.shownRows.daily[0]!)
  await positions.actions.squareOffPosition()
  expect(handed(toOne)).toEqual(legs.length ? [legs] : [])
})

test.each([
  ['leaves out a combined row that is flat', false],
  ['nets other segments only', true],
])('100 on one exchange and -100 on the other, when the gateway %s', async (_, isOpen) => {
  const { ordinary } = onTwoExchanges(100, -100)
  const positions = await opened({ ordinary, interop: isOpen ? ordinary : [] })
  await positions.filter.onSegmentChange('All')
  positions.actions.showPositionDetailsPopup(positions.shownRows.daily[0]!)
  expect(positions.actions.offersSquareOff).toBe(isOpen)
  await positions.actions.squareOffPosition()
  expect(handed(toOne)).toEqual(isOpen ? [['TWO NSE_EQ 100']] : [])
})

test('what was bought on one exchange before and sold on the other today is not open', async () => {
  const { ordinary, interop } = onTwoExchanges(-60, 60)
  const sold = ordinary[0]!
  const before = (one: typeof sold) => ({ ...one, daily_or_expiry: 'EXPIRY' as const })
  // Today's trades are on one exchange only, so this gateway doesn't combine them.
  const positions = await opened({
    ordinary: [sold, ...ordinary.map(before)],
    interop: [sold, before({ ...sold, net_quantity: 0 }), ...interop.map(before)],
  })
  await positions.filter.onSegmentChange('All')
  positions.actions.showPositionDetailsPopup(positions.shownRows.daily[0]!)
  await positions.actions.squareOffPosition()
  expect(handed(toOne)).toEqual([])
})

test('a combined row that lacks a figure does not keep its exchanges from being closed', async () => {
  const { ordinary, interop } = onTwoExchanges(120, -20)
  const positions = await opened({
    ordinary,
    interop: interop.map((one) => ({ ...one, buy_value: undefined })),
  })
  await positions.filter.onSegmentChange('All')
  positions.actions.showPositionDetailsPopup(positions.shownRows.daily[0]!)
  await positions.actions.squareOffPosition()
  expect(handed(toOne)).toEqual([['TWO NSE_EQ 100']])
})

test('a combined position is handed over as its legs, with the quantities that it has now', async () => {
  const { actions, shownRows } = await opened(onTwoExchanges(120, -20))
  actions.showPositionDetailsPopup(shownRows.daily[0]!)
  await actions.squareOffAllOrders()
  actions.showPositionDetailsPopup(shownRows.daily[0]!)
  Object.assign(gateway, onTwoExchanges(50, 30))
  await actions.squareOffPosition()
  expect([handed(), handed(toOne)]).toEqual([[['TWO NSE_EQ 100']], [['TWO NSE_EQ 50', 'TWO BSE_EQ 30']]])
})

test('a combined row names no scrip of its own, and can be closed and converted all the same', async () => {
  const { ordinary, interop } = onTwoExchanges(50, 30)
  const unnamed = interop.map((one) => ({ ...one, scrip_token: '', series: '' }))
  const { actions, shownRows } = await opened({ ordinary, interop: unnamed }, { host: 'orders' })
  actions.showPositionDetailsPopup(shownRows.daily[0]!)
  expect([actions.obstacle, actions.offersConversion]).toEqual(['', true])
  await actions.squareOffAllOrders()
  expect(handed()).toEqual([['TWO NSE_EQ 50', 'TWO BSE_EQ 30']])
})

test('a combined position whose legs do not add up is named, and the others go on', async () => {
  const { ordinary, interop } = onTwoExchanges(50, 30, 100)
  const gold = row('GOLD', 1, 100, { exchange: 'MCX_FO' })
  const { actions } = await opened({ ordinary: [...ordinary, gold], interop: [...interop, gold] })
  await actions.squareOffAllOrders()
  expect(tell.mock.calls[0]![0]).toMatch(/^TWO cannot be squared off/)
  expect(handed()).toEqual([['GOLD MCX_FO 1']])
})

test('closing the sheet during the read cancels its square-off', async () => {
  const { actions, shownRows } = await opened([row('A', 100)])
  actions.showPositionDetailsPopup(shownRows.daily[0]!)
  const reading = actions.squareOffPosition()
  actions.showPositionDetails = false
  await reading
  expect(handed(toOne)).toEqual([])
})

test('the square-off of all opens nothing over a screen that the client has gone on to', async () => {
  const positions = await opened([row('A', 100)])
  const reading = positions.actions.squareOffAllOrders()
  positions.screen.lifespan.leave()
  await reading
  expect(handed()).toEqual([])
})

test.each<[string, { mockImplementationOnce(answer: () => Promise<never>): unknown }, typeof squareOff]>([
  ['A square-off', reads, squareOff],
  ['Add More', lookUp, ({ actions, shownRows }) => actions.addMorePosition(shownRows.daily[0]!)],
  ['The square-off of all', reads, ({ actions }) => actions.squareOffAllOrders()],
])('%s without an answer ends with its sheet, and holds up nothing', async (_, request, act) => {
  const positions = await opened([row('A', 100)], { host: 'orders' })
  const openSheets = () => {
    positions.showNetPostion = true
    positions.actions.showPositionDetailsPopup(positions.shownRows.daily[0]!)
  }
  request.mockImplementationOnce(() => new Promise((_, fail) => setTimeout(fail, 20_000, new Error('none'))))
  openSheets()
  void act(positions)
  positions.closeSheets()
  await pass()
  openSheets()
  await squareOff(positions)
  await pass(20_000)
  expect([handed(toOne), toTicket.mock.calls, toasts.mock.calls]).toEqual([[['A NSE_EQ 100']], [], []])
})

test('Add More opens one ticket on the side and product of the position, or says why not', async () => {
  const alert = vi.spyOn(AlertService, 'showAlert').mockResolvedValue(undefined)
  const { actions, shownRows } = await opened(onTwoExchanges(-50, -30))
  const combined = shownRows.daily[0]!
  actions.showPositionDetailsPopup(combined)

  lookUp.mockResolvedValueOnce([])
  await actions.addMorePosition(combined)
  expect(toasts).toHaveBeenCalledWith('Unable to get scrip details.')

  const scrip = {
    nMarketSegmentId: 1,
    nToken: 'TWO',
    sSymbol: 'TWO',
    sInstrumentName: 'EQUITIES',
    sSeries: 'EQ',
  }
  lookUp.mockResolvedValue([scrip as ScripMasterRow])
  await Promise.all([actions.addMorePosition(combined), actions.addMorePosition(combined)])
  expect(lookUp.mock.lastCall![1]).toMatchObject({ scrips: [{ mkt: 'NSE_EQ', token: 'TWO' }] })
  expect(toTicket.mock.calls).toMatchObject([[{ buySell: c.C_V_ORDER_SELL, productType: 'INTRADAY' }]])

  g.ExchManager.loginAllowed.Add(c.C_V_NSE_CASH, c.C_S_OFF)
  await actions.addMorePosition(combined)
  expect([alert.mock.calls.length, lookUp.mock.calls.length]).toEqual([1, 2])
})
