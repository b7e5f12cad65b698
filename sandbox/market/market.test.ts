/*
 * Checks the market's instruments, prices and search at one fixed moment, 27 June 2025 at 11:00.
 * The clock, the held prices and the halts are shared state, so a test that changes them puts them
 * back at its end. The search cases at the bottom rely on this too, as the nearest expiries they
 * expect hold only for that date.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import { clock, contractDay, momentOfSeconds } from '../clock'
import { locatorOf, tickOf, type Instrument } from './instrument'
import { instruments, keyOf } from './instruments'
import { prices } from './prices'
import { search } from './search'
import { segmentList, segments } from './segments'
import { isin } from './shares'

beforeAll(() => clock.set('2025-06-27 11:00', true))

/**
 * `bySymbol` puts lasting rows before contracts, so without a filter a share or index wins over
 * its futures and options. Throwing names the missing symbol instead of passing undefined on to
 * the price checks.
 */
const only = (symbol: string, fits: (row: Instrument) => boolean = () => true): Instrument => {
  const found = instruments.bySymbol(symbol).find(fits)
  if (!found) throw new Error(`No such ${symbol}`)
  return found
}

describe('instruments', () => {
  test('are as many as in life, each with its own token in its segment', () => {
    // A key is the segment id times 1e10 plus the token, and tokens stay below 2 ** 32, so
    // segments cannot overlap. A set smaller than the list means that two rows share a key.
    const keys = new Set(instruments.all.map(({ nSegmentId, nToken }) => keyOf(nSegmentId, nToken)))
    expect(keys.size).toBe(instruments.all.length)
    expect(keys.size).toBeGreaterThan(150_000)
    // Tokens alone do repeat, as a currency contract has the same one on every exchange; hence the
    // segment in the key.
    const tokens = new Set(instruments.all.map(({ nToken }) => nToken))
    expect(tokens.size).toBeLessThan(keys.size)
    expect(new Set(instruments.all.map(({ nSegmentId }) => nSegmentId)).size).toBe(segmentList.length)
  })

  test('agree with themselves', () => {
    const wrong = instruments.all.filter((row) => {
      const option = row.sInstrumentName.startsWith('OPT')
      const dated = /^(OPT|FUT)/.test(row.sInstrumentName)
      const expiry = momentOfSeconds(row.nExpiryDate)
      return (
        option !== (row.sOptionType !== '') ||
        (option && row.nStrikePrice !== Math.round(Number(row.nStrikePrice1) * locatorOf(row))) ||
        (dated && (row.nExpiryDate1 !== contractDay(expiry) || expiry < clock.now())) ||
        (!dated && row.nExpiryDate !== 0) ||
        (row.nAssetToken !== 0 && !instruments.underlying(row)) ||
        (row.nSpread === 1 && instruments.legs(row).length !== 2) ||
        (row.sISINCode !== '' && isin(row.sISINCode.slice(0, -1)) !== row.sISINCode) ||
        !Number.isInteger(row.nPriceTick) ||
        row.nPriceTick < 1 ||
        row.nRegularLot < 1
      )
    })
    // Passes only when no row is wrong; the slice merely keeps a failure readable.
    expect(wrong.slice(0, 3)).toEqual([])
  })

  test('keep their tokens from day to day, and one company has one ISIN', () => {
    const july = instruments
      .bySymbol('RELIANCE')
      .filter((row) => row.nExpiryDate1 === '29JUL2025' && !row.nSpread)
    // Compares by identity: a contract that lives on must stay the same record when its shelf is
    // listed anew for another day.
    const found = () => july.filter((row) => instruments.find(row.nSegmentId, row.nToken) === row)
    // A contract can be found through the whole of its expiry day and is gone at midnight.
    clock.set('2025-07-29 23:59', true)
    expect(found()).toHaveLength(july.length)
    clock.set('2025-07-30 00:00', true)
    expect(found()).toEqual([])
    clock.set('2025-06-27 11:00', true)
    const listings = instruments.byIsin(only('INFY').sISINCode)
    expect(listings.map(({ ExchangeSegment }) => ExchangeSegment)).toEqual(['NSE_EQ', 'BSE_EQ'])
  })
})

describe('prices', () => {
  test('stay in ticks and inside of the day', () => {
    for (const row of ['RELIANCE', 'GOLD', 'USDINR', 'NIFTY', 'SENSEX'].flatMap((symbol) =>
      instruments.bySymbol(symbol).slice(0, 60),
    )) {
      const { last, high, low, close, lowest, highest } = prices.quote(row)
      // Dividing by a tick such as 0.05 seldom gives an exact whole number, hence the small
      // tolerance below.
      const ticks = last / tickOf(row)
      expect(Math.abs(ticks - Math.round(ticks)), row.sDerivitiveDesc).toBeLessThan(1e-4)
      expect(low <= last && last <= high && lowest <= close && close <= highest, row.sDerivitiveDesc).toBe(
        true,
      )
    }
  })

  test('what follows a price moves with it', () => {
    const share = only('RELIANCE', ({ nSegmentId }) => nSegmentId === segments.nse.id)
    const near = (row: Instrument) => row.nSegmentId === segments.nseFo.id && row.nExpiryDate1 === '29JUL2025'
    const future = only('RELIANCE', (row) => near(row) && row.sInstrumentName === 'FUTSTK' && !row.nSpread)
    const call = only(
      'RELIANCE',
      (row) => near(row) && row.sOptionType === 'CE' && row.nStrikePrice1 === '2800.00',
    )
    const put = only(
      'RELIANCE',
      (row) => near(row) && row.sOptionType === 'PE' && row.nStrikePrice1 === '2800.00',
    )
    const all = [future, call, put, only('NIFTY 50')]
    prices.set(share, 2700)
    const before = all.map(prices.last)
    // The strike of 2800 discounted over 32.2 days is about 2784, so at 2900 the call less the put
    // comes to about 116, checked to within half a rupee.
    prices.set(share, 2900)
    const after = all.map(prices.last)
    expect(after.map((price, at) => Math.sign(price - (before[at] ?? 0)))).toEqual([1, 1, -1, 1])
    // A call less its put is worth what the share is above the discounted strike.
    expect(prices.last(call) - prices.last(put)).toBeCloseTo(2900 - 2800 * Math.exp((-0.065 * 32.2) / 365), 0)
    prices.release()
  })

  test('repeat themselves, and a chart ends at the present price', () => {
    const share = only('INFY')
    const now = clock.now()
    // One step gives one candle, whose close is taken at 0.999 of the minute, 60 ms before now; so
    // it is only compared to within half a rupee.
    const [candle] = prices.history(share, now - 60_000, now, 60_000)
    expect(candle?.close).toBeCloseTo(prices.last(share), 0)
    // Setting the clock clears the remembered days, so the second quote is built from nothing and
    // must not depend on earlier looks.
    const [first, second] = [1, 2].map(() => {
      clock.set('2025-06-27 11:00', true)
      return prices.quote(share)
    })
    expect(first).toEqual(second)
  })

  test('of a halted segment stand still', () => {
    const share = only('INFY')
    prices.halt(share.nSegmentId)
    const before = prices.last(share)
    // The halt keeps the moment it began, and prices are computed for that moment however far the
    // clock runs. After `resume` they jump to the present hour.
    clock.advance(3_600_000)
    expect(prices.last(share)).toBe(before)
    prices.resume(share.nSegmentId)
    expect(prices.last(share)).not.toBe(before)
    clock.set('2025-06-27 11:00', true)
  })
})

test.each([
  ['reli', 'RELIANCE EQ'],
  ['bajaj-auto', 'BAJAJ-AUTO EQ'],
  ['m&m', 'M&M EQ'],
  ['RELI FUT', 'RELIANCE 29JUL2025 FUT'],
  ['banknifty 48000 ce', 'BANKNIFTY 29JUL2025 48000.00 CE'],
  ['nifty jul fut', 'NIFTY 29JUL2025 FUT'],
  ['GOLD COMMDTY', 'GOLD 04JUL2025 FUT'],
  ['48000 pe jul bankn', 'BANKNIFTY 29JUL2025 48000.00 PE'],
  ['usdinr', 'USDINR 27JUN2025 FUT'],
  ['', undefined],
  ['%/..', undefined],
])('"%s" finds %s first', (text, first) => {
  // Takes the contract behind the "--"; without a hit the whole chain gives undefined, as the last
  // two cases expect.
  expect(search({ text })[0]?.sDerivitiveDesc.split('--')[1]).toBe(first)
})
