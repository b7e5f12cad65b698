/*
 * Tries the reference calls from outside, through the phone of a signed-in client. One broker is
 * set up for all the tests and not reset between them, so prices, notices, recommendations and
 * messages made in one test are still there in the next. Tests that need a known start therefore
 * check or remember the list before they add to it.
 */
import { beforeAll, expect, test } from 'vitest'
import { chartSymbols } from '@/core/constants/market/chart-symbols'
import { share } from '../../accounts/practice-clients'
import { clock } from '../../clock'
import type { PracticePhone } from '../../http/practice-phone'
import { instruments } from '../../market/instruments'
import { segments } from '../../market/segments'
import { brokerForTests } from '../../testing/test-broker'

const broker = brokerForTests()
let phone: PracticePhone

beforeAll(async () => {
  // The time matters to the tests: the number of chart points and the months of the futures are
  // worked out from it.
  phone = await broker.reset({ time: '2025-06-27 12:00', stopped: true })
  await phone.signIn()
}, 30_000)

type Row = Record<string, unknown>
/**
 * Checks each answer before handing it on, so the tests look only at the contents. The status is
 * only tested for being truthy, because the calls differ in what they send there, such as true or
 * 1. The contents are under `result` or, failing that, `data`.
 */
async function ask<T>(method: string, path: string, body?: object): Promise<T> {
  const answer = await phone.call(method, `nontransactional/1/v1/${path}`, body)
  expect([answer.status, Boolean(answer.body.status)]).toEqual([200, true])
  return (answer.body.result ?? answer.body.data) as T
}
const tcs = share('TCS')

test('the day’s chart ends where the price is, and past days unpack to prices in order', async () => {
  // The price is set in rupees but the chart answers in paise, hence 390,000 further down.
  await phone.control('price', { exchange: 'NSE_EQ', token: tcs.nToken, price: 3900 })
  const [points] = await ask<Row[][]>('POST', 'getChartData', {
    MktSegId: 1,
    Token: tcs.nToken,
    TimeInterval: 5,
  })
  expect(points?.at(-1)?.nClose).toBe(390_000)
  // From 9:15 to 12:00 is 2.75 hours, with 12 points of five minutes in each: 33.
  expect(points).toHaveLength((12 - 9.25) * 12)

  const [days] = await ask<{ sData: string }[][]>('POST', 'getHistoricChartData', {
    MktSegId: 1,
    Token: String(tcs.nToken),
    Records: 30,
  })
  expect(days).toHaveLength(30)
  for (const { sData } of days ?? []) {
    // Each packed character is replaced by what it stands for, and one that is not in the table
    // stays itself. That leaves numbers with commas between them.
    const plain = [...sData].map((letter) => chartSymbols[letter] ?? letter).join('')
    // The -1 makes a missing field fail the next check instead of passing as 0.
    const [open = 0, above = -1, below = -1, close = -1, volume = 0] = plain.split(',').map(Number)
    expect(Math.min(above, below, close, volume)).toBeGreaterThanOrEqual(0)
    expect(open / 100).toBeGreaterThan(tcs.nPriceTick)
    // The range of the day is `above` plus `below`, and the close is a height within it, so it
    // can't be more than their sum.
    expect(close).toBeLessThanOrEqual(above + below)
  }
})

test('a screener ranks the scrips that fit, in the chosen index, sector or month', async () => {
  const scan = (tail: string) => ask<Row[]>('GET', `getAnalyticsData/ZoltScreener/${tail}`)
  const gainers = await scan('1/NIFTY%20BANK/SCAN_1/-/-')
  const changes = gainers.map(({ nPercChange }) => Number(nPercChange))
  // The copy is needed because `sort` works in place; without it the list would be compared with
  // itself and would always pass.
  expect(changes).toEqual([...changes].sort((a, b) => b - a))
  expect(gainers.every(({ sSectorName }) => sSectorName === 'BANK')).toBe(true)
  // With June's contracts gone, the nearest month is July, and 'Next' means August.
  const futures = await scan('2/All/SCAN_5/FUT/Next')
  const august = instruments.find(segments.nseFo.id, String(futures[0]?.nToken))
  // June's contracts ended on the last Tuesday.
  expect(august?.nExpiryDate1).toMatch(/AUG2025/)
  // This scan answers with an object of two groups, each with its advances and declines, where the
  // others give a plain list.
  const { All } = await ask<Record<string, Record<string, Row[]>>>(
    'GET',
    'getAnalyticsData/ZoltScreener/1/All/SCAN_23/-/-',
  )
  expect(All?.decline?.every(({ nPercChange }) => Number(nPercChange) < 0)).toBe(true)
})

test('a notice is asked until it is accepted', async () => {
  const list = () =>
    phone.data<Row[]>('GET', 'nontransactional/v1/addendumAndNotices?market_allowed=1&login_type=MPIN')
  expect(await list()).toEqual([])
  await phone.control('notice', {
    userId: 'ZOLT01',
    title: 'New rates',
    text: '<p>From July.</p>',
    mayReject: true,
  })
  // The empty object stands in for a missing notice, so that an empty list shows up as a failed
  // check and not as an error on this line.
  const [{ notice_id } = {}] = await list()
  const answer = (accept_or_reject_action: string) =>
    phone.data('POST', 'nontransactional/v1/addendumAndNotice', { notice_id, accept_or_reject_action })
  await answer('REJECT')
  // A rejection is kept as an answer but does not end the asking.
  expect(await list()).toMatchObject([{ notice_title: 'New rates', ActionBtns: 2 }])
  await answer('ACCEPT')
  expect(await list()).toEqual([])
  const summary = await phone.data<Row[]>('GET', 'nontransactional/v1/userAddendumAndNoticesSummary')
  // An empty object matches any entry, so this asks for exactly two answers, the rejection first.
  expect(summary.at(-1)).toMatchObject({
    last_action: 'Accepted',
    notice_summary: [{ status: 'Rejected' }, {}],
  })
})

test('recommendations come in every form that the app has to show, the latest step first', async () => {
  const all = await ask<Row[]>('GET', 'recommendations?pageNo=1&pageSize=100')
  // Takes the XML apart again: each recommendation becomes a list of its steps, and each step an
  // object of its attributes.
  const steps = all.map(({ sRecoDetails }) =>
    (String(sRecoDetails).match(/<RecoChild [^>]*>/g) ?? []).map((step) =>
      Object.fromEntries([...step.matchAll(/(\w+)="([^"]*)"/g)].map(([, name, value]) => [name, value])),
    ),
  )
  // Looks only at the first step of each recommendation, which is the latest one.
  const has = (fits: (step: Record<string, string>) => boolean) => steps.some(([step]) => step && fits(step))
  const forms = {
    'at market': has(({ EnteredPrice }) => EnteredPrice === '0.00'),
    'stop-loss alone': has(({ SLPrice, SQPrice }) => !!SLPrice && !SQPrice),
    'neither of them': has(({ SLPrice, SQPrice, nBuySell }) => !SLPrice && !SQPrice && nBuySell !== '3'),
    'no side': has(({ nBuySell }) => nBuySell === '0'),
    'a report': has(({ sURL }) => sURL?.startsWith('http://') === true),
    'a future': all.some(({ exchange }) => exchange === 'NSE_FO'),
    'an unknown scrip': all.some(({ nToken }) => nToken === 999_999),
    'an expired one': all.some(
      ({ dExpiryDate }) => Date.parse(`${String(dExpiryDate)} UTC`) < clock.now() - 864e5,
    ),
    'a cart with a follow-up': steps.some(([step, first]) => step?.nBuySell === '3' && !!first),
  }
  // Comparing the names of the forms that were not found makes a failure say which ones are
  // missing.
  expect(Object.entries(forms).filter(([, found]) => !found)).toEqual([])

  const call = { symbol: 'TCS', side: 'SELL', price: 3900, followUps: 1 }
  const { sRecoId } = await phone.control<{ sRecoId: string }>('recommend', call)
  const [newest] = await ask<Row[]>('GET', `recommendations?mktSegId=1&token=${tcs.nToken}`)
  expect(newest).toMatchObject({ sRecoId, transaction_type: 'SELL' })
  // The follow-up, marked F1, has to stand before the call that it follows.
  expect(newest?.sRecoDetails).toMatch(new RegExp(`sRecoId="${sRecoId}F1".*sRecoId="${sRecoId}"`))
})

test('what is announced is among the broker messages, and they keep their times', async () => {
  const list = () => ask<Row[]>('GET', 'brokerMessages?pageNo=1&pageSize=100')
  const before = await list()
  await phone.control('clock', { advance: 60_000 })
  // A minute later the list must be the same, so the times can't be worked out from the present
  // moment.
  expect(await list()).toEqual(before)
  await phone.control('announce', { userId: 'ZOLT01', subject: 'Bonus', text: 'More shares' })
  await phone.control('announce', { userId: 'ZOLT02', subject: 'Other', text: 'Not for you' })
  // Arrays are compared by length too, so the message for the other client would make this fail.
  expect(await list()).toMatchObject([{ Subject: 'Bonus', Message: 'More shares' }, ...before])
})

test('the options’ prices, volatilities and margins follow the exchange’s rules', async () => {
  const chain = (await ask<string[]>('GET', 'PutCallMasterData/2/NIFTY/1/null')).map(
    (text) => JSON.parse(text) as { nStrikePrice: number; nImpliedVolatility: number },
  )
  const [lowest, highest] = [chain[0], chain.at(-1)]
  // Volatility has to fall from the first strike of the chain to the last.
  expect(lowest?.nImpliedVolatility).toBeGreaterThan(highest?.nImpliedVolatility ?? 99)

  const pulse = await ask<Row[]>('GET', 'FNOPulseData/2/TCS/null/null')
  expect(pulse.map(({ sInstrumentName }) => sInstrumentName)).toContain('OPTSTK')

  // Any option will do, so the first with an option type is taken, which passes over the futures.
  const guinea = instruments.bySymbol('GOLDGUINEA').find(({ sOptionType }) => sOptionType)
  const [margin] = await ask<Row[]>('GET', `getSpanMargin/${guinea?.nMarketSegmentId}/${guinea?.nToken}`)
  expect(margin).toMatchObject({ CVF: 1 / 8, 'Special Long Margin': expect.any(Number) as number })
})
