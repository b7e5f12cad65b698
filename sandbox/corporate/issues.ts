import { clock, DAY, momentOf } from '../clock'
import { chance } from '../random'

/** A company that sells its shares to the public for the first time. */
export interface Issue {
  code: string
  name: string
  /** The band in which bids must lie; both ends are the same when the price is fixed. */
  low: number
  high: number
  /** The step between two prices. */
  tick: number
  /** Shares per lot. */
  lot: number
  /** The fewest lots of a bid. */
  leastLots: number
  /** Companies without a picture of their own have none. */
  hasLogo: boolean
  /** Employees get their discount in per cent, not in rupees. */
  discountsInPercent: boolean
  /** Shares are set aside for those of its parent company, and for its customers. */
  hasReserved: boolean
  faceValue: number
  /** Crores of rupees. */
  size: number
  registrar: string
  exchange: 'NSE' | 'BSE'
  /** Bids are taken from the first morning to the last afternoon. */
  opens: number
  closes: number
  /** Bids may be handed in before it opens. */
  early: boolean
  reviews: string
}

const FIRST = momentOf('2024-01-01')
const EVERY = 5 * DAY
/** Longer than that, so that there is always one to bid for. */
const LASTS = 7 * DAY
/** Applications are taken from 10 to 5. */
export const biddingHours = ['10:00', '17:00'] as const
const HOUR = DAY / 24

const firstNames = ['Amber', 'Banyan', 'Cobalt', 'Dhanush', 'Evergreen', 'Falcon', 'Gulmohar', 'Indigo Hills']
const trades = ['Foods', 'Solar', 'Diagnostics', 'Logistics', 'Homes', 'Robotics', 'Textiles']
const registrars = ['Practice Registry Services', 'Deccan Share Registry', 'Coastline Intime']

function issue(count: number): Issue {
  const luck = chance(`issue ${count}`)
  const first = FIRST + count * EVERY
  const high = luck.whole(40, 900)
  const fixed = luck.next() < 0.2
  return {
    code: `IPO${count}`,
    name: `${firstNames[count % firstNames.length]} ${trades[count % trades.length]} Limited`,
    low: fixed ? high : Math.floor(high * 0.95),
    high,
    // A lot costs just below fifteen thousand rupees.
    lot: Math.floor(14_900 / high),
    tick: [1, 0.05, 0.5][count % 3] ?? 1,
    leastLots: count % 4 === 3 ? 2 : 1,
    hasLogo: count % 3 !== 0,
    discountsInPercent: count % 2 === 1,
    hasReserved: count % 3 === 1,
    faceValue: luck.pick([1, 2, 5, 10]),
    size: luck.whole(60, 4000),
    registrar: luck.pick(registrars),
    exchange: luck.pick(['NSE', 'NSE', 'BSE']),
    opens: first + 10 * HOUR,
    closes: first + LASTS - 7 * HOUR,
    early: count % 2 === 0,
    reviews: luck.pick(['Subscribe', 'Neutral', 'Select']),
  }
}

const running = () => Math.floor((clock.now() - FIRST) / EVERY)

export interface Issues {
  open: Issue[]
  coming: Issue[]
  past: Issue[]
}

/** What the public can buy now and soon, and the last that it could. */
export function issues(): Issues {
  const around = Array.from({ length: 18 }, (_, i) => issue(running() + 3 - i)).reverse()
  const now = clock.now()
  return {
    open: around.filter(({ opens, closes }) => opens <= now && now <= closes),
    coming: around.filter(({ opens }) => opens > now),
    past: around.filter(({ closes }) => closes < now).reverse(),
  }
}

export function findIssue(code: string): Issue | undefined {
  const count = /^IPO(\d{1,4})$/.exec(code)?.[1]
  return count === undefined ? undefined : issue(Number(count))
}

export const isFixed = ({ low, high }: Issue): boolean => low === high
