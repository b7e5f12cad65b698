/*
 * Answers requests that carry no company or dates in their address, mostly by reusing the rows
 * that the other routes build. A table maps each method to a function without parameters, and a
 * loop makes a POST route of each entry that checks the key before it answers. A few routes
 * outside the table repeat some answers in the newer form, confirm a login or serve a plain text.
 */
import { clock, DAY } from '../../clock'
import { aboutUs } from '../../content/login-pages'
import { Refusal, type Call, type Route } from '../../http/router'
import { open, openText } from '../gateway'
import { setting } from '../masters'
import { TENANT } from '../tenant'
import { eventRow, marketActions } from './actions.routes'
import { issueGroups } from './issues.routes'
import { marketNews } from './news.routes'
import { corporate, rows, type Row } from './reply'
import { dealRows, flowRows, mergerRows } from './statistics.routes'

/**
 * Computed on each call, so the window of thirty days to either side moves with the clock.
 */
const lately = (): [number, number] => [clock.now() - 30 * DAY, clock.now() + 30 * DAY]
/**
 * Without a kind all actions count. They arrive earliest first, so the cut at 50 drops the latest
 * ones.
 */
const events = (kind?: string): Row[] =>
  marketActions(lately())
    .filter((action) => !kind || action.kind === kind)
    .slice(0, 50)
    .map(eventRow)

/**
 * The older way of asking: one record to an address without tenant and version. It answers for the whole market and
 * the past month, whatever the record says.
 */
const answers: Record<string, () => readonly unknown[]> = {
  GetChangeofNameData: () => events('Change-of-Name'),
  // Book closures are taken from the annual meetings, for which the register is closed.
  GetBookClosureData: () => events('AGM'),
  GetForthcomingResultsData: () => events('Board Meeting'),
  GetCorporateActionCalenderData: () => events(),
  GetIndianMktNewsData: () => marketNews().slice(0, 25),
  GetInsuranceNews: () => marketNews().slice(0, 25),
  GetNewsDetails: () => marketNews().slice(0, 1),
  GetMergerDemergerData: () => mergerRows(lately()),
  GetBulkBlockDealData: () => dealRows('nse', 'bulk', lately()),
  GetFIIDIIMFData: () => flowRows(),
  GetDelistedSharesData: () => [],
  GetPutCallRatio: () => [],
  GetFPOData: () => issueGroups(),
}

/**
 * The key is compared only when a prefix is set; it must then be the prefix and the tenant joined
 * by an underscore, or the call ends with a 401.
 */
function checkKey({ headers }: Call): void {
  const prefix = setting('APP_X_API_KEY_PREFIX')
  if (prefix && headers['x-api-key'] !== `${prefix}_${TENANT}`) throw new Refusal(401, 'Unknown tenant')
}

export const routes: Route[] = [
  ...Object.entries(answers).map(([method, answer]) =>
    open('POST', `cds/${method}`, (call) => {
      checkKey(call)
      return rows(answer())
    }),
  ),
  corporate('GetChangeofNameData', () => rows(events('Change-of-Name'))),
  corporate('*tail/GetBookClosureData', () => rows(events('AGM'))),
  corporate('*tail/GetForthcomingResultsData', () => rows(events('Board Meeting'))),
  open('POST', 'cds/Authenticate', (call) => {
    // The key alone decides: the content of the request is not read.
    checkKey(call)
    return rows([{ Status: 'Success' }])
  }),
  openText('Files/Abouts.txt', () => aboutUs.replaceAll(/<[^>]+>/g, '')),
]
