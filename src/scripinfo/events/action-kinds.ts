import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { CDSServicesProvider, rowsOf } from '@/services/corporate-data'
import type {
  BoardMeeting,
  BonusIssue,
  BookClosure,
  BuyBack,
  CDSResponse,
  Dividend,
  GeneralMeeting,
  RightsIssue,
  Split,
} from '@/services/records'
import type { Labelled } from '../shared/labelled'

/** "05-Mar-2024" → "05 Mar '24" */
function dateText(date: string) {
  const [, day, month, year] = /^(\d\d).(\w{3}).\d\d(\d\d)/.exec(date) ?? []
  return day ? `${day} ${month!} '${year!}` : '-'
}
/** "05-Mar-2024" → "05 Mar'24" */
const closeDateText = (date: string) => dateText(date).replace(" '", "'")
const rangeText = (from: string, to: string) => `${dateText(from)} - ${dateText(to)}`

/** A corporate action as its list and its sheet show it. */
export interface CorporateAction {
  heading: string
  /** The second line of its row. */
  line?: Labelled
  isUpcoming: boolean
  /** What the sheet adds; an action without any has no sheet. */
  details?: readonly Labelled[]
}

interface Period {
  /** "27-Jun-2025" */
  from: string
  to: string
}

export interface ActionKind {
  value: string
  text: string
  /** What it is called when one is ahead; a kind without is not counted. */
  upcoming?: string
  /** Resolves with the latest first. `company` is "/NSE_EQ/2885". */
  load(company: string, period: Period): Promise<CorporateAction[]>
}

function kind<Row extends object>(
  [value, text, upcoming]: [value: string, text: string, upcoming?: string],
  request: (company: string, period: Period) => Promise<CDSResponse<Row[]>>,
  show: (row: Row) => Omit<CorporateAction, 'isUpcoming'>,
): ActionKind {
  const actionOf = (row: Row) => ({
    ...show(row),
    isUpcoming: Boolean(upcoming && 'Upcoming' in row && row.Upcoming),
  })
  return {
    value,
    text,
    upcoming,
    load: async (company, period) => rowsOf(await request(company, period)).map(actionOf),
  }
}

/** The server sends the earliest first, except for bonus issues. */
const latestFirst = (one: ActionKind): ActionKind => ({
  ...one,
  load: async (company, period) => (await one.load(company, period)).reverse(),
})

const meetings =
  (type: 'AGM' | 'EGM') =>
  (company: string, { from, to }: Period): Promise<CDSResponse<GeneralMeeting[]>> =>
    CDSServicesProvider.getAGMEGM(`/${type}/${from}/${to}${company}/1/10`)

const dated = (company: string, { from, to }: Period) => `${company}/${from}/${to}`

const kinds: ActionKind[] = [
  kind<BoardMeeting>(
    ['boardmeeting', 'Board Meeting', 'Board Meeting'],
    (company, period) => CDSServicesProvider.getBoardMeetings(`${dated(company, period)}/1/100`),
    ({ BMDate, Note }) => ({ heading: dateText(BMDate), details: [['', Note]] }),
  ),
  kind<BookClosure>(
    ['bookclosure', 'Book Closure', 'Book Closure'],
    (company) => CDSServicesProvider.GetBookClosure(company),
    ({ Announcementdate, BcFromDate, BcToDate, Agenda }) => ({
      heading: dateText(Announcementdate),
      line: ['Duration', rangeText(BcFromDate, BcToDate)],
      details: [
        ['Duration', rangeText(BcFromDate, BcToDate)],
        ['Purpose', Agenda],
      ],
    }),
  ),
  kind<GeneralMeeting>(['agm', 'AGM', 'AGM'], meetings('AGM'), (meeting) => ({
    heading: dateText(meeting.AnnouncementDate),
    line: ['GM Date', dateText(meeting.GMDate)],
    details: [
      ['GM Date', dateText(meeting.GMDate)],
      ['Duration', rangeText(meeting.ClosureStartDate, meeting.ClosureEndDate)],
      ['Purpose', meeting.Description],
    ],
  })),
  kind<GeneralMeeting>(['egm', 'EGM', 'EGM'], meetings('EGM'), (meeting) => ({
    heading: dateText(meeting.AnnouncementDate),
    line: ['GM Date', dateText(meeting.GMDate)],
    details: [
      ['GM Date', dateText(meeting.GMDate)],
      ['Purpose', meeting.Description],
    ],
  })),
  kind<Split>(
    ['split', 'Split', 'Split Announced'],
    (company, period) => CDSServicesProvider.getSplits(`${dated(company, period)}/100`),
    (split) => ({
      heading: split.Splitratio,
      line: ['Record Date', dateText(split.Recorddate)],
      details: [
        ['Recorded Date', dateText(split.Recorddate)],
        ['Announcement Date', dateText(split.AnnouncementDate)],
        ['Ex Date', dateText(split.Splitdate)],
        ['Face Value Before', split.Fvbefore],
        ['Face Value After', split.Fvafter],
      ],
    }),
  ),
  kind<Dividend>(
    ['dividend', 'Dividend', 'Dividend Declared'],
    (company, period) => CDSServicesProvider.getDivident(`${dated(company, period)}/100`),
    (dividend) => ({
      heading: dividend.Divper ? `${dividend.Divper}%` : '-',
      line: ['Final', dateText(dividend.Divdate)],
      details: [
        ['Dividend Type', dividend.Remark],
        ['Recorded Date', closeDateText(dividend.Recorddate)],
        ['Announcement Date', closeDateText(dividend.AnnouncementDate)],
        ['Ex Date', dateText(dividend.Divdate)],
        ['Amount', dividend.Divamount],
      ],
    }),
  ),
  kind<BuyBack>(
    ['buyback', 'Buy Back', 'Buy Back'],
    (company) => CDSServicesProvider.getBuyBackData(company),
    ({ offertype, AnnouncementDate }) => ({
      heading: offertype,
      line: ['Announcement Date', dateText(AnnouncementDate)],
    }),
  ),
  kind<RightsIssue>(
    ['rights', 'Rights', 'Rights'],
    (company) => CDSServicesProvider.getRightsData(company),
    ({ Rightsratio, Recorddate }) => ({
      heading: Rightsratio,
      line: ['Record Date', dateText(Recorddate)],
    }),
  ),
].map(latestFirst)

const bonus = kind<BonusIssue>(
  ['bonus', 'Bonus'],
  (company, period) => CDSServicesProvider.getBonusData(`${dated(company, period)}/100`),
  (issue) => ({
    heading: issue.BonusRatio,
    line: ['Record Date', dateText(issue.RecordDate)],
    details: [
      ['Bonus Type', issue.Remark],
      ['Recorded Date', closeDateText(issue.RecordDate)],
      ['Announcement Date', closeDateText(issue.AnnoucementDate)],
      ['Ex Date', dateText(issue.BonusDate)],
    ],
  }),
)

const withBonus: number[] = [c.C_V_NSE_CASH, c.C_V_BSE_CASH]

/** The kinds of corporate action that a scrip's screen offers, in their order. */
export const actionKindsOf = ({ scripDet }: clsScripDetail) =>
  withBonus.includes(scripDet.MktSegId) ? [...kinds, bonus] : kinds
