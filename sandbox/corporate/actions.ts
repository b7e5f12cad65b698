import { clock, DAY, dayText, firstOfMonth, indianTime } from '../clock'
import { chance, practiceSeed } from '../random'
import { characterOf, faceValueOf, lastMonthOf, perShare, quarterOf, type Quarter } from './figures'
import type { Firm } from './firms'

export type ActionKind =
  'AGM' | 'EGM' | 'Board Meeting' | 'Dividend' | 'Split' | 'Bonus' | 'Rights' | 'Buy Back' | 'Change-of-Name'

/** Something that a company does, or will do, for all its shareholders on the same day. */
export interface Action {
  kind: ActionKind
  firm: Firm
  /** The morning of its day. */
  at: number
  announcedAt: number
  text: string
  /** "1:5"; of a split the face values before and after, "10:2". */
  ratio: string
  /** Rupees a share. */
  amount: number
}

/** Nobody meets on a weekend. */
function workday(moment: number): number {
  const { weekday } = indianTime(moment)
  return moment + (weekday === 6 ? 2 : weekday === 0 ? 1 : 0) * DAY
}

const dayIn = (year: number, dayOfYear: number) => workday(firstOfMonth(year, 1) + dayOfYear * DAY)

/** When the results of a quarter are published. */
export function resultsDay(firm: Firm, quarter: Quarter): number {
  const { year, month } = lastMonthOf(quarter)
  const end = firstOfMonth(year, month + 1)
  return workday(end + chance(`results ${firm.isin} ${quarter}`).whole(11, 43) * DAY)
}

/** The latest quarter about which everybody knows. */
export function latestQuarter(firm: Firm): Quarter {
  const { year, month } = indianTime()
  const running = quarterOf(year, month)
  return resultsDay(firm, running - 1) <= clock.now() ? running - 1 : running - 2
}

/** The last year whose accounts are published. */
export const latestYear = (firm: Firm): number => Math.floor(latestQuarter(firm) / 4)

const quarterNames = ['March', 'June', 'September', 'December']
export const quarterName = (quarter: Quarter): string =>
  `${quarterNames[quarter % 4] ?? ''} ${lastMonthOf(quarter).year} quarter`

/** Seldom things: how many companies in a hundred do it in a year, and how it is told. */
const seldom: readonly [
  kind: ActionKind,
  often: number,
  ratios: readonly string[],
  text: (ratio: string) => string,
][] = [
  ['EGM', 25, [''], () => 'Extraordinary general meeting to approve the appointment of directors'],
  ['Bonus', 5, ['1:1', '1:2', '2:1', '1:5'], (ratio) => `Bonus issue in the ratio of ${ratio}`],
  ['Rights', 4, ['1:8', '3:20', '1:15'], (ratio) => `Rights issue in the ratio of ${ratio}`],
  ['Buy Back', 4, [''], () => 'Tender Offer'],
  ['Change-of-Name', 2, [''], () => 'The name of the company has changed'],
]

function planOf(firm: Firm, year: number): Action[] {
  const luck = chance(`actions ${firm.isin} ${year}`)
  const actions: Action[] = []
  const add = (kind: ActionKind, at: number, noticeDays: number, text: string, more: Partial<Action> = {}) =>
    actions.push({ kind, firm, at, announcedAt: at - noticeDays * DAY, text, ratio: '', amount: 0, ...more })

  for (const quarter of [-1, 0, 1, 2].map((step) => year * 4 + step))
    add('Board Meeting', resultsDay(firm, quarter), 14, `Quarterly results of the ${quarterName(quarter)}`)

  const meeting = dayIn(year, luck.whole(195, 265))
  add('AGM', meeting, 24, `Annual general meeting for the year that ended in March ${year}`)
  const dividend = Math.round(perShare(firm, year) * characterOf(firm).payout * 10) / 10
  if (dividend > 0) {
    const text = `Final dividend of Rs. ${dividend.toFixed(2)} per share`
    const at = workday(meeting - 12 * DAY)
    const announcedAt = resultsDay(firm, year * 4)
    add('Dividend', at, 0, text, { announcedAt, amount: dividend })
  }
  if (dividend > 0 && luck.next() < 0.5) {
    const amount = Math.max(0.1, Math.round(dividend * 4) / 10)
    const text = `Interim dividend of Rs. ${amount.toFixed(2)} per share`
    add('Dividend', dayIn(year, luck.whole(3, 360)), 12, text, { amount })
  }
  const faceValue = faceValueOf(firm)
  if (luck.next() < 0.04 && faceValue < 10)
    add('Split', dayIn(year, luck.whole(3, 360)), 40, `Split of shares from Rs. 10 to Rs. ${faceValue}`, {
      ratio: `10:${faceValue}`,
    })
  for (const [kind, often, ratios, text] of seldom) {
    const [happens, day, ratio] = [luck.next() * 100 < often, luck.whole(3, 360), luck.pick(ratios)]
    if (happens) add(kind, dayIn(year, day), 30, text(ratio), { ratio })
  }
  return actions
}

const plans = new Map<string, Action[]>()

/** Calendars ask for the same years of the same companies again and again. */
function keptPlan(firm: Firm, year: number): Action[] {
  const key = `${practiceSeed.get()} ${firm.isin} ${year}`
  let plan = plans.get(key)
  if (!plan) plans.set(key, (plan = planOf(firm, year)))
  return plan
}

/** What a company has done or announced between two moments, the oldest first. */
export function actionsOf(firm: Firm, from: number, to: number): Action[] {
  const [first, last] = [indianTime(from).year, indianTime(to).year]
  const years = Array.from({ length: Math.max(0, last - first + 1) }, (_, i) => first + i)
  return years
    .flatMap((year) => keptPlan(firm, year))
    .filter(({ at, announcedAt }) => at >= from && at <= to && announcedAt <= clock.now())
    .sort((a, b) => a.at - b.at)
}

/** Today's still count: they can be attended. */
export const isUpcoming = ({ at }: Action): boolean => dayText(at) >= clock.today()
