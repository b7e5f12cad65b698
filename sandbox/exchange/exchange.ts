/*
 * Runs the exchange as a repeated look at every client: open orders, multileg orders and alerts
 * are tried against current prices. The first look after the date changes settles the ledgers
 * before anything else, then releases waiting orders, sends standing orders again, and runs plans
 * and fund orders. The date last handled is kept in one module variable, shared by all clients.
 * Reopening a halted market releases that market's waiting orders without waiting for morning.
 */
import { clients, type Client } from '../accounts/client'
import { clock, DAY, momentOf } from '../clock'
import type { Instrument } from '../market/instrument'
import { instruments } from '../market/instruments'
import { prices } from '../market/prices'
import { checkAlerts } from './alerts'
import { accept, refuse, tryFill } from './book'
import { paise } from './contract-value'
import { settleFunds } from './fund-orders'
import { gainOf, isDelivery } from './funds'
import { netQuantity, newPosition, totalOf, type Ledger, type Position } from './ledger'
import { tryMultileg } from './multileg'
import type { Order } from './order'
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

/** Returns the function that stops it. */
export function openExchange(): () => void {
  day = clock.today()
  const timer = setInterval(() => {
    try {
      // An exception leaving a timer callback would end the Node process; caught here, it costs
      // one look and the next follows 250 ms later.
      look()
    } catch (error) {
      console.error('exchange', error)
    }
  }, LOOK_EVERY)
  return () => clearInterval(timer)
}

let day = clock.today()

/**
 * Compares identity, so a contract counts as expired both when its token is gone and when the
 * token now leads to another instrument object.
 */
const hasExpired = (instrument: Instrument) =>
  instruments.find(instrument.nSegmentId, instrument.nToken) !== instrument

const waitingOf = ({ orders }: Ledger) => orders.filter(({ status }) => status === 'AMOACCEPTED')

/** An order that was taken after the market's hours goes to the exchange. */
function release(client: Client, order: Order): void {
  if (hasExpired(order.instrument)) refuse(client, order, 'The contract has expired')
  else accept(client, order)
}

/** A halted market opens again. */
export function resume(segmentId: number): void {
  if (!prices.isHalted(segmentId)) return
  // Must come before the releases, so that the waiting orders meet an open market.
  prices.resume(segmentId)
  for (const client of clients.all)
    for (const order of waitingOf(client.ledger))
      if (order.instrument.nSegmentId === segmentId) release(client, order)
}

/** Settles yesterday and sends what waited for the morning. */
function beginDay(): void {
  // Several days can pass between two looks: after 48 hours this is 2, and a standing order with 3
  // days left keeps 1.
  const passed = Math.max(1, Math.round((momentOf(clock.today()) - momentOf(day)) / DAY))
  day = clock.today()
  for (const client of clients.all) {
    const { ledger } = client
    const waiting = waitingOf(ledger)
    for (const order of ledger.orders) if (order.status === 'PENDING') order.status = 'CANCELLED'
    settle(ledger)
    ledger.earlierTrades.push(...ledger.trades.filter(({ order }) => order.standing))
    Object.assign(ledger, { orders: waiting, trades: [], multileg: [], authorisations: [] })
    // The ledger now holds this very array, so the loop runs over a copy that releasing cannot
    // disturb.
    for (const order of [...waiting]) release(client, order)
    for (const standing of ledger.standing) {
      standing.daysLeft = hasExpired(standing.draft.instrument) ? 0 : Math.max(0, standing.daysLeft - passed)
      // One that was handed in last night has just been sent.
      if (stateOf(standing) === 'PENDING' && !waiting.some((order) => order.standing === standing.id))
        send(client, standing)
    }
    runSips(client)
    settleFunds(ledger)
  }
}

function settle(ledger: Ledger): void {
  ledger.cash += ledger.addedToday - ledger.withdrawnToday
  ledger.addedToday = 0
  ledger.withdrawnToday = 0
  for (const movement of ledger.movements) if (movement.status === 'PENDING') movement.status = 'ACCEPTED'
  const carried: Position[] = []
  // Purchases first: what was bought on one exchange may have been sold on the other.
  for (const position of [...ledger.positions].sort((a, b) => netQuantity(b) - netQuantity(a))) {
    const { instrument, product } = position
    if (isDelivery(instrument, product)) {
      deliver(ledger, position)
      continue
    }
    // Gains up to the close are paid into cash even for positions that end here. Only unexpired
    // CARRYFORWARD positions with a net quantity go on.
    const close = prices.close(instrument)
    const gain = gainOf(position, close)
    ledger.cash += gain.booked + gain.open
    const net = netQuantity(position)
    if (!net || hasExpired(instrument) || product !== 'CARRYFORWARD') continue
    const opened = totalOf(position, net > 0 ? 'BUY' : 'SELL', position.openedAt).average
    carried.push(newPosition(instrument, product, net, opened, close))
  }
  ledger.positions = carried
  // Delivery only lowers quantities, so holdings sold down to 0 are dropped here, after all
  // positions are done.
  ledger.holdings = ledger.holdings.filter(({ quantity }) => quantity > 0)
  ledger.cash = paise(ledger.cash)
}

/** What was bought for delivery is held from now on, what was sold is gone. */
function deliver(ledger: Ledger, position: Position): void {
  const { instrument } = position
  ledger.cash += position.soldValue - position.boughtValue
  const net = netQuantity(position)
  // Matched by ISIN, so a share bought on one exchange and sold on the other is one holding.
  const held = ledger.holdings.find((holding) => holding.instrument.sISINCode === instrument.sISINCode)
  const price = totalOf(position, 'BUY', 0).average
  if (!held) {
    if (net > 0) ledger.holdings.push({ instrument, quantity: net, averagePrice: price })
    return
  }
  // Needs the old quantity, so it precedes the addition: 10 at 400 and 5 at 430 average 410. A
  // sale leaves the average alone.
  if (net > 0) held.averagePrice = (held.averagePrice * held.quantity + price * net) / (held.quantity + net)
  held.quantity += net
}
