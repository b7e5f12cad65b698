import { count, oneOf, record, rows, text, type Read } from '@/core/kinds'

/** Issues that are open or to come and closed ones name two of their fields differently. */
const corporateIssue = record({
  lname: text,
  Lname: text,
  ISSUETYPE: text,
  IssueType: text,
  /** "27-Jun-2025" */
  OPENDATE: text,
  CLOSDATE: text,
  /** The price band; a highest price of 0 is none. */
  ISSUEPRICE: count,
  ISSUEPRI2: count,
  Lotsize: count,
  PARVALUE: count,
  /** In crores. */
  IssueSize: text,
  bidStatus: text,
  CO_CODE: text,
})
export type CorporateIssue = Read<typeof corporateIssue>

/** Public issues as the corporate-data server groups them. */
export const issueGroup = record({
  event: oneOf('Open-IPOs', 'Forthcoming-IPOs', 'Closed-IPO'),
  data: rows(corporateIssue),
})
export type IssueGroup = Read<typeof issueGroup>

export const issueRegistrar = record({ reg_name: text })
