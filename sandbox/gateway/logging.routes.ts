import { fieldsOf, listOf, open, success } from './gateway'
import { ANALYTICS } from './services'

const KEPT = 500

/** What the apps have reported; a test asks for it through the control address. */
export const reports = {
  log: [] as unknown[],
  analytics: [] as unknown[],
  /** Answers to the surveillance notice. */
  cautions: [] as unknown[],
  /** The depository's answers, and the orders that they were reported for. */
  depository: [] as unknown[],
  /** What the pledge page was asked for. */
  pledges: [] as unknown[],
}

export const keep = (list: unknown[], ...news: unknown[]) => {
  list.push(...news)
  list.splice(0, list.length - KEPT)
}

export const routes = [
  open('POST', 'loggerservice/log', ({ body }) => {
    keep(reports.log, fieldsOf(body))
    return success()
  }),
  open('POST', `${ANALYTICS}:tenant/v1/writetoAnalytics`, ({ body }) => {
    keep(reports.analytics, ...listOf(body))
    return success()
  }),
]
