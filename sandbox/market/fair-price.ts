import { momentOfSeconds } from '../clock'
import { scatter } from '../random'
import { companies } from './companies'
import { indices } from './indices'
import { toTick, type Instrument } from './instrument'
import { instruments } from './instruments'
import { segments } from './segments'
import { dice, wander } from './wandering'

/** Gives the price of an instrument at a moment; what follows something else asks for that one's price with it. */
export type PriceAt = (instrument: Instrument, moment: number) => number
type Rule = (moment: number, priceAt: PriceAt) => number

const YEAR = 365 * 86_400_000
const INTEREST = 0.065
const market = scatter('the whole market')

const ownWay =
  (instrument: Instrument, close: number, daily = 0.008): Rule =>
  (moment) =>
    close * Math.exp(daily * wander(scatterOf(instrument), moment) + 0.004 * wander(market, moment))

const scatterOf = (instrument: Instrument) => scatter(`${instrument.sExchange}${instrument.sSymbol}`)

function indexRule(instrument: Instrument, close: number): Rule {
  const index = indices.find(
    ({ segment, token }) => segment.id === instrument.nSegmentId && token === instrument.nToken,
  )
  if (!index?.members.length)
    return ownWay(instrument, close, /VIX/.test(instrument.sSymbol) ? 0.03 : undefined)
  const members = index.members.flatMap(({ company, weight }) => {
    const share = instruments.named(company.symbol, segments.nse.id)
    return share ? [{ share, part: weight / 100 / company.price }] : []
  })
  return (moment, priceAt) =>
    close * members.reduce((sum, { share, part }) => sum + part * priceAt(share, moment), 0)
}

/** The same share elsewhere costs nearly the same. */
function sisterRule(instrument: Instrument, close: number): Rule | undefined {
  const sister = instruments
    .byIsin(instrument.sISINCode)
    .find(({ nSegmentId }) => nSegmentId === segments.nse.id)
  if (!sister || sister === instrument) return
  const home = companies.find(({ symbol }) => symbol === sister.sSymbol)?.price ?? close
  const who = scatterOf(instrument)
  return (moment, priceAt) =>
    priceAt(sister, moment) * (close / home) * (1 + 0.0002 * dice(who, 0, Math.floor(moment / 4000)))
}

const yearsTo = (expiry: number, moment: number) => Math.max(momentOfSeconds(expiry) - moment, 60_000) / YEAR

function futureRule(instrument: Instrument, spot: Instrument): Rule {
  const [near, far] = instruments.legs(instrument)
  // A spread costs what the far month costs more than the near one.
  if (near && far) return (moment, priceAt) => priceAt(far, moment) - priceAt(near, moment)
  // The crowd's mood: the futures of some shares stand a little below what interest would ask for, some even below the share.
  const mood = 1 + 0.006 * dice(scatterOf(spot), 0, 0)
  return (moment, priceAt) =>
    priceAt(spot, moment) * mood * Math.exp(INTEREST * yearsTo(instrument.nExpiryDate, moment))
}

/** The area under the bell curve up to `x`. */
function bell(x: number): number {
  const t = 1 / (1 + 0.2316419 * Math.abs(x))
  const tail =
    0.3989422804 *
    Math.exp((-x * x) / 2) *
    t *
    (0.31938153 + t * (-0.356563782 + t * (1.781477937 + t * (-1.821255978 + t * 1.330274429))))
  return x > 0 ? 1 - tail : tail
}

/** How far the market expects the price to move in a year, as a part of it. */
export function volatilityOf({ sInstrumentName, nStrikePrice1 }: Instrument, price: number): number {
  const calm = /IDX/.test(sInstrumentName) ? 0.13 : /CUR/.test(sInstrumentName) ? 0.05 : 0.27
  const away = Math.log(Number(nStrikePrice1) / price)
  // Far strikes are dearer than the plain formula says, those below the market most.
  return calm * (1 + 2 * away * away - 0.4 * away)
}

function optionRule(instrument: Instrument, spot: Instrument): Rule {
  const strike = Number(instrument.nStrikePrice1)
  const call = instrument.sOptionType === 'CE' ? 1 : -1
  return (moment, priceAt) => {
    const price = priceAt(spot, moment)
    const years = yearsTo(instrument.nExpiryDate, moment)
    const spread = volatilityOf(instrument, price) * Math.sqrt(years)
    const up = (Math.log(price / strike) + INTEREST * years) / spread + spread / 2
    return (
      call * (price * bell(call * up) - strike * Math.exp(-INTEREST * years) * bell(call * (up - spread)))
    )
  }
}

/** Below it nobody may bid; only offers for sale have one. */
export const floorOf = (instrument: Instrument): number =>
  instrument.nSegmentId === segments.offers.id ? toTick(instrument, instruments.homePrice(instrument)) : 0

const rules = new WeakMap<Instrument, Rule>()

function makeRule(instrument: Instrument): Rule {
  const spot = instruments.underlying(instrument)
  if (spot) return instrument.sOptionType ? optionRule(instrument, spot) : futureRule(instrument, spot)
  const close = instruments.homePrice(instrument)
  if (instrument.nIsIndex) return indexRule(instrument, close)
  const rule = sisterRule(instrument, close) ?? ownWay(instrument, close)
  const floor = floorOf(instrument)
  // The price turns at the floor.
  return floor
    ? (moment, priceAt) => floor * Math.exp(Math.abs(Math.log(rule(moment, priceAt) / floor)))
    : rule
}

/** What an instrument is worth, in rupees and not yet in whole ticks. */
export function fairPrice(instrument: Instrument, moment: number, priceAt: PriceAt): number {
  let rule = rules.get(instrument)
  if (!rule) rules.set(instrument, (rule = makeRule(instrument)))
  return rule(moment, priceAt)
}
