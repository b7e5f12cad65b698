/*
 * Checks the wording of notices for trades and alerts, above all how raw numbers turn into prices,
 * and that a failed conversion raises a toast through the bus.
 */
import { expect, test, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { alertMessage, orderMessage } from '@/feed/messages/message-types'
import { alertText, listenToLiveNotices, tradeText } from './live-notices'

const trade = {
  MessageType: 'TRADE',
  Token: '1',
  Symbol: 'USDINR',
  Reason: '',
  Series: 'XX',
  Buy_Sell: '1',
  OrderNumber: '25',
  OrderPrice: 831_475_000,
  TradeQty: 10,
  TradeTime: '09:15:04',
}

// One raw price, two scales: 831475000 / 1e7 is 83.1475 for currency, and 831475000 / 100 is
// 8314750.00 for the rest.
test.each([
  ['13', 'NSECDS', '83.1475'],
  ['1', 'NSE', '8314750.00'],
])('a trade in segment %s reads as one of %s at %s', (Exchange, name, price) => {
  expect(tradeText(orderMessage({ ...trade, Exchange }))).toBe(
    `09:15:04 ${name} BUY USDINR XX 10 @ ${price} Order # 25`,
  )
})

// The same 295000 is converted to 2950.00 as a price, but stays as it is for a quantity.
test.each([
  ['LASTTRADEDPRICE', 'USE_VALUE', '2950.00'],
  ['BIDQUANTITY', 'USE_VALUE', '295000'],
])('an alert on %s against %s shows %s', (field, other, shown) => {
  const operand2 = { field: other, value: 295_000 }
  const condition = [{ operand1: { field, marketsegment: 1 }, operator: '>=', operand2 }]
  const alert = alertMessage({ condition, data: { symbol: 'RELIANCE' }, createDate: '2025-06-27T09:15:00' })
  expect(alertText(alert)).toMatch(new RegExp(`^RELIANCE .+ >= ${shown}, created on 27/Jun/2025 09:15:00$`))
  // Without a creation date the text ends at the value.
  expect(alertText({ ...alert, createDate: '' })).toMatch(new RegExp(`>= ${shown}$`))
})

test('a conversion that fails after it was accepted is told on any screen', () => {
  const toast = vi.spyOn(toastservice, 'showInPile').mockReturnValue(undefined)
  // The listeners drop every message until the user is logged on.
  g.User.logonSuccessFlag = true
  listenToLiveNotices()
  // Only the message with a reason counts as a failure, so two messages give one toast.
  for (const Reason of ['', 'No funds'])
    g.pubsub.publish('ONLINE_TRANS_MESSAGE', orderMessage({ MessageType: 'POS_CONV', Symbol: 'A', Reason }))
  expect(toast).toHaveBeenCalledExactlyOnceWith(
    'Position conversion for A is failed.\nKindly check Messages page for more info.',
    'conversions',
  )
})
