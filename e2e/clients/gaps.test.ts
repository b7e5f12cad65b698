import { beforeAll, expect, test } from 'vitest'
import { g } from '@/core/state'
import { at, gapsIn, type Path } from '@/services/testing/gaps'
import { cause, configure, logIn } from './app'
import { recorded } from './gaps'
import * as other from './other-calls'
import { brokenPromises } from './promised-replies'
import { trading } from './trading-calls'

const services = { TransactionService: trading, CDSServicesProvider: other.corporateData }

/** The calls whose replies are read by kinds. When all are, this list goes. */
const converted = {
  TransactionService: [
    ...['getOrderBook', 'getMultilegOrderBook', 'getGTDOrderBook', 'getGTDOrderSummary', 'getOrderHistory'],
    ...['getOrderBookfromOrderId', 'getTradeBook', 'getTradeBookFromOrderId'],
    ...['getNetPositionAll', 'getHoldingsDataForWatchList', 'getIntropConfiguration'],
  ],
  CDSServicesProvider: [
    ...['getAGMEGM', 'getBoardMeetings', 'getSplits', 'getDivident', 'getBonusData', 'GetBookClosure'],
    ...['getRightsData', 'getBuyBackData', 'getEventData'],
  ],
}
const calls = Object.entries(services).flatMap(([service, own]) =>
  Object.entries(own)
    .filter(([name]) => converted[service as keyof typeof converted].includes(name))
    .map(([name, call]) => [service, name, call] as const),
)

beforeAll(async () => {
  await cause('reset')
  await cause('scenario', { userId: 'ZOLT01', name: 'orders' })
  await configure()
  await logIn()
  g.encKeyServer = ''
})

/** What may stand for a missing value: nothing that could pass for a figure, but for numbers that only name something. */
const isNothing = (value: unknown, name: string) =>
  [undefined, '', 'NA'].includes(value as string) ||
  value === false ||
  (value === 0 && /id$|token$/i.test(name))

test.each(calls)('%s.%s keeps its promises whatever is missing', async (service, name, call) => {
  const { body, repeat } = await recorded(call)
  const envelope = service === 'CDSServicesProvider' ? ['ResponseObject', 'resultset'] : ['data']
  /** One call returns its reply beside the request. */
  const placeOf = (path: Path) => (name === 'getEventData' ? ['resp', ...path] : path)
  const rowsIn = (reply: unknown) => (at(reply, placeOf(envelope)) as unknown[]).length
  const length = rowsIn(await repeat())

  const faults: string[] = []
  const gaps = gapsIn(body).filter(({ path }) => path.length > 1)
  for (const gap of gaps) {
    const { path, value } = gap
    const isList = path.join() === envelope.join()
    const reply = await repeat(gap).catch(() => undefined)
    if (isList) {
      // What is no list must not look like an empty one.
      if (reply && value) faults.push(`${gap.name}: passes for a list`)
      continue
    }
    if (!reply) {
      faults.push(`${gap.name}: fails`)
      continue
    }
    faults.push(...brokenPromises(service, name, reply).map((fault) => `${gap.name}: ${fault}`))

    // Only what is no record is left out; a record in the place of a row is a row with all its fields missing.
    const isRow = typeof path.at(-1) === 'number'
    const leftOut = isRow && (value === null || typeof value === 'string') ? 1 : 0
    if (rowsIn(reply) !== length - leftOut) faults.push(`${gap.name}: a row has vanished`)
    const read = at(reply, placeOf(path))
    const isField = path.length > envelope.length && !isRow
    if (isField && typeof read !== 'object' && !isNothing(read, String(path.at(-1))))
      faults.push(`${gap.name}: reads ${String(read)}`)
  }
  expect(gaps.length).toBeGreaterThan(3)
  expect(faults).toEqual([])
})
