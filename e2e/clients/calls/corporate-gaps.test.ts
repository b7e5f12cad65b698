import { beforeAll, expect, test } from 'vitest'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { foreignIndex } from '@/indices/public/index-row'
import { companyEvent } from '@/markets/events/market-event'
import { articleOf } from '@/notifications/public/articles'
import { announcementItem } from '@/notifications/public/sector-news'
import { toItems } from '@/screeners/deals/deal-rows'
import { toBlock } from '@/screeners/institutions/activity-blocks'
import { resultsOf, toRow } from '@/screeners/results/result-row'
import { FundamentalView } from '@/scripinfo/analysis/fundamental/fundamental-view'
import { contractRows, securityRows } from '@/scripinfo/company/instrument-details'
import { actionKindsOf } from '@/scripinfo/events/action-kinds'
import type { Section } from '@/scripinfo/shared/section'
import {
  CDSServicesProvider,
  nonTransactionService,
  rowsOf,
  type CDSResponse,
  type MarketEventRow,
} from '@/services'
import { clsContractInfo, clsSecurityInfo } from '@/services/scrips/information'
import { at, gapsIn } from '@/services/testing/gaps'
import { configure, logIn } from '../app'
import { nifty, reliance } from '../order-drafts'
import { scripOf } from '../sample-scrips'
import { contentsOf, recorded } from './gaps'

beforeAll(async () => {
  await configure()
  await logIn()
  g.encKeyServer = ''
})

const [from, to] = ['01-Jan-2015', '31-Dec-2040']
/** Of its share only the symbol: an event whose company is not known on one exchange shows the other one. */
function eventOf(row: MarketEventRow) {
  const { scrip, ...event } = companyEvent(row) ?? {}
  return { ...event, symbol: scrip?.symbol }
}

const scrip = scripOf(reliance())
/** A view of the quote's analysis, with everything that it loads. */
function analysisOf(read: (view: FundamentalView) => Promise<unknown>) {
  return () => read(make(FundamentalView, { props: { scrip, shown: false } }))
}
const loaded = async ({ load }: Section<unknown>, show: () => unknown) => {
  await load()
  return show()
}
const rowsFrom =
  <Row>(call: () => Promise<CDSResponse<Row[]>>, show: (row: Row) => unknown) =>
  async () =>
    rowsOf(await call()).map((row) => show(row))

/** What the screens show, loaded as they do. */
const shown = {
  news: rowsFrom(
    () => CDSServicesProvider.getScripNews('/NSE_EQ/2885/5'),
    (row) => articleOf(row),
  ),
  announcements: rowsFrom(() => CDSServicesProvider.getAnnouncement('/NSE/1/2'), announcementItem),
  'bulk deals': rowsFrom(
    () => CDSServicesProvider.getBulkBlockData(`nse/bulk/${from}/${to}/1/2`),
    (row) => toItems([row]),
  ),
  'institutional activity': rowsFrom(
    () => CDSServicesProvider.getFIIDIIMFData('FII'),
    (row) => toBlock('FII', row),
  ),
  'world indices': rowsFrom(CDSServicesProvider.getWorldIndices, foreignIndex),
  scan: async () => {
    const query = { segment: 2, index: 'All', scan: 'SCAN_1', instrument: 'All', expiry: 'Near' }
    const { result } = await nonTransactionService.getAnalyticsData(query)
    // A contract's name may lack a part.
    const rows = resultsOf(result, '1').map((row) => toRow(row, 5))
    return rows.map((row) => ({ ...row, formattedExpiry: row.formattedExpiry.split(' ') }))
  },
  share: async () => {
    const info = new clsSecurityInfo()
    await info.displayDetails(scrip.scripDet.MapMktSegId, scrip.scripDet.token)
    return securityRows(info, '').map(([, value]) => value)
  },
  contract: async () => {
    const info = new clsContractInfo()
    await info.displayDetails(scripOf(nifty()))
    return contractRows(info).map(([, value]) => value)
  },
  ratios: analysisOf((view) => loaded(view.ratios.Standalone, () => view.ratioTable)),
  trend: analysisOf((view) => loaded(view.trends.newrevenue, () => view.trendChart)),
  owners: analysisOf((view) => loaded(view.shareHolding, () => view.shareHolding.value.data)),
  accounts: analysisOf((view) => loaded(view.reports.section, () => view.reports.table)),
  calendar: async () => rowsOf((await CDSServicesProvider.getEventData(from, to)).resp).flatMap(eventOf),
  ...Object.fromEntries(
    actionKindsOf(scrip).map(({ value, load }) => [value, () => load('/NSE_EQ/2885', { from, to })]),
  ),
}

/** Names by which lists and searches know a row; nobody reads them. */
const hidden = ['id', 'key', 'searchText']
const textsIn = (value: unknown): string[] =>
  typeof value === 'string'
    ? [value]
    : value && typeof value === 'object'
      ? Object.entries(value).flatMap(([name, one]) => (hidden.includes(name) ? [] : textsIn(one)))
      : []

/** A deal without a day stands below the others. */
const withoutFigure = ['', '-', '–', '- - -', 'Older']

test.each(Object.entries(shown))('%s: a gap takes texts away, and never changes one', async (name, load) => {
  const { body, repeat } = await recorded(load)
  const rows = contentsOf(body)
  const right = new Set([...withoutFigure, ...textsIn(await repeat())])
  // The only figures that read 0 when they are missing.
  if (name === 'institutional activity') right.add('0')
  const faults: string[] = []
  for (const gap of gapsIn(at(body, rows) as never, rows))
    for (const text of textsIn(await repeat(gap))) if (!right.has(text)) faults.push(`${gap.name}: ${text}`)
  expect(faults).toEqual([])
})
