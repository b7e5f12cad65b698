import type { CDSListings } from './corporate-reply'

// Spelled as the server sends them; dates are "27-Jun-2025".

/** `Upcoming`: still to come. */
type Action<Field extends string> = Record<Field, string> & { Upcoming: boolean }

export type GeneralMeeting = Action<
  'AnnouncementDate' | 'GMDate' | 'ClosureStartDate' | 'ClosureEndDate' | 'Description'
>
export type BoardMeeting = Action<'BMDate' | 'Note'>
export type BookClosure = Action<'Announcementdate' | 'BcFromDate' | 'BcToDate' | 'Agenda'>
export type Split = Action<
  'Splitratio' | 'Recorddate' | 'AnnouncementDate' | 'Splitdate' | 'Fvbefore' | 'Fvafter'
>
export type Dividend = Action<
  'Divper' | 'Divdate' | 'Remark' | 'Recorddate' | 'AnnouncementDate' | 'Divamount'
>
export type RightsIssue = Action<'Rightsratio' | 'Recorddate'>
export type BuyBack = Action<'offertype' | 'AnnouncementDate'>
export type BonusIssue = Record<
  'BonusRatio' | 'RecordDate' | 'Remark' | 'AnnoucementDate' | 'BonusDate',
  string
>

export type MarketEventRow = CDSListings & {
  Title: string
  /** "Dividend", "Change-of-Name" … */
  EventType: string
  EventDate: string
  Description: string
}
