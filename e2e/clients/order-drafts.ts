import type { BracketOrderRequest, MultilegOrderRequest, OrderRequest, ScripInfo } from '@/services'
import { share } from '../../sandbox/accounts/practice-clients'
import { toTick, type Instrument } from '../../sandbox/market/instrument'
import { instruments } from '../../sandbox/market/instruments'
import { prices } from '../../sandbox/market/prices'

// Orders as the tickets write them.

export const reliance = () => share('RELIANCE')
export const at = (instrument: Instrument) => `${instrument.ExchangeSegment}/${instrument.nToken}`
/** A fraction of the current price, rounded to the tick. */
export const part = (instrument: Instrument, of: number) => toTick(instrument, prices.last(instrument) * of)

export const scripInfo = (instrument: Instrument): ScripInfo => ({
  exchange: instrument.ExchangeSegment,
  scrip_token: instrument.nToken,
  symbol: instrument.sSymbol,
  series: instrument.sSeries,
  expiry_date: instrument.nExpiryDate1,
  strike_price: instrument.nStrikePrice1,
  option_type: instrument.sOptionType,
})

export const marginPlusScrip = (instrument: Instrument) => ({
  segment: instrument.nMarketSegmentId,
  token: instrument.nToken,
  instrument: instrument.sInstrumentName,
  symbol: instrument.sSymbol,
  expiry: instrument.nExpiryDate1 || '-',
  strike: instrument.sOptionType ? instrument.nStrikePrice : '-',
})

/** Buys five shares at the market, unless told otherwise. */
export const draft = (changes: Partial<OrderRequest> = {}, instrument = reliance()): OrderRequest => ({
  scrip_info: scripInfo(instrument),
  transaction_type: 'BUY',
  product_type: 'DELIVERY',
  order_type: 'RL-MKT',
  quantity: 5,
  price: 0,
  trigger_price: 0,
  disclosed_quantity: 0,
  validity: 'DAY',
  is_amo: false,
  order_identifier: '',
  ...changes,
})

/** A limit order below the market, which stays open. */
export const resting = (changes: Partial<OrderRequest> = {}) =>
  draft({ order_type: 'RL', price: part(reliance(), 0.95), ...changes })

/** A bracket order; without its `profit_leg` a cover order. */
export const bracket = (price = 0): BracketOrderRequest => ({
  scrip_info: scripInfo(reliance()),
  transaction_type: 'BUY',
  main_leg: { quantity: 5, price },
  stoploss_leg: {
    legs: [{ trigger_price: part(reliance(), 0.94), price: part(reliance(), 0.935) }],
  },
  profit_leg: { legs: [{ price: part(reliance(), 1.05) }] },
})

export const spreadContract = () => instruments.bySymbol('NIFTY').find(({ nSpread }) => nSpread)!

/** The next NIFTY future. */
export const nifty = () => instruments.legs(spreadContract())[0]!

/** A calendar spread in NIFTY futures that stays open. */
export function spread(difference = 5000, lots = 1): MultilegOrderRequest {
  return {
    type: 'SPREAD',
    validity: 'DAY',
    leg_details: instruments.legs(spreadContract()).map((leg, i) => ({
      scrip_info: scripInfo(leg),
      transaction_type: i ? 'SELL' : 'BUY',
      quantity: lots * leg.nRegularLot,
      price: i ? 0 : difference,
    })),
  }
}
