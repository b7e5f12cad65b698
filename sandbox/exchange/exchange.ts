import { clients, type Client } from '../accounts/client'
import { clock, secondsSince1980 } from '../clock'
import type { Instrument } from '../market/instrument'
import { instruments } from '../market/instruments'
import { prices } from '../market/prices'
import { checkAlerts } from './alerts'
import { accept, tryFill } from './book'
import { paise } from './contract-value'
import { settleFunds } from './fund-orders'
import { gainOf, isDelivery } from './funds'
import { isSame, netQuantity, newPosition, totalOf, type Ledger, type Position } from './ledger'
import { tryMultileg } from './multileg'
import { runSips } from './sips'
import { send, stateOf } from './standing-orders'

const LOOK_EVERY = 250

/** Looks at every open order and alert: triggers are reached, prices fit, and a new day begins. */
export function look(): void {
  if (day !== clock.today()) beginDay()
  for (const client of clients.all) {
    for (const order of client.ledger.orders) tryFill(client, order)
    for (const order of client.ledger.multileg) tryMultileg(client, order)
    checkAlerts(client)
  }
}

/** Answers the function that stops it. */
export function openExchange(): () => void {
  const timer = setInterval(() => {
    try {
      look()
    } catch (error) {
      console.error('exchange', error)
    }
  }, LOOK_EVERY)
  return () => clearInterval(timer)
}

let day = clock.today()

/** Settles yesterday and sends what waited for the morning. */
export function beginDay(): void {
  day = clock.today()
  for (const client of clients.all) {
    const { ledger } = client
    const waiting = ledger.orders.filter(({ status }) => status === 'AMOACCEPTED')
    settle(ledger)
    Object.assign(ledger, { orders: waiting, trades: [], multileg: [], authorisations: [] })
    for (const order of waiting) accept(client, Object.assign(order, { instrument: today(order.instrument) }))
    sendStanding(client)
    runSips(client)
    settleFunds(ledger)
    for (const alert of client.alerts) alert.instrument = today(alert.instrument)
  }
}

function sendStanding(client: Client): void {
  for (const standing of client.ledger.standing) {
    standing.daysLeft--
    standing.draft.instrument = today(standing.draft.instrument)
    if (stateOf(standing) === 'PENDING') send(client, standing)
  }
}

/** The master is made anew every day. */
const today = (instrument: Instrument): Instrument =>
  instruments.find(instrument.nSegmentId, instrument.nToken) ?? instrument

function settle(ledger: Ledger): void {
  ledger.cash += ledger.addedToday - ledger.withdrawnToday
  ledger.addedToday = 0
  ledger.withdrawnToday = 0
  const carried: Position[] = []
  for (const position of ledger.positions) {
    const { instrument, product } = position
    if (isDelivery(instrument, product)) {
      deliver(ledger, position)
      continue
    }
    const close = prices.close(instrument)
    const gain = gainOf(position, close)
    ledger.cash += gain.booked + gain.open
    const net = netQuantity(position)
    const expired = instrument.nExpiryDate > 0 && instrument.nExpiryDate < secondsSince1980(clock.now())
    if (!net || expired || product !== 'CARRYFORWARD') continue
    const opened = totalOf(position, net > 0 ? 'BUY' : 'SELL', position.openedAt).average
    carried.push(newPosition(today(instrument), product, net, opened, close))
  }
  ledger.positions = carried
  ledger.holdings = ledger.holdings
    .filter(({ quantity }) => quantity > 0)
    .map((holding) => ({ ...holding, instrument: today(holding.instrument) }))
  ledger.cash = paise(ledger.cash)
}

/** What was bought for delivery is held from now on, what was sold is gone. */
function deliver(ledger: Ledger, position: Position): void {
  const { instrument } = position
  ledger.cash += position.soldValue - position.boughtValue
  const net = netQuantity(position)
  const held = ledger.holdings.find(
    (holding) =>
      isSame(holding.instrument, instrument) || holding.instrument.sISINCode === instrument.sISINCode,
  )
  const price = totalOf(position, 'BUY', 0).average
  if (!held) {
    if (net > 0) ledger.holdings.push({ instrument, quantity: net, averagePrice: price })
    return
  }
  if (net > 0) held.averagePrice = (held.averagePrice * held.quantity + price * net) / (held.quantity + net)
  held.quantity += net
}
