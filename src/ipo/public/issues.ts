import { AccountData } from '@/account/account-data'
import { bids } from '@/account/bids'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { getFormattedDate } from '@/mutualfunds/public/scheme-dates'
import {
  CDSServicesProvider,
  issuesOf,
  replyText,
  TransactionService,
  type IPOBidRow,
  type IPODetails,
  type IPOListItem,
  type IssueGroup,
  type ListedIssue,
} from '@/services'
import { rowsOf } from '@/services/corporate-data'
import { ipoListItem, ipoLists } from '@/services/records/public-issues'

/**
 * A public issue as the cards and the details show it. An issue of the gateway has an `IPOCode`, one of the
 * corporate-data server a `CO_CODE`; only the first takes bids.
 */
export type Issue = IPOListItem &
  Pick<ListedIssue, 'CO_CODE' | 'displayStartDate' | 'displayEndDate' | 'isclosedIpo'> & {
    /** The client's applications for the issue, the latest first. Missing when there are none. */
    OrderBookData?: IPOBidRow[]
    /** Kept here once the details of the issue have been loaded. */
    ipoDetails?: IPODetails
  }

export interface IssueLists {
  /** The issues that are open, then those to come. Among each, those the client has applied for come first. */
  currFutipoList: Issue[]
  pastIPOList: Issue[]
  futureIPOList?: Issue[]
  /** The client's applications could not be loaded, so an issue without one may have one. */
  applicationsFailed?: boolean
}

/** Where the issues come from, and whether the user may bid. */
export function issueSource() {
  const { isGuestUser, ClientFacilityTemplate } = g.User
  const hasFacility = String(ClientFacilityTemplate.getItem('IPO')) === '1'
  const ipoOnOff = settings.offersPublicIssues && (hasFacility || isGuestUser)
  return { ipoOnOff, cmotIpoMode: g.CMOTMode === 2 && (!ipoOnOff || isGuestUser) }
}

/** Tells the issues of a list apart. */
export const issueKey = ({ IPOCode, CO_CODE, OfferName }: Issue) => IPOCode || CO_CODE || OfferName

/** What the corporate-data server does not tell is unknown. */
const blank = ipoListItem({})

async function getCmotIpoDetails(): Promise<IssueLists> {
  const groups = rowsOf(await CDSServicesProvider.getAllIpoList('/1/10/'))
  const issuesIn = (event: IssueGroup['event']) =>
    groups
      .filter((group) => group.event === event)
      .flatMap(issuesOf)
      .map((issue) => ({ ...blank, ...issue }))
  return {
    currFutipoList: [...issuesIn('Open-IPOs'), ...issuesIn('Forthcoming-IPOs'), ...issuesIn(undefined)],
    pastIPOList: issuesIn('Closed-IPO'),
  }
}

const corporateLists = new AccountData<IssueLists>({
  name: 'corporateLists',
  subjects: ['day'],
  request: getCmotIpoDetails,
  failure: 'The IPOs could not be loaded.',
})

/** The issues of the corporate-data server, which knows no applications: asked for once a day. Rejects when that fails. */
export async function corporateIssues(): Promise<IssueLists> {
  const lists = await corporateLists.current()
  if (!lists) throw new Error('The issues could not be read')
  return lists
}

const shown = (isclosedIpo: boolean) => (row: IPOListItem) => ({
  ...row,
  CO_CODE: '',
  displayStartDate: getFormattedDate(row.StartDate).toUpperCase() || '-',
  displayEndDate: getFormattedDate(row.EndDate).toUpperCase() || '-',
  isclosedIpo,
})

/** Puts the issues with applications first, in the order of the applications. */
function withApplications(issues: Issue[], applications: ReadonlyMap<string, IPOBidRow[]>) {
  const applied = [...applications].flatMap(([code, OrderBookData]) =>
    issues.filter(({ IPOCode }) => IPOCode === code).map((issue) => ({ ...issue, OrderBookData })),
  )
  return [...applied, ...issues.filter(({ IPOCode }) => !applications.has(IPOCode))]
}

/** Loads the gateway's issues with the client's applications. Rejects when the issues cannot be loaded. */
export async function fetchIPOList(): Promise<IssueLists> {
  const [reply, orderBook] = await Promise.all([
    TransactionService.getIPOList(),
    g.User.isGuestUser ? [] : bids.read(),
  ])
  if (reply.status !== 'success') throw new Error(replyText(reply) || 'The issues were not returned')
  const applications = new Map<string, IPOBidRow[]>()
  for (const row of orderBook ?? [])
    applications.set(row.ipoCode, [...(applications.get(row.ipoCode) ?? []), row])
  const { CurrentIPOList, FutureIPOList, PastIPOList } = reply.data ?? ipoLists({})
  const futureIPOList = withApplications(FutureIPOList.map(shown(false)), applications)
  return {
    currFutipoList: [...withApplications(CurrentIPOList.map(shown(false)), applications), ...futureIPOList],
    pastIPOList: withApplications(PastIPOList.map(shown(true)), applications),
    futureIPOList,
    ...(!orderBook && { applicationsFailed: true }),
  }
}
