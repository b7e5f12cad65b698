import type { CorporateIssue, IssueGroup } from '../records'

/** "27-Jun-2025" → "27 JUN '25" */
function shownDay(date: string) {
  const [day, month, year] = date.split('-')
  return day && month && year ? `${day} ${month.toUpperCase()} '${year.slice(2, 4)}` : '-'
}

const listed = (issue: CorporateIssue, isclosedIpo: boolean) => {
  const { Lotsize, ISSUEPRICE, IssueSize } = issue
  return {
    OfferName: issue.lname || issue.Lname || '-',
    IssueType: issue.ISSUETYPE || issue.IssueType,
    CO_CODE: issue.CO_CODE,
    bidStatus: issue.bidStatus,
    MinPrice: ISSUEPRICE,
    /** 0: there is no upper price. */
    MaxPrice: issue.ISSUEPRI2,
    MinOrderQty: Lotsize,
    nMinimumLotBIDQty: 1,
    MinAmount: Lotsize === undefined || ISSUEPRICE === undefined ? undefined : Lotsize * ISSUEPRICE,
    FaceValue: issue.PARVALUE,
    IssueSize: IssueSize ? `${IssueSize} Cr.` : '-',
    displayStartDate: shownDay(issue.OPENDATE),
    displayEndDate: shownDay(issue.CLOSDATE),
    isclosedIpo,
  }
}
export type ListedIssue = ReturnType<typeof listed>

/** A group of the corporate-data server, with the names that the gateway's `IPOListItem` has. */
export const issuesOf = ({ event, data }: IssueGroup): ListedIssue[] =>
  data.map((issue) => listed(issue, event === 'Closed-IPO'))
