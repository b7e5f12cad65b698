// States of an account that take long to reach by hand. Each adds to what the client has.
import { clock, contractDay, DAY, dayText, indianTime, secondsSince1980 } from '../clock'
import { issues } from '../corporate/issues'
import { cartOrder } from '../corporate/recommendations'
import { navOf } from '../corporate/schemes'
import { fill, newOrder, place, type Draft } from '../exchange/book'
import { newCart } from '../exchange/carts'
import { addUnits, change, fundStates } from '../exchange/fund-account'
import { placeFundOrder } from '../exchange/fund-orders'
import { FUNDS } from '../exchange/movements'
import { placeMultileg } from '../exchange/multileg'
import { nextNumber } from '../exchange/numbers'
import type { Side } from '../exchange/order'
import { orderSip } from '../exchange/sips'
import { locatorOf, toTick, type Instrument } from '../market/instrument'
import { instruments } from '../market/instruments'
import { prices } from '../market/prices'
import { segments } from '../market/segments'
import type { Client } from './client'
import { accountAt } from './entitlements'
import { contract, share } from './practice-clients'
import { applyFor, scheme } from './practice-funds'
import { addAlert, addEarlierMovements } from './practice-prepared'

/**
 * A fraction of the last price, put on the instrument's tick: with a last price of 500, a part of
 * 0.96 asks for 480. The price is read at the moment of the call.
 */
const near = (instrument: Instrument, part: number) => toTick(instrument, prices.last(instrument) * part)

/**
 * The price of 0 means that none is named; bookTrade then takes the last price instead.
 */
const atMarket = (instrument: Instrument, side: Side, quantity: number, product: string): Draft => ({
  instrument,
  side,
  quantity,
  product,
  type: 'RL-MKT',
  price: 0,
})

/** A purchase that stays open, well below the market. */
const resting = (instrument: Instrument, quantity: number): Draft => ({
  ...atMarket(instrument, 'BUY', quantity, 'DELIVERY'),
  type: 'RL',
  price: near(instrument, 0.96),
})

/** Books a filled order without any check, so that size and funds don't matter. */
export function bookTrade(client: Client, draft: Draft): void {
  // The order goes straight into the ledger and is filled whole at once, without passing through
  // place.
  const order = newOrder(draft)
  client.ledger.orders.push(order)
  // A draft with a price of its own is filled at that price; the 0 of a market draft falls through
  // to the last price.
  fill(client, order, order.quantity, draft.price || prices.last(draft.instrument))
}

/**
 * The filter runs before the cut, so count is the number of NSE shares, not of instruments looked
 * at. When fewer are listed, the result is simply shorter.
 */
const shares = (count: number) =>
  instruments.lasting
    .filter(
      ({ nSegmentId, sSeries, nIsIndex }) => nSegmentId === segments.nse.id && sSeries === 'EQ' && !nIsIndex,
    )
    .slice(0, count)

function addMultileg(client: Client): void {
  const spread = instruments.bySymbol('SBIN').find(({ nSpread }) => nSpread)
  const [first, second] = spread ? instruments.legs(spread) : []
  if (!spread || !first || !second) throw new Error('There is no spread on SBIN')
  const leg = (instrument: Instrument, side: Side) =>
    atMarket(instrument, side, instrument.nRegularLot, 'CARRYFORWARD')
  // The first leg is sold and the second bought, so second minus first is what the spread costs.
  // The limit lies 10 below that and may be negative: with 800 and 806 it is 6 - 10 = -4.
  const limit = toTick(first, prices.last(second) - prices.last(first) - 10)
  const legs = [leg(first, 'SELL'), leg(second, 'BUY')] as const
  placeMultileg(client, { kind: 'SPREAD', spread, validity: 'DAY', legs: [...legs] })
  // The limit of the whole spread travels on the first leg, while the second stays a market draft.
  // A difference of exactly 10 would give 0, the price of a market draft, so -1 takes its place.
  placeMultileg(client, {
    kind: 'SPREAD',
    spread,
    validity: 'DAY',
    legs: [{ ...legs[0], type: 'RL', price: limit || -1 }, legs[1]],
  })
  // One call and one put, a regular lot of each. The same two legs serve again in the order with
  // three legs below.
  const options = (['CE', 'PE'] as const).map((type) => leg(contract('NIFTY', segments.nseFo, type), 'BUY'))
  placeMultileg(client, { kind: '2L', validity: 'IOC', legs: options })
  const future = leg(contract('NIFTY', segments.nseFo), 'BUY')
  // Its limit isn't met, so it is cancelled at once.
  const missed = { ...future, type: 'RL', price: near(future.instrument, 0.98) } as const
  placeMultileg(client, { kind: '3L', validity: 'IOC', legs: [missed, ...options] })
}

function addSips(client: Client): void {
  // A negative startsIn puts the beginning into the past, which lets a plan have instalments
  // behind it.
  const plan = (symbol: string, startsIn: number, capPrice: number) => {
    const { year, month, day } = indianTime(clock.now() + startsIn * DAY)
    // The start is written day first, as 05-03-2025. The monthly date stops at 28, a day that
    // every month has: a plan that starts on the 31st gets 28.
    return orderSip(client, {
      instrument: share(symbol),
      side: 'BUY',
      by: 'QUANTITY',
      size: 2,
      capPrice,
      frequency: 'MONTHLY',
      weekday: '',
      start: [day, month, year].map((part) => String(part).padStart(2, '0')).join('-'),
      date: Math.min(day, 28),
      instalments: 12,
    })
  }
  plan('HDFCBANK', 3, 1234.5)
  const paused = plan('TCS', -45, near(share('TCS'), 0.95))
  const price = near(paused.instrument, 0.94)
  paused.status = 'STOPPED'
  // The history is written by hand: the first instalment falls on the plan's start 45 days ago,
  // the second 30 days later. A traded quantity of 0 with a remark marks the one that bought
  // nothing.
  paused.done = [
    { at: clock.now() - 45 * DAY, ordered: 2, traded: 2, price, remarks: '' },
    { at: clock.now() - 15 * DAY, ordered: 2, traded: 0, price, remarks: 'The price is above the cap' },
  ]
}

/**
 * Of what cartOrder returns, only scripDetail is kept. The changes are spread last, so they win
 * over both the order's own fields and the expiry.
 */
const cartLine = (instrument: Instrument, quantity: number, changes: object = {}) => ({
  scripDetail: {
    ...cartOrder(instrument, quantity).scripDetail,
    // Seconds since 1980, whatever the name says.
    ...(instrument.nExpiryDate ? { expiryInMilliSec: instrument.nExpiryDate } : {}),
    ...changes,
  },
})

/** A NIFTY future that is no longer listed. */
function expiredFuture(): Instrument {
  // Both expiry fields below come from this one moment, so the number and the text name the same
  // day. The rest, such as the lot, is taken from a contract that is still listed.
  const past = clock.now() - 35 * DAY
  return {
    ...contract('NIFTY', segments.nseFo),
    nToken: 999_999,
    nExpiryDate: secondsSince1980(past),
    nExpiryDate1: contractDay(past),
  }
}

/**
 * Looked up by name. A scenario changes the client it is given and returns nothing; most lists are
 * added to, so running one twice doubles its entries. The count concerns the long lists at the
 * end.
 */
export const scenarios: Record<string, (client: Client, count: number) => void> = {
  orders(client) {
    // The cash comes first, because these orders go through place and not through bookTrade, which
    // skips the checks.
    client.ledger.cash += 1_000_000
    place(client, { ...resting(share('TCS'), 2), afterMarket: true })
    const partly = place(client, resting(share('AXISBANK'), 10))
    // Fills 4 of the 10 at the order's own limit, which leaves 6 open.
    fill(client, partly, 4, partly.price)
    place(client, resting(share('MARUTI'), 1)).stuckAs = 'OMSXMITTED'
    place(client, resting(share('KOTAKBANK'), 3)).stuckAs = 'ADMINPENDING'
    // Ties the order to the client's first cart. A client without carts gets an empty identifier,
    // so carts have to be added before this scenario if the link matters.
    place(client, { ...resting(share('ICICIBANK'), 5), identifier: client.carts[0]?.id ?? '' })
    const offer = instruments.lasting.find(({ nSegmentId }) => nSegmentId === segments.offers.id)
    // The offer is optional: when none is listed this order is left out, whereas a missing SBIN
    // spread makes addMultileg throw.
    if (offer) place(client, resting(offer, 10))
    addMultileg(client)
    addSips(client)
  },

  positions(client) {
    client.ledger.cash += 30_000_000
    const nifty = contract('NIFTY', segments.nseFo)
    // These drafts carry no price, so bookTrade fills them at the last one. AXISBANK comes twice,
    // 120 bought and 20 sold on BSE, and the two trades stay separate orders.
    for (const draft of [
      atMarket(contract('GUARSEED10', segments.ncdex), 'BUY', 50, 'CARRYFORWARD'),
      atMarket(contract('GOLDM', segments.mcx), 'SELL', 2, 'CARRYFORWARD'),
      atMarket(contract('GOLDM', segments.bseCommodity), 'BUY', 1, 'CARRYFORWARD'),
      atMarket(contract('EURUSD', segments.nseCurrency), 'BUY', 3, 'CARRYFORWARD'),
      atMarket(share('AXISBANK'), 'BUY', 120, 'INTRADAY'),
      atMarket(share('AXISBANK', segments.bse), 'SELL', 20, 'INTRADAY'),
      atMarket(nifty, 'BUY', 4000, 'INTRADAY'),
    ])
      bookTrade(client, draft)
  },

  holdings(client) {
    // The part sets the gain or loss: 0.9 means bought at 90 what now costs 100, 1.4 means bought
    // at 140. A part of 0 gives a holding without a purchase price.
    const holding = (symbol: string, quantity: number, part: number) => {
      const instrument = share(symbol)
      return { instrument, quantity, averagePrice: near(instrument, part) }
    }
    client.ledger.holdings.push(
      { ...holding('MARUTI', 30, 0.9), pool: 5, receivable: 10, pledged: 8 },
      holding('PNB', 100, 0),
      { ...holding('IDEA', 500, 1.4), suspended: true },
      holding('KOTAKBANK', 6, 0.95),
    )
    client.holdsPurchases = true
    // Buys 4 more of a share of which 6 have just been put into the holdings. This purchase is a
    // filled order in the ledger, not an entry pushed by hand.
    bookTrade(client, atMarket(share('KOTAKBANK'), 'BUY', 4, 'DELIVERY'))
  },

  'bse-holdings'({ ledger }) {
    for (const symbol of ['BHARTIARTL', 'ICICIBANK', 'LT']) {
      const instrument = share(symbol, segments.bse)
      ledger.holdings.push({ instrument, quantity: 15, averagePrice: near(instrument, 0.9) })
    }
  },

  'mutual-funds'({ ledger, banks }) {
    const [bluechip, gold] = [scheme('Deccan Bluechip Equity'), scheme('Meadow Gold Savings')]
    // The second of them is another folio of the same scheme.
    for (const [folio, amount] of [
      ['771001/22', 12_000],
      ['771002/23', 8000],
    ] as const)
      addUnits(ledger, bluechip, amount, navOf(bluechip), folio, 'P')
    for (const fund of [gold, scheme('Meadow Equity Savings')]) addUnits(ledger, fund, 10_000, navOf(fund))
    const [bank] = banks
    // Pushed straight into the ledger so that it can carry a refusal. An approvedAt of 0 means
    // "not yet", as in the clock's stamp. A client without a bank gets empty bank fields.
    ledger.funds.mandates.push({
      id: nextNumber('fund'),
      type: 'X',
      amount: 50_000,
      bankId: bank?.id ?? '',
      account: bank?.account ?? '',
      micr: '',
      from: clock.now() - 20 * DAY,
      until: dayText(clock.now() + 3000 * DAY),
      approvedAt: 0,
      refusal: 'Signature differs',
    })
    // Places one order for each state and then moves it there, since placeFundOrder isn't told the
    // state.
    for (const state of [fundStates.inProcess, fundStates.sent]) {
      const order = { folio: '', units: 0, allUnits: false, mode: 'D', amount: 3000 }
      change(placeFundOrder(ledger, { ...order, kind: 'P', scheme: bluechip }), state)
    }
  },

  applications(client) {
    // The code is filled up with zeros to seven characters behind a 1: AB123 becomes 100AB123.
    client.otherDepositories.push(accountAt('NSDL', `1${client.code.padStart(7, '0')}`))
    const [issue] = issues().open
    if (!issue) throw new Error('There is no open issue')
    const { code, low, high, lot, leastLots } = issue
    // Quantities are multiples of the smallest bid, so they respect both the lot and the least
    // number of lots. With a lot of 50 and 1 as the least, the bids are for 100 and 150.
    const more = [
      { price: high, quantity: 2 * lot * leastLots, cutOff: true },
      { price: low, quantity: 3 * lot * leastLots, cutOff: false },
    ]
    // Makes two applications: one with the cut-off bid alone, one with both bids.
    for (const lines of [more.slice(0, 1), more]) applyFor(client, code, lines)
  },

  funds(client) {
    // The collateral is set, not added to, while the banks below are appended.
    client.ledger.collateral = 80_000
    client.banks.push(
      {
        id: 'B3',
        name: 'Coast & Hills Bank',
        account: '77001122334455',
        ifsc: 'COAS0000033',
        product: FUNDS,
      },
      { id: 'B4', name: 'Harbour Bank', account: '88009988776655', ifsc: 'HARB0000044', payInOnly: true },
    )
  },

  alerts(client) {
    // Alerts take whole numbers scaled by the instrument's locator. With a locator of 100, a last
    // price of 800 and a part of 1.06, the value is 848 * 100 = 84800. Rounding removes what
    // floating-point multiplication leaves behind.
    const above = (instrument: Instrument, part: number) =>
      Math.round(near(instrument, part) * locatorOf(instrument))
    const [sbi, titan, dollar] = [
      share('SBIN', segments.bse),
      share('TITAN'),
      contract('USDINR', segments.nseCurrency),
    ]
    const value = ['LASTTRADEDPRICE', '>=', 'USE_VALUE'] as const
    addAlert(client, sbi, value, { value: above(sbi, 1.06) })
    addAlert(client, dollar, value, { value: above(dollar, 1.03) })
    addAlert(client, expiredFuture(), value, { value: 99_999_900 })
    addAlert(client, titan, ['LASTTRADEDQUANTITY', '>', 'USE_VALUE'], { value: 900_000_000 })
    // Compares two fields of the market with each other, so no value is passed.
    addAlert(client, titan, ['LastTradedPrice', '>', 'LifeTimeHigh'], { kind: '52WH', forToday: true })
  },

  carts(client) {
    const future = contract('NIFTY', segments.nseFo)
    const lot = future.nRegularLot
    const infosys = share('INFY')
    // An order in the form of the gateway's calls, attached to a cart line. It asks for 7 shares
    // where the line itself is made for 1, so the two sources can be told apart.
    const requestBody = {
      scrip_info: {
        exchange: infosys.ExchangeSegment,
        scrip_token: infosys.nToken,
        symbol: 'INFY',
        series: 'EQ',
      },
      transaction_type: 'BUY',
      product_type: 'DELIVERY',
      order_type: 'RL',
      quantity: 7,
      price: near(infosys, 0.97),
      trigger_price: 0,
      disclosed_quantity: 0,
      validity: 'GTD',
      validity_days: 10,
      is_amo: false,
      order_identifier: '',
    }
    // BROKENLOT holds a quantity that is no multiple of the lot: with a lot of 75 it is 170.
    // EXPIRED pairs the delisted future with a share that can still be bought.
    const carts = {
      MIXED: [
        cartLine(future, lot),
        cartLine(share('ITC'), 20, { TransactionType: 'SELL' }),
        { ...cartLine(infosys, 1), requestBody },
      ],
      EXPIRED: [cartLine(expiredFuture(), lot), cartLine(share('SBIN'), 5)],
      BROKENLOT: [cartLine(future, 2 * lot + 20)],
    }
    for (const [name, orders] of Object.entries(carts))
      client.carts.push(newCart(name, orders, client.userId))
  },

  // Long lists, for benchmarks and paging.
  'many-orders'(client, count) {
    client.ledger.cash += 100_000_000
    for (const instrument of shares(count)) place(client, resting(instrument, 1))
  },
  'many-holdings'({ ledger }, count) {
    // Replaces the holdings instead of adding to them. Quantities run from 1 to 40 and begin
    // again; purchase prices run from 0.8 to 1.2 of the last price in nine steps, so gains and
    // losses mix, and the fifth share stands about even.
    ledger.holdings = shares(count).map((instrument, i) => ({
      instrument,
      quantity: 1 + (i % 40),
      averagePrice: near(instrument, 0.8 + (i % 9) / 20),
    }))
  },
  'many-positions'(client, count) {
    client.ledger.cash += 100_000_000
    // The remainder is 0 for the first share and every third one after it, and those are sold; the
    // others are bought.
    shares(count).forEach((one, i) =>
      bookTrade(client, atMarket(one, i % 3 ? 'BUY' : 'SELL', 1 + (i % 40), 'INTRADAY')),
    )
  },
  'many-movements': addEarlierMovements,
  'long-cart'(client, count) {
    client.carts.push(
      newCart(
        'LONG',
        shares(count).map((one) => cartLine(one, 1)),
        client.userId,
      ),
    )
  },
}
