import { flag, record, text, type Read } from '@/core/kinds'
import { listings } from './corporate-reply'

// Spelled as the server sends them; dates are "27-Jun-2025".

/** Still to come. */
const Upcoming = flag

export const generalMeeting = record({
  AnnouncementDate: text,
  GMDate: text,
  ClosureStartDate: text,
  ClosureEndDate: text,
  Description: text,
  Upcoming,
})
export type GeneralMeeting = Read<typeof generalMeeting>

export const boardMeeting = record({ BMDate: text, Note: text, Upcoming })
export type BoardMeeting = Read<typeof boardMeeting>

export const bookClosure = record({
  Announcementdate: text,
  BcFromDate: text,
  BcToDate: text,
  Agenda: text,
  Upcoming,
})
export type BookClosure = Read<typeof bookClosure>

export const split = record({
  Splitratio: text,
  Recorddate: text,
  AnnouncementDate: text,
  Splitdate: text,
  Fvbefore: text,
  Fvafter: text,
  Upcoming,
})
export type Split = Read<typeof split>

export const dividend = record({
  Divper: text,
  Divdate: text,
  Remark: text,
  Recorddate: text,
  AnnouncementDate: text,
  Divamount: text,
  Upcoming,
})
export type Dividend = Read<typeof dividend>

export const rightsIssue = record({ Rightsratio: text, Recorddate: text, Upcoming })
export type RightsIssue = Read<typeof rightsIssue>

export const buyBack = record({ offertype: text, AnnouncementDate: text, Upcoming })
export type BuyBack = Read<typeof buyBack>

export const bonusIssue = record({
  BonusRatio: text,
  RecordDate: text,
  Remark: text,
  AnnoucementDate: text,
  BonusDate: text,
})
export type BonusIssue = Read<typeof bonusIssue>

export const marketEvent = record({
  ...listings,
  Title: text,
  /** "Dividend", "Change-of-Name" … */
  EventType: text,
  EventDate: text,
  Description: text,
})
export type MarketEventRow = Read<typeof marketEvent>
