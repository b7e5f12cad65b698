/*
 * Lists public issues as open, coming or closed, and names the registrar of a single issue. The
 * rows share one set of fields, to which each state adds its status and its own spelling of name
 * and type. One route gives the three groups with their pages, while two others flatten them into
 * a single list.
 */
import {
  C_S_IPO_APP_TYPE_FIXED,
  C_S_IPO_ORDERSTATUS_CLOSED,
  C_S_IPO_ORDERSTATUS_ONGOING,
  C_S_IPO_ORDERSTATUS_UPCOMMING,
} from '@/core/constants/public-issues'
import { spelledDay } from '../../clock'
import { findIssue, isFixed, issues, type Issue } from '../../corporate/issues'
import { pageOf } from '../gateway'
import { corporate, record, rows, type Row } from './reply'

const kindOf = (issue: Issue) => (isFixed(issue) ? C_S_IPO_APP_TYPE_FIXED : 'Book Built')

/**
 * The lower price always stands in ISSUEPRICE; a fixed issue has no range, so its second price is
 * the text 0.
 */
const common = (issue: Issue, status: string): Row => ({
  CO_CODE: issue.code,
  OPENDATE: spelledDay(issue.opens),
  CLOSDATE: spelledDay(issue.closes),
  ISSUEPRICE: String(issue.low),
  ISSUEPRI2: isFixed(issue) ? '0' : String(issue.high),
  Lotsize: String(issue.lot),
  PARVALUE: String(issue.faceValue),
  IssueSize: String(issue.size),
  bidStatus: status,
})

/**
 * Takes the status first and returns the function for map, so open and coming issues share it.
 */
const offered = (status: string) => (issue: Issue) => ({
  ...common(issue, status),
  lname: issue.name,
  ISSUETYPE: kindOf(issue),
})

/** Closed issues spell two of the names in their own way. */
const closed = (issue: Issue) => ({
  ...common(issue, C_S_IPO_ORDERSTATUS_CLOSED),
  Lname: issue.name,
  IssueType: kindOf(issue),
})

/**
 * Page and size are applied to each group separately, so an answer may hold up to three times the
 * size asked for.
 */
export const issueGroups = (page?: string, size?: string) => {
  const { open, coming, past } = issues()
  return [
    {
      event: 'Open-IPOs',
      data: pageOf(open, page, size).map(offered(C_S_IPO_ORDERSTATUS_ONGOING)),
    },
    {
      event: 'Forthcoming-IPOs',
      data: pageOf(coming, page, size).map(offered(C_S_IPO_ORDERSTATUS_UPCOMMING)),
    },
    { event: 'Closed-IPO', data: pageOf(past, page, size).map(closed) },
  ]
}

/**
 * At most 25 from each group, with open issues first and closed ones last.
 */
const everyIssue = () => issueGroups('1', '25').flatMap(({ data }): Row[] => data)

export const routes = [
  corporate(':page/:size/ipoDetails', ({ params }) => rows(issueGroups(params.page, params.size))),
  corporate(':code/ipoRegistrarName', ({ params }) => {
    const issue = findIssue(params.code ?? '')
    return record(issue && { reg_name: issue.registrar })
  }),
  corporate('*tail/GetIPOData', () => rows(everyIssue())),
  corporate('*tail/GetIPOSynopsisData', () => rows(everyIssue())),
]
