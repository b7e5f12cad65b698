/*
 * Opens, switches and closes the contract sheet through its props, as a chain would, and follows
 * what it subscribes to and emits. The sheet reacts to props through an observer, so each change
 * is followed by `settled` before anything is checked. The put-call ratio is tested apart from the
 * sheet.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { future } from '@/core/database/testing/sample-rows'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { clsBestFiveResponse, clsTouchlineResponse } from '@/feed/records'
import { ChainContract } from '../public/chain-contract'
import { ContractSheet, putCallRatio, type ContractSheetProps } from './contract-sheet'

const quotes = { tick: vi.fn() }
/**
 * The open interest arrives by way of a quote, since the ratio reads it from the contract's
 * activity.
 */
const contract = (nToken: number, sOptionType: string, OpenInt = '') => {
  const made = new ChainContract(future(1, { nToken, sOptionType, nStrikePrice1: '600.00' }), quotes)
  made.takeQuote(Object.assign(new clsTouchlineResponse(), { OpenInt }))
  return made
}

/**
 * Mirrors the depth requests on the bus: operation 1 adds a token and another one removes it, so
 * the list holds what is subscribed at the moment.
 */
const subscribed: unknown[] = []
g.pubsub.subscribe('B5REQ', ({ OperationType, Scrip }) => {
  const token = Scrip!.scripDet.token
  if (OperationType === 1) subscribed.push(token)
  else subscribed.splice(subscribed.indexOf(token), 1)
})

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())
/**
 * The asynchronous form also runs promise callbacks between timers, which Vue's watchers need.
 */
const settled = () => vi.advanceTimersByTimeAsync(100)

test('the depth is that of the contract on show, and ends with the sheet', async () => {
  const [call, put] = [contract(1, 'CE'), contract(2, 'PE')]
  const row = { strike: 600, text: '600', CE: call, PE: put }
  const props = reactive<ContractSheetProps>({})
  const emit = vi.fn()
  const sheet = make(ContractSheet, { props, emit })
  sheet.onCreate()
  sheet.quotes.resume()

  props.opened = { contract: call, row }
  await settled()
  expect(subscribed).toEqual([1])
  const depth = Object.assign(new clsBestFiveResponse(), { Scrip: call.key, TotBuyQty: '300' })
  g.pubsub.publish('B5RES', depth)
  await settled()
  expect(sheet.depth?.TotBuyQty).toBe('300')

  props.opened = { contract: put, row }
  await settled()
  // The call's depth must not linger under the put.
  expect([subscribed, sheet.depth]).toEqual([[2], undefined])

  // The comma is removed before the text becomes a number. "-" becomes NaN and emits nothing, so
  // three taps give two orders.
  sheet.priceSelected('2,788.10', 'buy')
  sheet.priceSelected('2,790.00', 'sell')
  sheet.priceSelected('-', 'sell')
  const scrip = expect.objectContaining({ OptionType: 'PE' })
  expect(emit.mock.calls).toEqual([
    ['order', 'S', scrip, 2788.1],
    ['order', 'B', scrip, 2790],
  ])

  props.opened = undefined
  await settled()
  // Closing ends the subscription but keeps the contract on show.
  expect([subscribed, sheet.shown?.contract]).toEqual([[], put])
})

// 300 / 200 gives 1.5. Zero calls would mean a division by zero, so they count as no open
// interest.
test.each([
  ['200', '300', '1.5'],
  ['0', '300', '-'],
  ['200', '', '-'],
])('calls with an open interest of %s and puts with %s have the ratio %s', (calls, puts, ratio) => {
  const row = { strike: 600, text: '600', CE: contract(1, 'CE', calls), PE: contract(2, 'PE', puts) }
  expect(putCallRatio(row)).toBe(ratio)
})
