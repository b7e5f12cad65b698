import type { ClosedIssue, IssueGroup, OpenIssue } from '../records'

/** "27-Jun-2025" → "27 JUN '25" */
function shownDay(date: string | null) {
  const [day, month, year] = date?.split('-') ?? []
  return day && month && year ? `${day} ${month.toUpperCase()} '${year.slice(2, 4)}` : '-'
}

const listed = (issue: OpenIssue | ClosedIssue, name: string, IssueType: string, isclosedIpo: boolean) => ({
  OfferName: name || '-',
  IssueType,
  CO_CODE: issue.CO_CODE,
  bidStatus: issue.bidStatus,
  MinPrice: Number(issue.ISSUEPRICE),
  /** 0: there is no upper price. */
  MaxPrice: Number(issue.ISSUEPRI2),
  MinOrderQty: Number(issue.Lotsize),
  nMinimumLotBIDQty: 1,
  MinAmount: Number(issue.Lotsize) * Number(issue.ISSUEPRICE),
  FaceValue: issue.PARVALUE,
  IssueSize: issue.IssueSize ? `${issue.IssueSize} Cr.` : '-',
  displayStartDate: shownDay(issue.OPENDATE),
  displayEndDate: shownDay(issue.CLOSDATE),
  isclosedIpo,
})
export type ListedIssue = ReturnType<typeof listed>

/** A group of the corporate-data server, with the names that the gateway's `IPOListItem` has. */
export const issuesOf = (group: IssueGroup): ListedIssue[] =>
  group.event === 'Closed-IPO'
    ? group.data.map((issue) => listed(issue, issue.Lname, issue.IssueType, true))
    : group.data.map((issue) => listed(issue, issue.lname, issue.ISSUETYPE, false))
