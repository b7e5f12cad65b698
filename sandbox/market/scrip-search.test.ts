/*
 * Sends lookup calls to the test broker, as paths and bodies, and checks which rows come back and
 * in what order. The clock is set before the tests run, because expected expiries such as
 * 01JUL2025 are the ones that follow 27 June 2025. Each test goes through ask, which insists on a
 * true status; the text searches shorten their hits with first.
 */
import { beforeAll, expect, test } from 'vitest'
import { clock } from '../clock'
import { brokerForTests } from '../testing/test-broker'
import type { Instrument } from './instrument'
import { instruments } from './instruments'

const broker = brokerForTests()
beforeAll(() => clock.set('2025-06-27 11:00', true))

interface Found {
  hits: { hits: { _source: Instrument }[] }
  aggregations: {
    optsym: { buckets: { key: { symbol: string }; optexp: { buckets: { key: string }[] } }[] }
  }
}

/**
 * T is a cast and not a check: the status is tested here, the shape of the result is left to the
 * caller.
 */
async function ask<T>(method: string, path: string, body?: object): Promise<T> {
  const answer = await broker.newPhone().call(method, `nontransactional/1/v1/${path}`, body)
  expect(answer.body.status).toBe(true)
  return answer.body.result as T
}

/**
 * Cuts the hits to two, so toHaveLength(2) below means at least two.
 */
const first = async (path: string) => {
  const { hits } = await ask<Found>('GET', path)
  return hits.hits.map(({ _source }) => _source.sDerivitiveDesc.split('--')[1]).slice(0, 2)
}

const NSE = 3

test('rows are found by what is typed, by symbol and by underlying', async () => {
  expect(await first('getScripLookUp/M%26M/-1/0/25/true')).toEqual(['M&M EQ', 'M&M A'])
  // The encoded slash and question mark must stay inside one part of the path; decoded, the text
  // reads A/B?.. FUT and fits no row.
  expect(await first('getScripLookUp/A%2FB%3F..%20FUT/-1/0/25/true')).toEqual([])
  expect(await first(`getScripFromInstrumentAndExchange/EQU/null/BAJAJ-AUTO/${NSE}`)).toEqual([
    'BAJAJ-AUTO EQ',
  ])
  expect(await first('getScripFromInstrumentAndExchange/null/29JUL2025/INFY')).toHaveLength(2)
  expect(await first('getScripbyAssetToken/26000/FUTIDX')).toEqual([
    'NIFTY 29JUL2025 FUT',
    'NIFTY 26AUG2025 FUT',
  ])
})

test('expiries come by underlying, the next one first', async () => {
  for (const path of [`getDistinctExpiry/NIFTY/OPT/${NSE}`, `getDistinctExpirybyToken/26000/OPTIDX/${NSE}`]) {
    const [nifty] = (await ask<Found>('GET', path)).aggregations.optsym.buckets
    expect(nifty?.key.symbol).toBe('NIFTY')
    expect(nifty?.optexp.buckets.slice(0, 2)).toEqual([{ key: '01JUL2025' }, { key: '08JUL2025' }])
  }
})

test('named scrips come in the order in which they were named', async () => {
  const scrips = ['TCS', 'INFY'].flatMap((symbol) => instruments.bySymbol(symbol).slice(0, 1))
  const named = [...scrips.map((row) => ({ mkt: row.ExchangeSegment, token: String(row.nToken) }))]
  // An unknown token, an unknown market and a null must drop out without disturbing the order of
  // the two real rows.
  const rows = await ask<Instrument[]>('POST', 'getScripbytokenandMktSegId', {
    scrips: [named[0], { mkt: 'NSE_EQ', token: '0' }, { mkt: 'nowhere' }, null, named[1]],
  })
  expect(rows).toEqual(scrips)
  // Two, since listShares gives the NSE and the BSE row of a company the same ISIN.
  expect(await ask('POST', 'getScripbyISIN', { isin: [scrips[0]?.sISINCode] })).toHaveLength(2)
})

test('the list of indices names their segments as masks', async () => {
  const list = await ask<object[]>('GET', 'getIndexDetails')
  expect(list[0]).toMatchObject({ nMarketSegmentId: 1, nToken: 26000, sIndex: 'NIFTY', cIsIndex: 'Y' })
})
