import { vi } from 'vitest'
import type { Leg } from '@/account/legs'
import { buildPositions, type WholePosition } from '@/account/position'
import type { Book } from '@/account/read-positions'
import { clsConstants as c } from '@/core/constants'
import { clsScripKey, clsUser } from '@/core/records'
import { g } from '@/core/state'
import { clsExchManager } from '@/exchange'
import { clsTouchlineResponse } from '@/feed/records'
import { clsTradingMethod } from '@/market'
import type { NetPositionRow } from '@/services'
import { netPosition } from '@/services/records/positions'

/** A new user who may trade everywhere, with the usual products. */
export function signIn(userId = 'A1') {
  g.User = new clsUser()
  g.User.userId = userId
  g.User.isGuestUser = false
  g.User.interopSettingDetails = []
  g.ExchManager = new clsExchManager()
  g.ExchManager.loginAllowed.Add(c.C_V_NSE_CASH, c.C_S_ON)
  vi.spyOn(g.ExchManager, 'populateProductTypes').mockImplementation((exchange) =>
    exchange.endsWith('_EQ')
      ? ['DELIVERY', 'INTRADAY', 'MTF', 'COVER', 'BRACKET', 'SIP']
      : ['CARRYFORWARD', 'INTRADAY'],
  )
}

/** A Today's row of a gateway reply: `quantity` bought, or below 0 sold, at `price`. */
export function row(symbol: string, quantity: number, price = 100, changes: Partial<NetPositionRow> = {}) {
  const [bought, sold] = [Math.max(quantity, 0), Math.max(-quantity, 0)]
  const { exchange = 'NSE_EQ', scrip_token = symbol } = changes
  const made = {
    exchange,
    scrip_token,
    preferred_exchange: exchange,
    preferred_scrip_token: scrip_token,
    symbol,
    series: 'EQ',
    instrument: 'EQUITIES',
    expiry_date: '',
    strike_price: '',
    option_type: '',
    product_type: 'INTRADAY',
    daily_or_expiry: 'DAILY',
    net_quantity: quantity,
    buy_quantity: bought,
    sell_quantity: sold,
    buy_value: (bought * price).toFixed(2),
    sell_value: (sold * price).toFixed(2),
    net_value: (quantity * price).toFixed(2),
    net_price: quantity ? String(price) : '0',
    avg_buy_price: bought ? price : 0,
    avg_sell_price: sold ? price : 0,
    cf_buy_value: 0,
    cf_sell_value: 0,
    cf_net_price: 0,
    unsetteled_quantity: 0,
    market_lot: 1,
    reference_rate: 0,
    max_single_transaction_qty: 10_000,
  }
  return netPosition({ ...made, ...changes })
}

/** Each row in the Today's list and in the Overall list. */
export const inBothLists = (...rows: NetPositionRow[]): NetPositionRow[] =>
  rows.flatMap((one) => [one, { ...one, daily_or_expiry: 'EXPIRY' }])

/** What was traded today is part of "Overall" too: adds the rows there that a test has not given. */
export function withOverall(rows: readonly NetPositionRow[]): NetPositionRow[] {
  const keyOf = ({ exchange, scrip_token, product_type }: NetPositionRow) =>
    [exchange, scrip_token, product_type].join()
  const overall = new Set(rows.filter((one) => one.daily_or_expiry === 'EXPIRY').map(keyOf))
  const missing = rows.filter((one) => one.daily_or_expiry === 'DAILY' && !overall.has(keyOf(one)))
  return [...rows, ...missing.map((one) => ({ ...one, daily_or_expiry: 'EXPIRY' as const }))]
}

export const bookOf = (
  ordinary: readonly NetPositionRow[],
  interop: readonly NetPositionRow[] = [],
): Book => ({
  ordinary: buildPositions(withOverall(ordinary), 0),
  interop: buildPositions(withOverall(interop), 1),
})

/** All of a position on one exchange. */
export const legOf = (gatewayRow: NetPositionRow): Leg => {
  const whole = position(gatewayRow)
  return { ...whole, open_quantity: whole.net_quantity }
}

export function position(gatewayRow: NetPositionRow) {
  const { daily, expiry } = buildPositions([gatewayRow], 0)
  return (daily[0] ?? expiry[0])! as WholePosition
}

/** The share "TWO" on NSE, which is preferred, and on BSE: its rows in the ordinary and in the interoperable view. */
export function onTwoExchanges(onNse: number, onBse: number, combined = onNse + onBse) {
  const preferred = { preferred_exchange: 'NSE_EQ', preferred_scrip_token: 'TWO' }
  return {
    ordinary: [
      row('TWO', onNse, 100, preferred),
      row('TWO', onBse, 101, { ...preferred, exchange: 'BSE_EQ', scrip_token: 'TWO-B' }),
    ],
    interop: [row('TWO', combined, 99, { ...preferred, exchange: 'EQ Combined', scrip_token: 0 })],
  }
}

/** Publishes a quote as the feed does. Holders deliver it with the next frame. */
export function publishQuote(
  token: string | number,
  LTP: string,
  exchange = 'NSE_EQ',
  ClosePrice = '100.00',
) {
  const Scrip = new clsScripKey(clsTradingMethod.getMktSegFromApiExchangeName(exchange), token)
  g.pubsub.publish(
    'MTLRES',
    Object.assign(new clsTouchlineResponse(), { Scrip, LTP, ClosePrice, PriceFormat: 2 }),
  )
}
