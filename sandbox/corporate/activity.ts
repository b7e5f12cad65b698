import { clock, DAY, dayText, indianTime, momentOf } from '../clock'
import { companies } from '../market/companies'
import { wander } from '../market/wandering'
import { chance, scatter } from '../random'
import { firmOfSymbol, firms, type Firm } from './firms'

/** The last trading days before today, the latest first. */
export function pastDays(count: number): number[] {
  const days: number[] = []
  for (let day = momentOf(clock.today()) - DAY; days.length < count; day -= DAY)
    if (![0, 6].includes(indianTime(day).weekday)) days.push(day)
  return days
}

export interface Flow {
  bought: number
  sold: number
  net: number
}

/** Crores that a group of big investors put into, and took out of, one kind of paper on a day. */
export function flowOf(who: string, day: number, size: number): Flow {
  const luck = chance(`flow ${who} ${dayText(day)}`)
  const [bought, sold] = [luck.between(0.7, 1.3) * size, luck.between(0.7, 1.3) * size]
  return { bought, sold, net: bought - sold }
}

export interface Deal {
  firm: Firm
  day: number
  buys: boolean
  quantity: number
  price: number
  client: string
}

const investors = ['Harbour', 'Lantern', 'Northfield', 'Silverline', 'Teak Tree', 'Crestview', 'Monsoon']
const forms = ['Capital LLP', 'Investments Pvt Ltd', 'Master Trust', 'Opportunities Scheme']

/** Big deals that had to be published: "bulk" ones of the open market, "block" ones of the special window. */
export function dealsOf(exchange: string, kind: string, day: number): Deal[] {
  const luck = chance(`${exchange} ${kind} ${dayText(day)}`)
  return Array.from({ length: kind === 'block' ? luck.whole(1, 5) : luck.whole(4, 14) }, () => {
    const company = luck.pick(companies)
    return {
      firm: firmOfSymbol(company.symbol),
      day,
      buys: luck.next() < 0.5,
      quantity: Math.round((luck.between(2, 40) * 1e7) / company.price),
      price: Number((company.price * luck.between(0.97, 1.03)).toFixed(2)),
      client: `${luck.pick(investors)} ${luck.pick(forms)}`,
    }
  }).filter((deal): deal is Deal => deal.firm !== undefined)
}

const places: readonly [id: string, name: string, country: string, home: number][] = [
  ['1', 'Dow Jones', 'USA', 38_654.42],
  ['2', 'Nasdaq Composite', 'USA', 15_628.95],
  ['3', 'S&P 500', 'USA', 4958.61],
  ['4', 'FTSE 100', 'United Kingdom', 7615.54],
  ['5', 'DAX', 'Germany', 16_918.21],
  ['6', 'GIFT NIFTY', 'India', 22_140.5],
  ['7', 'NIKKEI 225', 'Japan', 36_158.02],
  ['8', 'Hang Seng', 'Hong Kong', 15_533.56],
  ['9', 'Straits Times', 'Singapore', 3179.79],
  ['10', 'Shanghai Composite', 'China', 2730.15],
]

/** Stock markets elsewhere; they wander as the practice market does. */
export const worldIndices = () =>
  places.map(([id, name, country, home]) => {
    const level = (moment: number) => home * Math.exp(0.007 * wander(scatter(name), moment))
    return { id, name, country, price: level(clock.now()), close: level(momentOf(clock.today())) }
  })

export interface Merger {
  from: Firm
  into: Firm
  at: number
  /** A part of the company goes its own way, instead of two becoming one. */
  parts: boolean
  ratio: string
}

const WEEK = 7 * DAY

/** About every second week somebody merges. */
export function mergersOf(from: number, to: number): Merger[] {
  const mergers: Merger[] = []
  for (let week = Math.ceil(from / WEEK); week * WEEK <= to; week++) {
    const luck = chance(`merger ${week}`)
    const [gone, taken] = [luck.pick(firms), firmOfSymbol(luck.pick(companies).symbol)]
    if (luck.next() < 0.5 || !taken || gone === taken) continue
    const [at, parts] = [week * WEEK, luck.next() < 0.3]
    mergers.push({ from: gone, into: taken, at, parts, ratio: `${luck.whole(1, 9)}:${luck.whole(10, 40)}` })
  }
  return mergers
}
