import { expect, test } from 'vitest'
import { clsTradingMethod } from '@/market'
import { TransactionService as t } from '@/services'
import { clients } from '../../sandbox/accounts/client'
import { gainOf } from '../../sandbox/exchange/funds'
import { instruments } from '../../sandbox/market/instruments'
import { prices } from '../../sandbox/market/prices'
import { cause, configure, logIn } from './app'
import { draft } from './order-drafts'

test.each([
  ['GOLDGUINEA', 2, 4],
  ['LEAD', 2, 20_000],
  ['KAPAS', 8, 800],
])(
  '%s: a position of %i gains Rs. %i on two rupees, in the app and at the broker',
  async (symbol, quantity, gain) => {
    await cause('reset')
    await cause('client', { userId: 'ZOLT02', cash: 1e7 })
    await configure()
    await logIn('ZOLT02')
    const future = instruments
      .bySymbol(symbol)
      .find((one) => one.nExpiryDate && !one.nSpread && !one.sOptionType)!
    const { ExchangeSegment: exchange, nToken: token } = future
    await cause('price', { exchange, token, price: prices.last(future) })
    await t.placeOrder(draft({ quantity, product_type: 'CARRYFORWARD' }, future))

    const row = (await t.getNetPositionAll(0, 'true')).data![0]!
    const price = Number(row.avg_buy_price) + 2
    const inApp = clsTradingMethod.CalculateMTM(
      row.sell_value!,
      row.net_quantity!,
      price,
      row.market_lot!,
      row.gen_num ?? 1,
      row.gen_den ?? 1,
      row.price_num ?? 1,
      row.price_den ?? 1,
      row.buy_value!,
      future.nMarketSegmentId,
      row.reference_rate,
    )
    const atBroker = gainOf(clients.find('ZOLT02')!.ledger.positions[0]!, price).open
    expect(inApp).toBe(atBroker)
    // The order may fill at two prices, and the row rounds their average.
    expect(Math.abs(inApp - gain)).toBeLessThan(gain / 100)
  },
)
