/*
 * Asks a practice broker for company data over HTTP and checks that separate answers agree with
 * each other and with the market data behind them. One broker is started at a fixed time for the
 * whole run, and the tests send their requests to it with the same headers. Expected values come
 * mostly from the instrument, scheme and price modules rather than from fixed text.
 */
import { beforeAll, expect, test } from 'vitest'
import { share } from '../../accounts/practice-clients'
import { schemes } from '../../corporate/schemes'
import type { PracticePhone } from '../../http/practice-phone'
import { instruments } from '../../market/instruments'
import { prices } from '../../market/prices'
import { segments } from '../../market/segments'
import { brokerForTests } from '../../testing/test-broker'

const broker = brokerForTests()
let phone: PracticePhone

// The reset happens once, so a change made by one test, such as a price that is set, is not undone
// by another reset before the next.
beforeAll(async () => {
  phone = await broker.reset({ time: '2025-08-06 11:00' })
}, 30_000)

type Row = Record<string, unknown>
/**
 * The envelope around the data; the shape of resultset differs between methods, so each call names
 * it where it is not a list of rows.
 */
interface Answer<T> {
  type: string
  recordcount: number
  resultset: T
}

const headers = {
  jtenanttoken: '1',
  jtenantid: '1',
  authorization: 'Bearer ',
  'x-api-key': 'practice_1',
}

/**
 * Only the inner object is returned and the HTTP status is not looked at, so checks of a status
 * call fetch directly. The type is a cast, not a check of what arrived.
 */
async function ask<T = Row[]>(tail: string): Promise<Answer<T>> {
  const reply = await fetch(`${phone.origin}/gateway/cds/1/v1/${tail}`, { headers })
  return ((await reply.json()) as { ResponseObject: Answer<T> }).ResponseObject
}

const reliance = share('RELIANCE')
const onNse = `NSE_EQ/${reliance.nToken}`

test('one company answers under each of its tokens, and is the one of the scrip master', async () => {
  const listing = (path: string) =>
    ask<{ ListingInformationlist2: { ListingInformation2: Row } }>(`${path}/GetCompanyListingInformation`)
  // The future is the derivative of this symbol without an option type; its token must lead to the
  // same company as the two shares.
  const future = instruments
    .bySymbol('RELIANCE')
    .find(({ nSegmentId, sOptionType }) => nSegmentId === segments.nseFo.id && !sOptionType)
  const answers = await Promise.all(
    [onNse, `BSE_EQ/${share('RELIANCE', segments.bse).nToken}`, `NSE_FO/${future?.nToken}`].map(listing),
  )
  for (const { resultset } of answers)
    expect(resultset.ListingInformationlist2.ListingInformation2).toMatchObject({
      symbol: 'RELIANCE',
      isin: reliance.sISINCode,
    })
  // A token that belongs to no company is answered with an empty list, not with an error.
  expect(await ask('NSE_EQ/26000/GetCompanyHistory')).toMatchObject({ recordcount: 0, resultset: [] })
  // The same address without the headers must be refused.
  const stranger = await fetch(`${phone.origin}/gateway/cds/1/v1/${onNse}/GetCompanyHistory`)
  expect(stranger.status).toBe(401)
})

test('results, board meetings and news tell the same story, and nobody knows tomorrow’s results', async () => {
  const statement = await ask(`${onNse}/C/Quarterly/GetCompanyResultData`)
  // Either quarter may be the latest one published at the fixed time, so the period is read from
  // the statement and the number of meetings expected below follows from it.
  const period = statement.resultset[0]?.CurrentYear
  expect(['202503', '202506']).toContain(period)
  const profit = statement.resultset.find(({ ColumnName }) => ColumnName === 'Net Profit')?.CurrentYear

  const news = await ask(`${onNse}/10/GetScripWiseNewsData`)
  // The article is found by its heading, and its text must quote the very profit that the
  // statement shows.
  const article = news.resultset.find(({ Heading }) => /consolidated net profit/.test(String(Heading)))
  expect(article?.ArtText).toContain(`Rs. ${String(profit)} crore`)
  expect(news.recordcount).toBe(10)

  const meetings = await ask(`${onNse}/01-Jan-2025/31-Dec-2025/1/100/GetBoardMeetingsData`)
  // Meetings still to come are left out: two have been held if the period is 202503, three if it
  // is 202506.
  const held = meetings.resultset.filter(({ Upcoming }) => !Upcoming)
  expect(held.length).toBe(period === '202503' ? 2 : 3)
  expect(
    (await fetch(`${phone.origin}/gateway/cds/1/v1/2025-01-01/x/GetMergerDemergerData`, { headers })).status,
  ).toBe(400)
})

test('an index is made of real shares, and funds own what companies say they own', async () => {
  const { resultset } = await ask<{ ScripData_NSE: { MAVOCode: string; Symbol: string } }[]>(
    'NSE/nifty%20bank/100/GetIndexConstituentsData',
  )
  // Without this check an empty answer would pass, because the loop below would have nothing to
  // compare.
  expect(resultset.length).toBeGreaterThan(9)
  for (const { ScripData_NSE } of resultset)
    expect(instruments.find(1, ScripData_NSE.MAVOCode)?.sSymbol).toBe(ScripData_NSE.Symbol)

  const holders = await ask<{ SchemeName: string; PercHolding: string }[]>(
    `${onNse}/-/-/GetCompanyWiseMFHolding`,
  )
  const [greatest] = holders.resultset
  const scheme = schemes.find(({ name }) => name === greatest?.SchemeName)
  // The portfolio lists no more than ten holdings, so this works only with a fund that has the
  // company among its first ten.
  const portfolio = await ask<{ scheme_list: { company_name: string }[] }>(
    `mutualfund/scheme/portfolio?mfschemecode=${scheme?.textCode}&type=0`,
  )
  expect(portfolio.resultset.scheme_list.map(({ company_name }) => company_name)).toContain(
    'Reliance Industries',
  )
})

test('long lists have pages, and snapshots the market’s prices', async () => {
  const page = async (number: number) => (await ask(`NSE/${number}/10/GetAnnouncement`)).resultset
  const [first, second] = [await page(1), await page(2)]
  expect([first.length, second.length]).toEqual([10, 10])
  // Two full pages could still be the same page twice, so the first row must not turn up again.
  expect(second).not.toContainEqual(first[0])

  // The price has to be set before the snapshot is asked for. The old price is still expected to
  // be the close, which the new price does not replace.
  await phone.control('price', { exchange: 'NSE_EQ', token: reliance.nToken, price: 2900 })
  const reply = await fetch(`${phone.origin}/gateway/cds/1/v1/GetQuoteDetails`, {
    method: 'POST',
    headers: { ...headers, 'content-type': 'application/json' },
    body: JSON.stringify({ scrips: [{ mkt: 'NSE_EQ', token: String(reliance.nToken) }] }),
  })
  expect(await reply.json()).toMatchObject({
    ResponseObject: {
      resultset: [{ Price: '2900.00', OldPrice: prices.close(reliance).toFixed(2), MarketSegment: 'NSE_EQ' }],
    },
  })
})

test('deals are published on the day, and premiums name the exchange of the future, if any', async () => {
  const [deal] = (await ask('bse/bulk/06-Aug-2025/06-Aug-2025/1/10/GetBulkBlockDealData')).resultset
  expect(deal?.Date).toBe('06-Aug-2025')
  const lists = await Promise.all(
    ['premium', 'discount'].map((mode) => ask(`${mode}/-/1/900/GetPremiumDiscountData`)),
  )
  const rows = lists.flatMap(({ resultset }) => resultset)
  // A dash means that there is no future on that exchange. Each row becomes a word made of the
  // exchanges it names, and a row with both would give NSEBSE.
  const kinds = rows.map(
    (row) => `${row.ScripData_NSE === '-' ? '' : 'NSE'}${row.ScripData_BSE === '-' ? '' : 'BSE'}`,
  )
  // All three cases must occur, and no row may name both exchanges.
  expect([...new Set(kinds)].sort()).toEqual(['', 'BSE', 'NSE'])
})
