import { clock, DAY, spelledDay } from '../../clock'
import { actionsOf, isUpcoming, type Action, type ActionKind } from '../../corporate/actions'
import { faceValueOf } from '../../corporate/figures'
import { knownFirms, type Firm } from '../../corporate/firms'
import type { Route } from '../../http/router'
import { pageOf } from '../gateway'
import { aboutCompany, company, corporate, decimal, rows, scripsOf, spanOf, type Row } from './reply'

/** Closed for a week, so that it is clear who may vote and who gets the dividend. */
const closure = ({ at }: Action) => ({ from: spelledDay(at - 6 * DAY), to: spelledDay(at) })

const meeting = (action: Action): Row => ({
  AnnouncementDate: spelledDay(action.announcedAt),
  GMDate: spelledDay(action.at),
  ClosureStartDate: closure(action).from,
  ClosureEndDate: closure(action).to,
  Description: action.text,
})

/** Every kind has its own names for the same things. */
const rowOf: Record<Exclude<ActionKind, 'Change-of-Name'> | 'Book Closure', (action: Action) => Row> = {
  AGM: meeting,
  EGM: meeting,
  'Board Meeting': ({ at, text }) => ({ BMDate: spelledDay(at), Note: text }),
  'Book Closure': (action) => ({
    Announcementdate: spelledDay(action.announcedAt),
    BcFromDate: closure(action).from,
    BcToDate: closure(action).to,
    Agenda: action.text,
  }),
  Split: ({ at, announcedAt, ratio }) => ({
    Splitratio: ratio,
    Recorddate: spelledDay(at),
    AnnouncementDate: spelledDay(announcedAt),
    Splitdate: spelledDay(at),
    Fvbefore: ratio.split(':')[0],
    Fvafter: ratio.split(':')[1],
  }),
  Dividend: ({ firm, at, announcedAt, amount, text }) => ({
    Divper: decimal((100 * amount) / faceValueOf(firm)),
    Divdate: spelledDay(at),
    Remark: text,
    Recorddate: spelledDay(at),
    AnnouncementDate: spelledDay(announcedAt),
    Divamount: decimal(amount),
  }),
  Bonus: ({ at, announcedAt, ratio, text }) => ({
    BonusRatio: ratio,
    RecordDate: spelledDay(at),
    Remark: text,
    // Spelled so.
    AnnoucementDate: spelledDay(announcedAt),
    BonusDate: spelledDay(at),
  }),
  Rights: ({ at, ratio }) => ({ Rightsratio: ratio, Recorddate: spelledDay(at) }),
  'Buy Back': ({ announcedAt, text }) => ({ offertype: text, AnnouncementDate: spelledDay(announcedAt) }),
}

function list(firm: Firm, kind: keyof typeof rowOf, [from, to]: [number, number]): Row[] {
  // The register is closed for the general meeting.
  const wanted = kind === 'Book Closure' ? 'AGM' : kind
  return actionsOf(firm, from, to)
    .filter((action) => action.kind === wanted)
    .map((action) => ({
      ...rowOf[kind](action),
      ...(kind === 'Bonus' ? {} : { Upcoming: isUpcoming(action) }),
    }))
}

const always = (): [number, number] => [clock.now() - 3 * 365 * DAY, clock.now() + 365 * DAY]

/** `:count` is the most that is wanted; the oldest come first, and the latest are kept. */
const between = (kind: keyof typeof rowOf, method: string, tail = ':count'): Route =>
  aboutCompany(`${company}/:from/:to/${tail}/${method}`, (firm, params) =>
    list(firm, kind, spanOf(params)).slice(-(Number(params.count) || 100)),
  )

const allOf = (kind: keyof typeof rowOf, method: string): Route =>
  aboutCompany(`${company}/${method}`, (firm) => list(firm, kind, always()))

/** What the well-known companies do in a while; the earliest first. */
export const marketActions = ([from, to]: [number, number]): Action[] =>
  knownFirms.flatMap((firm) => actionsOf(firm, from, to)).sort((a, b) => a.at - b.at)

export const eventRow = ({ firm, kind, at, text }: Action): Row => ({
  Title: firm.name,
  EventType: kind,
  EventDate: spelledDay(at),
  Description: text,
  ...scripsOf(firm),
})

/** A calendar has room for so many of a day. */
function fewADay(actions: readonly Action[], most: number): Action[] {
  const counts = new Map<number, number>()
  return actions.filter(({ at }) => {
    const count = (counts.get(at) ?? 0) + 1
    counts.set(at, count)
    return count <= most
  })
}

export const routes = [
  aboutCompany(`:kind/:from/:to/${company}/:page/:size/GetAGMEGMData`, (firm, params) =>
    pageOf(list(firm, params.kind === 'EGM' ? 'EGM' : 'AGM', spanOf(params)), params.page, params.size),
  ),
  between('Board Meeting', 'GetBoardMeetingsData', ':page/:count'),
  between('Split', 'GetSpiltstData'),
  between('Dividend', 'GetDividentData'),
  between('Bonus', 'GetBonusData'),
  allOf('Book Closure', 'GetBookClosure'),
  allOf('Rights', 'GetRightsData'),
  allOf('Buy Back', 'GetBuyBack'),
  /** The calendar marks every day of a month, so a page of rows would leave most of them empty. */
  corporate(':from/:to/:segment/:most/:page/:size/GetMarketEventData', ({ params }) =>
    rows(fewADay(marketActions(spanOf(params)), Number(params.most) || 25).map(eventRow)),
  ),
]
