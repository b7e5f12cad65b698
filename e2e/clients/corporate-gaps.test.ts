import { beforeAll, expect, test } from 'vitest'
import { g } from '@/core/state'
import { companyEvent } from '@/markets/events/market-event'
import { actionKindsOf } from '@/scripinfo/events/action-kinds'
import { CDSServicesProvider, rowsOf, type MarketEventRow } from '@/services'
import { at, gapsIn } from '@/services/testing/gaps'
import { configure, logIn } from './app'
import { recorded } from './gaps'
import { reliance } from './order-drafts'
import { scripOf } from './sample-scrips'

beforeAll(async () => {
  await configure()
  await logIn()
  g.encKeyServer = ''
})

const [from, to] = ['01-Jan-2015', '31-Dec-2040']
/** Without its share: an event whose company is not known on one exchange shows the other one. */
function eventOf(row: MarketEventRow) {
  const { scrip: _, ...event } = companyEvent(row) ?? {}
  return event
}

/** What the screens show, loaded as they do. */
const shown = {
  calendar: async () => rowsOf((await CDSServicesProvider.getEventData(from, to)).resp).flatMap(eventOf),
  ...Object.fromEntries(
    actionKindsOf(scripOf(reliance())).map(({ value, load }) => [
      value,
      () => load('/NSE_EQ/2885', { from, to }),
    ]),
  ),
}

const textsIn = (value: unknown): string[] =>
  typeof value === 'string'
    ? [value]
    : value && typeof value === 'object'
      ? Object.values(value).flatMap(textsIn)
      : []

test.each(Object.entries(shown))('%s: a gap takes texts away, and never changes one', async (_, load) => {
  const { body, repeat } = await recorded(load)
  const rows = ['ResponseObject', 'resultset']
  const right = new Set(['', '-', '- - -', ...textsIn(await repeat())])
  const faults: string[] = []
  for (const gap of gapsIn(at(body, rows) as never, rows))
    for (const text of textsIn(await repeat(gap))) if (!right.has(text)) faults.push(`${gap.name}: ${text}`)
  expect(faults).toEqual([])
})
