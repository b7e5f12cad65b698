import { clock, DAY, dayText, momentOf } from '../clock'
import { companies, type Company, type Sector } from '../market/companies'
import { isin } from '../market/shares'
import { wander } from '../market/wandering'
import { chance, scatter } from '../random'
import { pastDays } from './activity'

/** A mutual-fund scheme. Orders know it by `code`, analytics and offers by `textCode`. */
export interface Scheme {
  code: string
  textCode: string
  name: string
  type: string
  house: House
  /** Profits stay in it, or are paid out. */
  option: 'G' | 'D'
  isin: string
  launchedAt: number
  /** What a unit cost on the first day; what a plan earns in a year; how much the market shakes it. */
  faceValue: number
  growth: number
  swing: number
  /** Crores of rupees. */
  size: number
  minimum: number
  /** What it has bought, as parts of a hundred; nothing for those that lend money. */
  holdings: readonly { company: Company; percent: number }[]
}

export interface House {
  code: string
  name: string
}

export const houses: readonly House[] = [
  { code: 'DECCAN', name: 'Deccan Mutual Fund' },
  { code: 'HILLTOP', name: 'Hilltop Mutual Fund' },
  { code: 'COAST', name: 'Coast Mutual Fund' },
  { code: 'MEADOW', name: 'Meadow Mutual Fund' },
]

export const optionNames = { G: 'Growth', D: 'IDCW' }

/** Whose shares a plan buys; without one it buys none. */
type Taste = ((company: Company) => boolean) | undefined
const large = ({ weight }: Company) => weight > 0
const middle = ({ weight, lot }: Company) => !weight && lot > 0
const small = ({ weight, lot }: Company) => !weight && !lot
const any = () => true
const only =
  (...sectors: Sector[]) =>
  ({ sector }: Company) =>
    sectors.includes(sector)

const plans: readonly [name: string, type: string, growth: number, swing: number, taste: Taste][] = [
  ['Bluechip Equity', 'EQUITY', 0.12, 0.008, large],
  ['Midcap Opportunities', 'EQUITY', 0.15, 0.01, middle],
  ['Small Company', 'EQUITY', 0.16, 0.012, small],
  ['Flexi Cap', 'EQUITY', 0.13, 0.009, any],
  ['Banking & Financial Services', 'EQUITY', 0.11, 0.011, only('BANK', 'FINANCE')],
  ['Technology', 'EQUITY', 0.14, 0.012, only('IT')],
  ['Nifty 50 Index', 'EQUITY', 0.12, 0.008, large],
  ['Tax Saver', 'ELSS', 0.13, 0.009, any],
  ['Balanced Advantage', 'HYBRID', 0.1, 0.005, large],
  ['Equity Savings', 'HYBRID', 0.08, 0.003, large],
  ['Corporate Bond', 'DEBT', 0.072, 0.0006, undefined],
  ['Gilt', 'DEBT', 0.07, 0.0012, undefined],
  ['Liquid', 'LIQUID', 0.066, 0.00002, undefined],
  ['Overnight', 'LIQUID', 0.062, 0.00001, undefined],
  ['Gold Savings', 'OTHERS', 0.09, 0.006, undefined],
]

function holdingsOf(name: string, taste: Taste): Scheme['holdings'] {
  if (!taste) return []
  const luck = chance(`holdings ${name}`)
  const chosen = companies.filter(taste).filter(() => luck.next() < 0.6)
  const shares = chosen
    .slice(0, 30)
    .map((company) => ({ company, part: company.weight + luck.between(0.5, 2) }))
  const total = shares.reduce((sum, { part }) => sum + part, 0)
  return shares
    .map(({ company, part }) => ({ company, percent: Number(((95 * part) / total).toFixed(2)) }))
    .sort((a, b) => b.percent - a.percent)
}

const fundIsin = (number: number) =>
  isin(`INF${String(number).padStart(3, '0').slice(-3)}K01${String(number % 97).padStart(2, '0')}`)

type Plan = (typeof plans)[number]

function schemeOf(
  house: House,
  [name, type, growth, swing, taste]: Plan,
  option: 'G' | 'D',
  number: number,
  launchedAt: number,
): Scheme {
  const isLiquid = type === 'LIQUID'
  return {
    code: `${house.code}-${number}${option}`,
    textCode: String(20_000 + number * 2 + (option === 'G' ? 0 : 1)),
    name: `${house.name.replace(/ Mutual Fund$/, '')} ${name} Fund - ${optionNames[option]}`,
    type,
    house,
    option,
    isin: fundIsin(number * 2 + (option === 'G' ? 0 : 1)),
    launchedAt,
    faceValue: isLiquid ? 1000 : 10,
    growth: option === 'G' ? growth : 0.01,
    swing,
    size: Math.round(chance(`size ${house.code} ${name}`).between(400, 30_000)),
    minimum: type === 'ELSS' ? 500 : 1000,
    holdings: holdingsOf(`${house.code} ${name}`, taste),
  }
}

/** All that can be bought every day. */
export const schemes: readonly Scheme[] = houses.flatMap((house, h) =>
  plans.flatMap((plan, p) => {
    const number = 101 + h * plans.length + p
    const launchedAt = momentOf(`${chance(`launch ${number}`).whole(2004, 2021)}-06-01`)
    return (['G', 'D'] as const).map((option) => schemeOf(house, plan, option, number, launchedAt))
  }),
)

const themes: readonly Plan[] = [
  ['Manufacturing', 'EQUITY', 0.13, 0.01, only('AUTO', 'CAPITAL GOODS', 'METAL')],
  ['Consumption', 'EQUITY', 0.12, 0.008, only('FMCG', 'CONSUMER')],
  ['Healthcare', 'EQUITY', 0.13, 0.01, only('PHARMA', 'HEALTHCARE')],
  ['Energy', 'EQUITY', 0.11, 0.01, only('ENERGY', 'POWER')],
  ['Multi Asset', 'HYBRID', 0.1, 0.005, any],
]

/** A new fund can be applied for at its first price for two weeks, and there is a new one every six days. */
const FIRST_OFFER = momentOf('2024-01-01')
const EVERY = 6 * DAY
const OPEN_FOR = 14 * DAY
const offerNumber = 1000

export interface Offer {
  scheme: Scheme
  from: number
  to: number
}

function offer(count: number): Offer {
  const from = FIRST_OFFER + count * EVERY
  const house = houses[count % houses.length] ?? { code: '', name: '' }
  const plan = themes[count % themes.length] ?? themes[0]
  if (!plan) throw new Error('Nothing to offer')
  const to = from + OPEN_FOR
  return { from, to, scheme: schemeOf(house, plan, 'G', offerNumber + count, to) }
}

/** What can be done with a scheme: as a rule everything, in demat form ("D") as well as on paper ("P"). */
export const allowedFor = ({ name, launchedAt }: Scheme) => ({
  purchase: !name.startsWith('Meadow Gold Savings') && clock.now() >= launchedAt - OPEN_FOR,
  redemption: !name.startsWith('Meadow Equity Savings'),
  modes: name.startsWith('Meadow Technology') ? 'P' : name.startsWith('Meadow Gilt') ? 'D' : 'DP',
  plans: clock.now() > launchedAt,
})

/** Offers that are open, and those of the coming weeks. */
export function newFunds(): { current: Offer[]; coming: Offer[] } {
  const latest = Math.floor((clock.now() - FIRST_OFFER) / EVERY)
  const around = [-2, -1, 0, 1, 2].map((step) => offer(latest + step))
  return {
    current: around.filter(({ from, to }) => from <= clock.now() && clock.now() < to),
    coming: around.filter(({ from }) => from > clock.now()),
  }
}

/** Who has bought a new fund keeps it after the offer. */
export function findScheme(code: string): Scheme | undefined {
  const known = schemes.find((scheme) => scheme.code === code || scheme.textCode === code)
  if (known) return known
  const number = Number(/-(\d{4,})G$/.exec(code)?.[1] ?? (Number(code) - 20_000) / 2)
  if (!Number.isInteger(number) || number < offerNumber || number > 9000) return undefined
  const { scheme } = offer(number - offerNumber)
  return scheme.code === code || scheme.textCode === code ? scheme : undefined
}

const YEAR = 365.25 * DAY

/** The value of a unit, as worked out at the end of a day. */
export function navAt({ code, launchedAt, faceValue, growth, swing }: Scheme, moment: number): number {
  if (moment <= launchedAt) return faceValue
  const closing = momentOf(dayText(moment), '15:30')
  const shaken = wander(scatter(code), closing) - wander(scatter(code), launchedAt)
  return Number((faceValue * Math.exp((growth * (closing - launchedAt)) / YEAR + swing * shaken)).toFixed(4))
}

/** The last day whose value is published: that of the last trading day. */
export const navDay = (): number => pastDays(1)[0] ?? clock.now()
export const navOf = (scheme: Scheme): number => navAt(scheme, navDay())

/** Per cent a year over the last `years`; nothing when the scheme is younger. */
export function returnOver(scheme: Scheme, years: number): number | undefined {
  const from = navDay() - years * YEAR
  if (from < scheme.launchedAt) return undefined
  const ratio = navOf(scheme) / navAt(scheme, from)
  return Number((100 * (years < 1 ? (ratio - 1) / years : ratio ** (1 / years) - 1)).toFixed(2))
}
