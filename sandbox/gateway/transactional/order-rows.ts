/*
 * Builds reply rows from the exchange's own records: orders, trades, standing orders, multileg
 * orders and instalment plans. The builders for orders, legs and plans start from the instrument's
 * fields, and prices are written by `priceText` with the instrument they belong to. A standing
 * order's row is the row of its latest order with its own fields laid over it, so the order of
 * keys matters there. `page` then chooses, counts and cuts the rows by a test that the caller
 * hands in, and `isWorking` is that test for orders.
 */
import { momentOfDay, spelledDay, stamp } from '../../clock'
import { isShare, priceText } from '../../exchange/contract-value'
import { exposed, isAlive } from '../../exchange/families'
import type { MultilegOrder } from '../../exchange/multileg'
import { isOpen, openQuantity, type Family, type Order, type Trade } from '../../exchange/order'
import { nextInstalment, type Sip } from '../../exchange/sips'
import { ageOf, stateOf, tradedOf, type StandingOrder } from '../../exchange/standing-orders'
import { locatorOf, type Instrument } from '../../market/instrument'
import { pageOf } from '../gateway'

/**
 * Written for an expiry, strike or option type that is 0 or empty, since `||` treats both alike,
 * and for a day that is undefined.
 */
const NONE = 'NA'

/** How rows name an instrument. */
export const scripOf = (instrument: Instrument) => ({
  exchange: instrument.ExchangeSegment,
  scrip_token: instrument.nToken,
  symbol: instrument.sSymbol,
  series: instrument.sSeries,
  instrument: instrument.sInstrumentName,
  expiry_date: instrument.nExpiryDate1 || NONE,
  strike_price: instrument.nStrikePrice1 || NONE,
  option_type: instrument.sOptionType || NONE,
  market_lot: instrument.nRegularLot,
})

/**
 * Conversion is tested first, so a converted family reads CONVERTED whether it is still alive or
 * not.
 */
const familyStatus = (family: Family) =>
  family.converted ? 'CONVERTED' : isAlive(family) ? 'PENDING' : 'COMPLETED'

/**
 * Serves orders with and without a family. Without one the family's ids and status become empty
 * texts, and its prices and the remaining quantity become 0, so the row keeps the same keys.
 */
export function orderRow(order: Order) {
  const { instrument, family, leg } = order
  // Ties the row's prices to one instrument, so that none can be written in the form of another
  // contract.
  const money = (price: number) => priceText(instrument, price)
  // The entry order of the family, which may be `order` itself. That is why `parent_order_id`
  // below also asks for `main !== order`: an entry must not name itself as its parent.
  const main = family?.orders[0]
  // For a cover order exactly one of `cover_exit` and `cover_reorder` is true: exit while the
  // family lives, reorder once it does not or when there is no family. For other products both are
  // false.
  const isCover = order.product === 'COVER'
  // `stuckAs` wins over the real status when it is set. The pending quantity is 0 as soon as the
  // order is closed, even if a part of it never traded. In `leg_indicator_num` the stop-loss leg
  // is 2 and every other leg, a target included, is 1.
  return {
    ...scripOf(instrument),
    order_id: order.id,
    transaction_type: order.side,
    product_type: order.product,
    order_type: order.type,
    status: order.stuckAs ?? order.status,
    total_quantity: order.quantity,
    pending_quantity: isOpen(order) ? openQuantity(order) : 0,
    traded_quantity: order.traded,
    order_price: money(order.price),
    trigger_price: money(order.trigger),
    disclosed_quantity: order.disclosed,
    validity: order.validity,
    validity_days: order.days,
    is_amo_order: order.afterMarket,
    order_timestamp: stamp(order.placedAt),
    exchange_timestamp: stamp(order.acceptedAt),
    exchange_order_no: order.exchangeNo,
    order_identifier: order.identifier,
    client_order_no: order.id.slice(-5),
    gateway_order_id: order.id,
    order_source_text: 'Mobile',
    initiated_by: 'Mobile',
    modified_by: '',
    error_reason: order.reason,
    cover_modify: isCover && isOpen(order),
    cover_exit: isCover && family !== undefined && isAlive(family),
    cover_reorder: isCover && !(family && isAlive(family)),
    cover_modify_main_qty: isCover ? (main?.quantity ?? 0) : 0,
    leg_indicator_num: leg === 'Stop Loss Leg' ? 2 : 1,
    main_leg_transaction_type: main?.side ?? order.side,
    remaining_quantity: family ? exposed(family) : 0,
    netposition_display_prod: isShare(instrument) ? 'DELIVERY' : 'CARRYFORWARD',
    bracket_details: {
      parent_order_id: order.product === 'BRACKET' && main && main !== order ? main.id : '',
      leg_indicator: leg,
      bo_order_id: family?.id ?? '',
      bo_order_status: family ? familyStatus(family) : '',
      bo_modify_flag: 0,
      profit_price: money(family?.profitPrice ?? 0),
      stoploss_price: money(family?.stopPrice ?? 0),
      stoploss_trigger_price: money(family?.stopTrigger ?? 0),
      stoploss_jump_price: money(family?.trail.step ?? 0),
      ltp_jump_price: money(family?.trail.everyMove ?? 0),
    },
  }
}

/**
 * A trade holds its whole order, so side, token and the form of the price are read from there and
 * not stored twice.
 */
export const tradeRow = ({ no, order, quantity, price, at }: Trade) => ({
  order_id: order.id,
  scrip_token: order.instrument.nToken,
  transaction_type: order.side,
  trade_no: no,
  trade_quantity: quantity,
  trade_price: priceText(order.instrument, price),
  display_trade_timestamp: stamp(at),
})

/**
 * Keyed by what `stateOf` returns. A new state needs an entry here, or its rows would have no
 * status.
 */
const standingStatus = { PENDING: 'ACTIVE', EXECUTED: 'COMPLETED', CANCELLED: 'CANCELLED' }

/** All that the order working for it today says, under the number of the whole. */
export const standingRow = (standing: StandingOrder) => {
  // `draft` describes the whole, `sent` the orders placed for it.
  const { id, draft, sent, placedAt, daysLeft } = standing
  // Undefined while nothing has been sent. Spreading it then adds nothing, and the row has just
  // the fields written out below.
  const latest = sent.at(-1)
  // The spread has to stay first, because the keys after it replace the id, status, quantities,
  // prices and timestamp of the single order. With a draft for 100 and 30 traded, the row says 70
  // pending while the state is PENDING and 0 afterwards. With 3 days left at an age of 2,
  // `validity_days` is 5, and 2 left at an age of 3 gives 5 again.
  return {
    ...(latest && orderRow(latest)),
    order_id: id,
    gateway_order_id: id,
    status: standingStatus[stateOf(standing)],
    total_quantity: draft.quantity,
    pending_quantity: stateOf(standing) === 'PENDING' ? draft.quantity - tradedOf(standing) : 0,
    traded_quantity: tradedOf(standing),
    order_price: priceText(draft.instrument, draft.price),
    trigger_price: priceText(draft.instrument, draft.trigger ?? 0),
    // Counted from `order_timestamp`, so that the last day stays the same every morning.
    validity_days: daysLeft + ageOf(standing),
    order_timestamp: stamp(placedAt),
  }
}

/**
 * One row for each order sent, in the order they are kept. Price and traded quantity are read from
 * that order, not from the draft.
 */
export const standingHistory = ({ sent }: StandingOrder) =>
  sent.map((order) => ({
    gtd_order_id: order.id,
    order_date: stamp(order.placedAt),
    traded_quantity: order.traded,
    order_price: priceText(order.instrument, order.price),
  }))

/**
 * Each leg has an instrument and quantities of its own, so nothing is added up across legs. As in
 * `orderRow`, a closed leg has nothing pending.
 */
const legRow = (order: Order) => ({
  ...scripOf(order.instrument),
  dec_loc: locatorOf(order.instrument),
  price_tick: order.instrument.nPriceTick,
  qty_unit: order.instrument.sQtyUnit,
  transaction_type: order.side,
  order_price: priceText(order.instrument, order.price),
  total_quantity: order.quantity,
  pending_quantity: isOpen(order) ? openQuantity(order) : 0,
  traded_quantity: order.traded,
  exchange_order_no: order.exchangeNo,
})

/**
 * Exchange, symbol and product are taken from the first leg and stay undefined if there is none.
 * The empty `leg_no_3` must stand before the spread of the legs: index 2 yields the same key, so a
 * real third leg replaces it. A reason is wrapped as "RMS|id|reason" only when there is one.
 */
export const multilegRow = (order: MultilegOrder) => ({
  gateway_order_no: order.id,
  client_order_no: order.id.slice(-5),
  exchange: order.legs[0]?.instrument.ExchangeSegment,
  symbol: order.legs[0]?.instrument.sSymbol,
  product_type: order.legs[0]?.product,
  initiated_by: 'Mobile',
  modified_by: '',
  spread_token: order.spread?.nToken ?? '',
  spread_symbol: order.spread?.sSymbol ?? '',
  leg_indicator: order.kind === 'SPREAD' ? 'spread' : order.kind,
  status: order.status,
  error_reason: order.reason && `RMS|${order.id}|${order.reason}`,
  validity: order.validity,
  ordertime: stamp(order.placedAt),
  // Two legs leave an empty third one.
  leg_no_3: {},
  ...Object.fromEntries(order.legs.map((leg, i) => [`leg_no_${i + 1}`, legRow(leg)])),
})

/** "2024-MAR-05" */
const namedDay = (moment: number | undefined) =>
  moment === undefined ? NONE : spelledDay(moment).toUpperCase().split('-').reverse().join('-')

/**
 * Relies on the weekday being in capitals, since its first letter is kept as it is: "MONDAY"
 * becomes "Every Monday".
 */
const frequencyText = ({ frequency, weekday, date }: Sip) => {
  // Whatever is neither daily nor weekly is told by its date, so a date of 5 reads "On 5".
  if (frequency === 'DAILY') return 'Daily'
  return frequency === 'WEEKLY'
    ? `Every ${weekday.slice(0, 1)}${weekday.slice(1).toLowerCase()}`
    : `On ${date}`
}

/**
 * `size` means money or units depending on `by`, so it goes to the amount or to the unit and the
 * other one is 0. An instalment counts as executed, and reads COMPLETED, once something of it
 * traded. One that traded nothing stays in the history as REJECTED. For 3 units at 10.5 the amount
 * is "31.50".
 */
export const sipRow = (sip: Sip) => ({
  ...scripOf(sip.instrument),
  sip_id: sip.id,
  status: sip.status,
  transaction_type: sip.side,
  investment_type: sip.by,
  invested_qty_or_val: sip.size,
  cap_price: sip.capPrice,
  frequency_type: sip.frequency,
  frequency_details: frequencyText(sip),
  frequency_start_date: namedDay(momentOfDay(sip.start)),
  /** The next one. */
  installment_date: namedDay(nextInstalment(sip)),
  no_of_installments: sip.instalments,
  executed_installments: sip.done.filter(({ traded }) => traded > 0).length,
  installment_amount: sip.by === 'VALUE' ? sip.size : 0,
  installment_unit: sip.by === 'QUANTITY' ? sip.size : 0,
  created_date: stamp(sip.createdAt),
  created_by: 'Mobile',
  modified_by: '',
  order_history: sip.done.map((instalment) => ({
    transaction_date: stamp(instalment.at),
    order_quantity: instalment.ordered,
    traded_quantity: instalment.traded,
    traded_price: priceText(sip.instrument, instalment.price),
    amount: (instalment.traded * instalment.price).toFixed(2),
    trade_status: instalment.traded ? 'COMPLETED' : 'REJECTED',
    remarks: instalment.remarks,
  })),
})

/** The lists ask for a page of open (1), completed (2) or all (-1) rows, the latest first. */
export function page<T>(query: Record<string, string>, rows: readonly T[], open: (row: T) => boolean) {
  // Without a status, or with one other than 1 and 2, the whole list is meant.
  const wanted = query.orderStatus ?? '-1'
  // Counted before the choice and the paging, so the three totals do not depend on the list asked
  // for: 5 rows with 2 open always give 2, 3 and 5.
  const opened = rows.filter(open)
  // May be `rows` itself, and `reverse` works in place. The copy made below keeps the caller's
  // list, which can be the ledger's own, in its order.
  const chosen = wanted === '1' ? opened : wanted === '2' ? rows.filter((row) => !open(row)) : rows
  return {
    rows: pageOf([...chosen].reverse(), query.offset, query.limit, 20),
    metadata: {
      open_records: opened.length,
      completed_records: rows.length - opened.length,
      all_records: rows.length,
    },
  }
}

/**
 * An entry that has filled still counts as open while its family lives, so it stays in the list of
 * open orders as long as its exits work. Other legs count by their own state alone.
 */
export const isWorking = (order: Order): boolean =>
  isOpen(order) || (order.leg === 'Main Leg' && order.family !== undefined && isAlive(order.family))
