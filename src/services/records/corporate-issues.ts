import type { Numeric } from '@/market/numbers'

/** Public issues as the corporate-data server groups them. */
export type IssueGroup =
  | { event: 'Open-IPOs' | 'Forthcoming-IPOs'; data: OpenIssue[] }
  | { event: 'Closed-IPO'; data: ClosedIssue[] }

type Issue = {
  /** "27-Jun-2025" */
  OPENDATE: string | null
  CLOSDATE: string | null
  /** The price band; a highest price of "0" is none. */
  ISSUEPRICE: Numeric
  ISSUEPRI2: Numeric
  Lotsize: Numeric
  PARVALUE: Numeric
  /** In crores. */
  IssueSize: Numeric
  bidStatus: string
  CO_CODE: string
}

export type OpenIssue = Issue & { lname: string; ISSUETYPE: string }
export type ClosedIssue = Issue & { Lname: string; IssueType: string }

export type IssueRegistrar = { reg_name: string }
