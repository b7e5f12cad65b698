import { beforeAll, expect, test } from 'vitest'
import { g } from '@/core/state'
import { at, gapsIn } from '@/services/testing/gaps'
import { cause, configure, logIn } from '../app'
import { services } from './every-call'
import { contentsOf, placeIn, recorded, shorterLists } from './gaps'
import { brokenPromises } from './promised-replies'

/**
 * Batches of orders, which `outcomeOf` judges entry by entry, by their places: nothing may be read into them, and no entry
 * left out.
 */
const batches = ['bulkOrderEntry', 'placeCartOrders']
/** By its contract it never fails: without a list in the reply it finds nothing. */
const neverFails = ['getScripFromLookup']
const calls = Object.entries(services).flatMap(([service, own]) =>
  Object.entries(own)
    .filter(([name]) => !batches.includes(name))
    .map(([name, call]) => [service, name, call] as const),
)

beforeAll(async () => {
  await cause('reset')
  await cause('scenario', { userId: 'ZOLT01', name: 'orders' })
  await cause('notice', { userId: 'ZOLT01', title: 'Charges', text: 'They have changed.' })
  await configure()
  await logIn()
  g.encKeyServer = ''
})

/** What may stand for a missing value: nothing that could pass for a figure, but for numbers that name or allow something. */
const isNothing = (value: unknown, name: string) =>
  [undefined, '', 'NA', false].includes(value as string) ||
  (value === 0 && /(id|token|code|segment|mode|flag|allowed)$/i.test(name))

test.each(calls)('%s.%s keeps its promises whatever is missing', async (service, name, call) => {
  const { body, repeat } = await recorded(call)
  const contents = contentsOf(body)
  const whole = await repeat()

  const faults: string[] = []
  for (const gap of gapsIn(body)) {
    const { path, value } = gap
    const isContents = path.join() === contents.join()
    // How the request went is not the contents' business.
    if (path.length === 1 && !isContents) continue
    const isAround = path.length <= contents.length
    const isList = Array.isArray(at(body, path))
    const fault = (text: string) => faults.push(`${gap.name}: ${text}`)

    let reply: unknown
    try {
      reply = await repeat(gap)
    } catch (reason) {
      // Without its contents a reply may be rejected, and so may what is no list in the place of one.
      if (!isAround && !(isList && value)) fault(`the call fails with ${String(reason)}`)
      continue
    }
    const place = placeIn(whole, body, path)
    const isTaken = isContents && isList && value && place && Array.isArray(at(reply, place))
    if (isTaken && !neverFails.includes(name)) fault('passes for a list')
    // An envelope may come without its contents.
    else if (!isContents || value !== undefined) brokenPromises(service, name, reply).forEach(fault)
    if (isAround || !place) continue

    // A row is left out only if it is of another kind; a record in its place is a row with all its fields missing.
    const isRow = typeof path.at(-1) === 'number'
    const isLost = isRow && (typeof value !== 'object' || !value || typeof at(body, path) !== 'object')
    for (const list of shorterLists(whole, reply, place, isLost ? 1 : 0)) fault(`${list} has lost a row`)
    const read = at(reply, place)
    if (!isRow && typeof read !== 'object' && !isNothing(read, String(path.at(-1))))
      fault(`reads ${JSON.stringify(read)}, which could pass for a real value`)
  }
  if (faults.length) expect.fail(`${faults.length} gaps do harm:\n${faults.join('\n')}`)
})
