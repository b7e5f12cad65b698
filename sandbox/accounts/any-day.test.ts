/*
 * Starts the practice market at many dates and checks that a new client finds the same orders,
 * tradable instruments and moving prices each time. `begin` sets the shared clock and resets the
 * clients, so the cases depend on running one after the other. Each case then buys every listed
 * instrument, lets months pass and checks that the expired positions are settled.
 */
import { expect, test } from 'vitest'
import { clock, DAY, momentOf, momentOfSeconds, stamp } from '../clock'
import { latestArticles } from '../corporate/articles'
import { issues } from '../corporate/issues'
import { newFunds } from '../corporate/schemes'
import { place } from '../exchange/book'
import { look } from '../exchange/exchange'
import { fundsOf } from '../exchange/funds'
import { instruments } from '../market/instruments'
import { prices } from '../market/prices'
import { segmentList } from '../market/segments'
import { clients } from './client'
import { watchlists } from './documents'
import { resetClients } from './practice-clients'

const awkward = [
  ['an expiry day, after the close', '2025-06-24 15:31'],
  ['a Saturday', '2026-12-26 17:00'],
  ['a holiday', '2027-01-26 09:15'],
  ['the last second of a year', '2026-12-31 23:59:59'],
  ['the first second of a year', '2027-01-01 00:00:00'],
  ['the end of a short month', '2027-02-28 23:59'],
  ['a leap day', '2028-02-29 09:14:59'],
  ['the day of the monthly plans', '2030-03-05 12:00'],
] as const
/** Every weekday and hour, and all parts of the month, through two years. */
const spread = Array.from(
  { length: 24 },
  (_, i) => ['any day', stamp(momentOf('2027-01-01') + i * 29.29 * DAY)] as const,
)

/**
 * The clock is set first, because the market and the clients are then brought to that time. The
 * client is looked up after the reset, so that the story is that of a newcomer.
 */
function begin(time: string) {
  clock.set(time, true)
  look()
  resetClients()
  const client = clients.find('ZOLT01')
  if (!client) throw new Error('ZOLT01 is missing')
  const story = client.ledger.orders.map(({ instrument, status }) => `${instrument.sSymbol} ${status}`)
  // A scrip that matches no instrument is dropped rather than reported, and so shows up as a
  // shorter list.
  const listed = (watchlists.get('ZOLT01-3')?.scrips ?? []).flatMap(
    ({ nMarketSegmentId, nToken }) =>
      instruments.find(segmentList.find(({ mask }) => mask === nMarketSegmentId)?.id ?? 0, nToken) ?? [],
  )
  return { client, story, listed }
}

/**
 * An ordinary Friday morning gives the order story against which the other dates are compared.
 */
const usual = begin('2025-06-27 11:00').story

test.each([...awkward, ...spread])('a newcomer finds the same living market on %s, %s', (_day, time) => {
  const { client, story, listed } = begin(time)
  expect(story).toEqual(usual)
  // Contracts that expire within a day don't count.
  expect(listed.filter(({ nExpiryDate }) => momentOfSeconds(nExpiryDate) > clock.now() + DAY)).toHaveLength(7)
  for (const list of [issues().open, newFunds().current, latestArticles()]) expect(list).not.toEqual([])

  // Enough cash that no purchase below fails for lack of funds.
  client.ledger.cash = 1e8
  const before = listed.map(prices.last)
  for (const instrument of listed) {
    const { lowest, last, highest } = prices.quote(instrument)
    expect(lowest <= last && last <= highest, instrument.sDerivitiveDesc).toBe(true)
    // Futures and options are ordered by the lot, the rest singly.
    const quantity = instrument.ExchangeSegment === 'NSE_FO' ? instrument.nRegularLot : 1
    const draft = {
      instrument,
      side: 'BUY',
      product: 'CARRYFORWARD',
      type: 'RL-MKT',
      price: 0,
      quantity,
    } as const
    expect(place(client, draft)).toMatchObject({ status: 'EXECUTED' })
  }
  clock.advance(5000)
  // Passes as soon as one price has moved.
  expect(listed.map(prices.last)).not.toEqual(before)

  // Left alone for months, it has settled what expired.
  clock.advance(100 * DAY)
  look()
  expect(client.ledger.positions.filter(({ carried }) => carried)).toEqual([])
  // Of the 1e8, the purchases and their settlement may use up less than a tenth.
  expect(fundsOf(client.ledger).available).toBeGreaterThan(9e7)
})
