// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { getBalanceInfo } from '@/account/balances'
import { reportSent } from '@/account/changes'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { browser } from '@/platform/browser'
import { limitSections } from '../details/sections'
import { withdrawScreen } from '../funds.routes'
import { configure, fakeFunds, line, lostReply, product, slowReply, success } from '../testing/fake-funds'
import { FundsmainPage } from './fundsmain.page'
import { summaryOf } from './summary'

let funds: ReturnType<typeof fakeFunds>
beforeEach(() => {
  funds = fakeFunds()
  funds.products.mockResolvedValue(
    success([product('2', '0', ['8']), product('1', '0', ['7', '5']), product('3', '0', ['9'])]),
  )
  const periodicity = (id: number, available: string) => ({
    id,
    name: `P${id}`,
    data: [line('Net Available Funds', available, '1')],
  })
  funds.periodicities.mockResolvedValue(
    success([periodicity(5, '50'), periodicity(7, '70'), periodicity(8, '2500')]),
  )
})

async function open() {
  const page = make(FundsmainPage)
  await page.onWillEnter()
  return page
}

test('the figures always belong to the selected product and periodicity', async () => {
  const page = await open()
  expect([page.selProduct?.sProductId, page.totals.available]).toEqual(['1', '70.00'])
  await page.setPeriodicity(5)
  expect(page.totals.available).toBe('50.00')
  await page.populatePeriodicity('2')
  expect(page.totals).toEqual({ available: '2,500.00', utilised: '0.00' })
  await page.populatePeriodicity('3')
  expect([page.totals.available, page.summary]).toEqual(['–', []])
})

test('a reload keeps the periodicity; who comes back after a change begins with the first one and its own figures', async () => {
  configure('APP_FUNDS_CONFIG', { newsummary: 'on' })
  funds.fake('getPeridiocityWiseBuyingPower', { data: [] })
  const page = await open()
  await page.setPeriodicity(5)
  await page.reload()
  expect([page.totals.available, page.buyingPowerArray.data]).toEqual(['50.00', []])
  reportSent()
  const load = page.onWillEnter()
  expect([page.totals.available, page.buyingPowerArray.data]).toEqual(['70.00', undefined])
  await load
  expect([page.totals.available, page.buyingPowerArray.data]).toEqual(['70.00', []])
})

test('the buying power is requested for each periodicity, and a late response is dropped', async () => {
  configure('APP_FUNDS_CONFIG', { newsummary: 'on' })
  const lines = (sName: string) => ({
    data: [
      { nId: 1, sName, nValue: '1234.5', sReferenceHeader: '' },
      { nId: 0, sName: 'Child', nValue: '1', sReferenceHeader: sName },
      { nId: 0, sName: 'No heading', nValue: '1', sReferenceHeader: '' },
    ],
  })
  const request = funds.fake('getPeridiocityWiseBuyingPower', lines('Now'))
  const page = await open()
  const late = slowReply()
  request.mockReturnValueOnce(late.promise)
  const first = page.setPeriodicity(5)
  expect(page.buyingPowerArray.data).toBeUndefined()
  await page.populatePeriodicity('2')
  late.arrive(success(lines('Late')))
  await first
  expect(request.mock.calls.flat()).toEqual([7, 5, 8])
  expect(page.buyingPowerArray.data).toMatchObject([
    { header_name: 'Now', value: '1,234.50', data: [{ sName: 'Child' }] },
  ])
})

test.each([
  ['nothing', () => {}, 1],
  ['a payment', reportSent, 2],
  ['a payment after which another screen has loaded the balances', () => (reportSent(), getBalanceInfo()), 2],
])('coming back after %s', async (_, meanwhile, loads) => {
  const page = await open()
  await page.populatePeriodicity('2')
  await Promise.resolve(meanwhile())
  await page.onWillEnter()
  expect([funds.report.mock.calls.length, page.selProduct?.sProductId]).toEqual([loads, '2'])
})

test('money that moves elsewhere shows while the client looks on', async () => {
  vi.useFakeTimers()
  const page = await open()
  page.lifespan.enter()
  g.pubsub.publish('APPRESUME')
  funds.products.mockResolvedValue(success([product('1', '5', ['5'])]))
  await vi.advanceTimersByTimeAsync(2010)
  expect([page.products.length, page.totals.available, funds.report.mock.calls.length]).toEqual([
    1,
    '50.00',
    2,
  ])
  page.lifespan.finish()
  vi.useRealTimers()
})

test.each([
  ['APP_ADD_FUNDS', (page: FundsmainPage) => page.addFunds()],
  ['APP_FUNDS_WITHDRAWAL_URL', (page: FundsmainPage) => page.withddrawFunds()],
])("the balances are read again once the broker's own page of %s is closed", async (key, openPage) => {
  vi.useFakeTimers()
  configure(key, 'https://broker.example')
  const onExit = vi.fn<(listener: () => void) => void>()
  vi.spyOn(browser, 'openInApp').mockResolvedValue({ onExit } as never)
  const page = await open()
  page.lifespan.enter()
  openPage(page)
  await vi.advanceTimersByTimeAsync(3000)
  expect(funds.products).toHaveBeenCalledTimes(1)
  onExit.mock.lastCall![0]()
  await vi.advanceTimersByTimeAsync(3000)
  expect(funds.products).toHaveBeenCalledTimes(2)
  page.lifespan.finish()
  vi.useRealTimers()
})

test('kept figures show at once, and a failed load says so', async () => {
  await getBalanceInfo()
  expect(make(FundsmainPage).totals.available).toBe('70.00')
  funds.products.mockRejectedValue(lostReply)
  const page = await open()
  expect([page.balances.state, page.totals.available]).toEqual(['failed', '70.00'])
})

test("a card's withdrawal is for that card's product", async () => {
  const go = vi.spyOn(withdrawScreen, 'go').mockImplementation(() => {})
  const page = await open()
  page.withddrawFunds(page.products[1])
  expect(go.mock.calls[0]![0]?.sProductId).toBe('2')
})

test.each<[Record<string, string | object>, string]>([
  [{}, 'Add Withdraw Transfer Recent'],
  [{ APP_WITHDRAW_FUNDS: '0', APP_TRANSFER_FUNDS: '0' }, 'Add Transfer Recent'],
  [{ APP_TRANSFER_FUNDS: 'off', APP_FUNDS_CONFIG: { showAdd: null, showRecent: 0 } }, 'Withdraw'],
])('%j offers: %s', async (keys, offered) => {
  for (const [key, value] of Object.entries(keys)) configure(key, value)
  expect((await open()).actions.map(({ text }) => text.split(' ')[0]).join(' ')).toBe(offered)
})

test.each([
  ['Deposit', '1234567.5', '12,34,567.50'],
  ['Deposit', '12345678', '1.23 Cr.'],
  ['Deposit', '-1234567', '-12.35 Lac'],
  ['Collateral', '2500', '2.50 K'],
  ['Multiplier', '2500', '2500.00'],
])('%s of %s shows as %s', (caption, trading, value) => {
  expect(summaryOf([line(caption, '0', trading, 'Own')])).toMatchObject([{ label: 'Own', value }])
})

test('in the details a position is found by its occurrence, not by the order of the sections', () => {
  const position = (amount: string) => line('Derivative Position', '0', amount)
  const sections = limitSections([
    position('1234567.5'),
    position('2'),
    position('3'),
    line('Equity Position', '4'),
  ])
  const values = (id: number) => sections[id - 1]!.lines.map(({ value }) => value)
  expect(values(5)).toEqual(['4.00', '1234567.50', '0.00', '0.00'])
  expect(values(6)).toEqual(['0.00', '0.00', '0.00', '3.00'])
  expect(values(7)).toEqual(['0.00', '2.00', '0.00', '0.00'])
})
