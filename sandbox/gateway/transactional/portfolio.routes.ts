/*
 * Shows positions and holdings and turns requests for conversion into calls of `convert`. For the
 * position list, `combine` gathers what counts as the same contract, `rowsOf` decides which views
 * a position or group deserves, and `positionRow` works out the figures. A conversion comes either
 * as plain fields or as tagged text, and the second form is rewritten into the first so that both
 * take one path. `interoperability` is shared state read anew by each request, and it affects the
 * preferred listing and the configuration reply.
 */
import { clsConstants as c } from '@/core/constants'
import type { Client } from '../../accounts/client'
import {
  isCountedInLots,
  isShare,
  paise,
  priceText,
  referenceRateOf,
  valueOf,
} from '../../exchange/contract-value'
import { convert } from '../../exchange/conversion'
import { isDelivery } from '../../exchange/funds'
import { totalOf, type Position, type Total } from '../../exchange/ledger'
import type { Side } from '../../exchange/order'
import { readRequest } from '../../feed/messages'
import { Refusal } from '../../http/router'
import { locatorOf, type Instrument } from '../../market/instrument'
import { segmentList } from '../../market/segments'
import { fieldsOf, success, textOf } from '../gateway'
import { TENANT } from '../tenant'
import { holdingRows } from './holding-rows'
import { scripOf } from './order-rows'
import { instrumentAt, productOf, quantityOf, sideOf, trading, withDevice, type Fields } from './requests'

/** Whether positions of one instrument on two exchanges are shown, and settled, as one. */
export const interoperability = { on: false }

/** A real rate travels as a whole number; rupee currency contracts have 1, all others 0. */
function rateOf(instrument: Instrument): number {
  // A rate of exactly 1 means there is nothing to scale, and the 1 or 0 sent instead is decided by
  // the locator.
  const rate = referenceRateOf(instrument)
  // A rate of 83.25 travels as 832500000.
  return rate === 1 ? Number(locatorOf(instrument) > 100) : Math.round(rate * 10_000_000)
}

type View = 'DAILY' | 'EXPIRY'

/** How a row is named: a combined row by its group, and every row of that group by the same preferred listing. */
interface Naming {
  /**
   * Set for combined rows only. A field left out falls back to the row's own instrument.
   */
  exchange?: string
  preferred?: Instrument
}

/**
 * The average comes from the summed value, not from the single averages. Dividing by the value at
 * a price of 1 takes the size of the contract out again: where that value equals the quantity, 10
 * at 100 and 30 at 120 give 4600 / 40 = 115. A quantity of 0 gives 0 and no division.
 */
function sumOf(instrument: Instrument, totals: readonly Total[]): Total {
  const quantity = totals.reduce((sum, one) => sum + one.quantity, 0)
  const value = totals.reduce((sum, one) => sum + one.value, 0)
  return { quantity, value, average: quantity ? value / valueOf(instrument, quantity, 1) : 0 }
}

/** Of several positions when the exchanges are combined: each was opened and settled at prices of its own. */
function positionRow(members: readonly Position[], view: View, naming: Naming) {
  // Needs at least one member, and all must be of the same contract and product, since the first
  // speaks for the row.
  const { instrument, product } = members[0]!
  const { exchange = instrument.ExchangeSegment, preferred = instrument } = naming
  const money = (price: number) => priceText(instrument, price)
  // What was brought along from earlier days belongs to the overall view alone.
  const seen = members.map((one) => (view === 'DAILY' ? { ...one, carried: 0 } : one))
  // Takes the name of a price and not a price, because each member is to be valued at its own.
  const total = (side: Side, since: 'carriedAt' | 'openedAt') =>
    sumOf(
      instrument,
      seen.map((one) => totalOf(one, side, one[since])),
    )
  const buy = total('BUY', 'carriedAt')
  const sell = total('SELL', 'carriedAt')
  // Above 0 is a long position and below 0 a short one: 50 bought and 20 sold give 30.
  const net = buy.quantity - sell.quantity
  // Tested on `seen`, where the daily view has set `carried` to 0. The three `cf_` fields are
  // therefore 0 in that view.
  const isCarried = seen.some(({ carried }) => carried)
  // Brings the largest order into lots where the contract is counted so: 1000 units with a lot of
  // 50 become 20.
  const lot = isCountedInLots(instrument) ? instrument.nRegularLot : 1
  // `net_value` is sales less purchases, so a position only bought shows a negative one. The net
  // price is the average of the side that outweighs the other, and 0 when both are equal.
  return {
    ...scripOf(instrument),
    exchange,
    preferred_exchange: preferred.ExchangeSegment,
    preferred_scrip_token: preferred.nToken,
    product_type: product,
    daily_or_expiry: view,
    net_quantity: net,
    buy_quantity: buy.quantity,
    sell_quantity: sell.quantity,
    buy_value: paise(buy.value),
    sell_value: paise(sell.value),
    net_value: paise(sell.value - buy.value),
    net_price: money(net ? (net > 0 ? buy : sell).average : 0),
    avg_buy_price: money(buy.average),
    avg_sell_price: money(sell.average),
    cf_buy_value: isCarried ? paise(total('BUY', 'openedAt').value) : 0,
    cf_sell_value: isCarried ? paise(total('SELL', 'openedAt').value) : 0,
    cf_net_price: money(isCarried && net ? total(net > 0 ? 'BUY' : 'SELL', 'openedAt').average : 0),
    unsetteled_quantity: isDelivery(instrument, product) ? net : 0,
    price_num: instrument.nPriceNum,
    price_den: instrument.nPriceDen,
    gen_num: instrument.nAVMBuyMargin,
    gen_den: instrument.nAVMSellMargin,
    reference_rate: rateOf(instrument),
    max_single_transaction_qty: Math.floor(instrument.nMaxSingleTransactionQty / lot),
  }
}

/** A position that was converted whole has no row left. */
function rowsOf(members: readonly Position[], naming: Naming = {}) {
  // Today's trades give both views, and a position merely carried gives the overall one alone.
  // With neither there is no row.
  const isTraded = members.some(({ bought, sold }) => bought || sold)
  return [
    ...(isTraded ? [positionRow(members, 'DAILY', naming)] : []),
    ...(isTraded || members.some(({ carried }) => carried) ? [positionRow(members, 'EXPIRY', naming)] : []),
  ]
}

/** The same share, or the same contract, whatever the exchange. Commodities are never combined. */
const sameness = ({ instrument, product }: Position) =>
  [
    groupOf(instrument) ?? instrument.ExchangeSegment,
    instrument.sISINCode || instrument.sSymbol,
    instrument.nExpiryDate1,
    instrument.nStrikePrice1,
    instrument.sOptionType,
    product,
  ].join()

/**
 * A `Map` keeps the order of insertion, so groups appear in the order of their first position, and
 * that position names the group.
 */
function combine(positions: readonly Position[]): Position[][] {
  const groups = new Map<string, Position[]>()
  for (const position of positions)
    groups.set(sameness(position), [...(groups.get(sameness(position)) ?? []), position])
  return [...groups.values()]
}

/**
 * Undefined means the contract is never combined: `sameness` then uses the exchange itself as part
 * of its key, which keeps the listings apart.
 */
function groupOf(instrument: Instrument): string | undefined {
  if (isShare(instrument)) return c.C_S_COMBINED_CASH
  // The same bound on the locator as in `rateOf`. It is tested before the name, so a contract
  // above it belongs to the currency group whatever its name says.
  if (locatorOf(instrument) > 100) return c.C_S_COMBINED_CDS
  return /IDX|STK/.test(instrument.sInstrumentName) ? c.C_S_COMBINED_FNO : undefined
}

function positionRows(positions: readonly Position[], combined: boolean) {
  const groups = combine(positions)
  // One set of rows for a whole group, under the group's name in place of an exchange.
  if (combined) return groups.flatMap((group) => rowsOf(group, { exchange: groupOf(group[0]!.instrument) }))
  // Stays empty while interoperability is off. The lookup below then finds nothing, and each row
  // names its own listing as the preferred one.
  const preferred = new Map(
    interoperability.on ? groups.map(([first]) => [sameness(first!), first!.instrument]) : [],
  )
  // Every position keeps its own rows here. Grouping only lends them the listing of the group's
  // first position.
  return positions.flatMap((position) => rowsOf([position], { preferred: preferred.get(sameness(position)) }))
}

function conversion(client: Client, body: Fields) {
  // Comes first, because the products are read with regard to the instrument.
  const instrument = instrumentAt(textOf(body.exchange), textOf(body.scrip_token))
  const from = productOf(body.old_product_type, instrument)
  const to = productOf(body.new_product_type, instrument)
  const [side, quantity] = [sideOf(body.transaction_type), quantityOf(body.quantity)]
  const named = client.ledger.orders.find(({ id }) => id === textOf(body.bo_order_id))
  // The family goes along only if the named order is in this instrument and in the product to
  // convert from. Instruments are compared as objects, so this relies on the order and
  // `instrumentAt` sharing the same one.
  const family = named?.instrument === instrument && named.product === from ? named.family : undefined
  // Success is reported once this returns, so a conversion that is not possible has to throw.
  convert(client, { instrument, side, quantity, from, to, family })
  return success(undefined, { message: 'Conversion request submitted' })
}

/** The same request as the feed's HTTP channel writes it. Orders are not taken in this form. */
function taggedConversion(text: string): Fields {
  const { code, fields } = readRequest(text)
  // The code arrives as text, hence the conversion before comparing.
  if (Number(code) !== c.C_V_MSGCODES_POSITION_CONVERSION_REQUEST)
    throw new Refusal(400, 'OEData is no position conversion')
  // The fields are keyed by text while the constants for the tags are numbers.
  const field = (tag: number) => fields.get(String(tag))
  // Uses the names that `conversion` reads from a plain body. The segment number is turned into
  // the exchange's API name, as `instrumentAt` looks it up by that.
  return {
    exchange: segmentList.find(({ id }) => id === Number(field(c.C_V_TAG_MKTSEGID)))?.api,
    scrip_token: field(c.C_V_TAG_SCRIPTOKEN),
    transaction_type: Number(field(c.C_V_TAG_BUYORSELL)) === c.C_V_ORDER_BUY ? 'BUY' : 'SELL',
    quantity: field(c.C_V_TAG_ORIGQTY),
    old_product_type: field(c.C_V_TAG_SOURCEPRODTYPE),
    new_product_type: field(c.C_V_TAG_PRODUCTTYPE),
    bo_order_id: field(c.C_V_TAG_BO_GATEWAYORDERNO),
  }
}

export const routes = [
  trading('GET', 'v1/portfolio/positions/all', ({ query }, { ledger }) =>
    success(positionRows(ledger.positions, query.intropStatus === '1')),
  ),
  trading('PUT', 'v1/portfolio/positions', ({ body }, client) => conversion(client, withDevice(body))),
  trading('POST', `${TENANT}/v1/placeOrder`, ({ body }, client) =>
    conversion(client, taggedConversion(textOf(fieldsOf(body).OEData))),
  ),
  trading('GET', `${TENANT}/v1/getStockView/:user/:group/-1/:isin/ZOLTAPI/1/:type`, ({ params }, client) => {
    // The path names a user, but holdings are given only to the client who is signed in.
    if (params.user !== client.userId) throw new Refusal(403, 'These holdings are not yours')
    // A missing ISIN becomes an empty text, and spaces around a given one are dropped. This reply
    // is built by hand and does not go through `success`.
    return { status: 'Success', data: holdingRows(client, params.isin?.trim() ?? '') }
  }),
  trading('GET', 'v1/getInteropConfiguration', () =>
    success(
      [
        [c.C_V_COMBINED_CASH, c.C_S_CASH_TEXT],
        [c.C_V_COMBINED_FNO, 'FNO'],
        [c.C_V_COMBINED_CDS, 'CDS'],
      ].map(([nCombinedSegmentId, sSegment]) => ({
        nInteropPreferredCCL: interoperability.on ? 1 : -1,
        nCombinedSegmentId,
        sSegment,
      })),
    ),
  ),
]
