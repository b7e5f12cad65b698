/*
 * Produces the broker's recommendations: generated calls on single shares, ready-made carts, and
 * entries added by hand. A call is worked out afresh from its number, which also fixes its time,
 * then passes through `recommend`, which shapes it into the records that the app reads.
 * `recommendations` merges the three sources and sorts them. The only state held here is the list
 * of added entries, which stays until it is cleared.
 */
import { clock, DAY, secondsSince1980, stamp } from '../clock'
import type { Cart } from '../exchange/carts'
import { companies } from '../market/companies'
import { locatorOf, toTick, type Instrument } from '../market/instrument'
import { instruments } from '../market/instruments'
import { prices } from '../market/prices'
import { segments } from '../market/segments'
import { chance } from '../random'
import { firmOfSymbol } from './firms'

/** What a recommendation says of its scrip. */
type Scrip = Pick<Instrument, 'nMarketSegmentId' | 'nToken' | 'sSymbol' | 'ExchangeSegment'>

/** What the broker's analysts advise; more than one entry when they have said something since. */
export interface Recommendation {
  id: string
  /** Nothing for a whole cart. */
  scrip?: Scrip
  buys: boolean
  tag: string
  at: number
  until: number
  /** Attributes of the detail's elements, the latest first. */
  details: Record<string, string>[]
}

/**
 * One call every four hours; the 40 that are kept reach back a little under a week.
 */
const EVERY = DAY / 6
const KEPT = 40
/** A number with this in it belongs to a cart. */
const CART = '1D'

/**
 * Companies with a weight whose shares trade on the NSE, in the order of the company list; the
 * carts below rely on that order when they take the first five and the next five.
 */
const shares = () =>
  companies.filter(({ weight }) => weight).flatMap(({ symbol }) => firmOfSymbol(symbol)?.nse ?? [])

export interface Advice {
  id: string
  scrip: Scrip
  /** "1" buy, "2" sell, "0" neither. */
  side: string
  at: number
  /** 0 for an order at the market price. */
  price: number
  target?: number
  stop?: number
  tag?: string
  days?: number
  /** A page of analysis. */
  url?: string
  /** What has been said since, each with a number of its own. */
  followUps?: { words: string; at: number }[]
}

/**
 * A missing price becomes an empty text, but 0 becomes "0.00".
 */
const figure = (price?: number) => (price === undefined ? '' : price.toFixed(2))

/**
 * Every side except "2" is worded as a buy, "0" included. A price of 0 is written as "Mkt" in the
 * headline, while `EnteredPrice` still says "0.00".
 */
export function recommend(advice: Advice): Recommendation {
  const { id, scrip, side, at, price, target, stop, tag = 'Short Term', days = 10, url = '' } = advice
  const buys = side !== '2'
  const call = buys ? 'Long Call' : 'Short Call'
  const detail = (sRecoId: string, sSubTypes: string, moment: number) => ({
    sRecoId,
    sRecoGroup: '',
    nBuySell: side,
    EnteredPrice: figure(price),
    SQPrice: figure(target),
    SLPrice: figure(stop),
    sSubTypes,
    sFormattedReco: `${buys ? 'Buy' : 'Sell'} ${scrip.sSymbol} @ ${price ? figure(price) : 'Mkt'}`,
    dEnteredTime: stamp(moment),
    sURL: url,
  })
  // Follow-ups are expected oldest first: they are numbered F1, F2 and so on in that order, and
  // only then reversed, so that the latest leads and the original advice comes last.
  const later = (advice.followUps ?? []).map((one, i) =>
    detail(`${id}F${i + 1}`, `${call} - ${one.words}`, one.at),
  )
  return {
    id,
    scrip,
    buys,
    tag,
    at,
    until: at + days * DAY,
    details: [...later.reverse(), detail(id, call, at)],
  }
}

/** The contract that outlives the advice. */
const futureOn = (share: Instrument, at: number) =>
  instruments
    .bySymbol(share.sSymbol)
    .filter(
      (one) =>
        one.nSegmentId === segments.nseFo.id &&
        !one.sOptionType &&
        !one.nSpread &&
        one.nExpiryDate > secondsSince1980(at + 10 * DAY),
    )
    .sort((a, b) => a.nExpiryDate - b.nExpiryDate)[0]

/** Every second one is a limit order with stop-loss and target; the others take turns. */
const turns: ((usual: Advice, share: Instrument) => Partial<Advice>)[] = [
  () => ({ price: 0 }),
  () => ({ price: 0, target: undefined }),
  () => ({ target: undefined, stop: undefined }),
  ({ at }, share) => ({ scrip: futureOn(share, at) ?? share }),
  () => ({ days: 1 }),
  () => ({ scrip: { nMarketSegmentId: 1, nToken: 999_999, sSymbol: 'DELISTED', ExchangeSegment: 'NSE_EQ' } }),
  () => ({ url: '{http}/pages/analysis' }),
  () => ({ side: '0' }),
]

/**
 * Gives the same share, direction and tag for a number as long as the list of shares stays the
 * same. The draws must keep their order, or existing numbers would turn into other advice. Nothing
 * comes back when the share has no price for that moment.
 */
function advice(number: number): Recommendation | undefined {
  const luck = chance(`advice ${number}`)
  const share = luck.pick(shares())
  const at = number * EVERY
  const buys = luck.next() < 0.7
  const [then] = prices.history(share, at, at + 60_000, 60_000)
  if (!then) return undefined
  // A positive part lies in the direction of the profit. From an opening price of 200, a buy gets
  // target 208 and stop 196, and a sell gets 192 and 204, before rounding to the tick.
  const away = (part: number) => toTick(share, then.open * (1 + (buys ? part : -part)))
  const [target, stop] = [away(0.04), away(-0.02)]
  // Compares the present price only, so the follow-up is there while the price stands at or beyond
  // the target.
  const reached = buys ? prices.last(share) >= target : prices.last(share) <= target
  const usual: Advice = {
    id: `R${number}`,
    scrip: share,
    side: buys ? '1' : '2',
    at,
    price: then.open,
    target,
    stop,
    tag: luck.pick(['Intraday', 'Short Term', 'Long Term']),
    followUps: reached ? [{ words: 'Square Off Triggered', at: clock.now() }] : [],
  }
  // Even numbers keep the usual form. Odd ones walk through the list: 1 takes the first turn, 3
  // the second, 15 the eighth, and 17 the first again.
  const turn = number % 2 ? turns[((number - 1) / 2) % turns.length] : undefined
  // The turn is spread last so that it wins; a key set to undefined there removes the usual target
  // or stop.
  return recommend({ ...usual, ...turn?.(usual, share) })
}

/** An order as the app keeps it in a cart. */
export const cartOrder = (share: Instrument, quantity: number) => ({
  scripDetail: {
    symbol: share.sSymbol,
    _Series: share.sSeries,
    _InstrumentName: share.sInstrumentName,
    _ExchangeName: share.sExchange,
    _ExpiryDate: share.nExpiryDate1 || 'NA',
    _OptionType: share.sOptionType || 'NA',
    _StrikePrice: share.nStrikePrice1 || 'NA',
    MarketLot: share.nRegularLot,
    PriceTick: share.nPriceTick,
    DecimalLocator: locatorOf(share),
    SecurityDesc: share.sSecurityDesc,
    ISIN: share.sISINCode,
    TransactionType: 'BUY',
    OrderType: 'RL-MKT',
    Quantity: quantity,
    Price: 0,
    TriggerPrice: 0,
    ProductType: share.nExpiryDate ? 'CARRYFORWARD' : 'DELIVERY',
    sSurvMeasureDescription: null,
    is_amo: false,
    disclosed_quantity: 0,
    validity: 'DAY',
    scripDet: {
      token: String(share.nToken),
      _MktSegId: share.nSegmentId,
      _MapMktSegId: share.nMarketSegmentId,
    },
  },
})

/**
 * At least one share, however dear: a price of 1600 gives 3, and one of 12,000 would round to 0
 * but gives 1.
 */
const forFiveThousand = (share: Instrument) =>
  cartOrder(share, Math.max(1, Math.round(5000 / prices.close(share))))

/** Baskets that can be bought as they are. */
export const recommendedCarts = (): Cart[] =>
  Object.entries({
    'MONTHLY FIVE': shares().slice(0, 5).map(forFiveThousand),
    'STEADY EARNERS': shares().slice(5, 10).map(forFiveThousand),
    'SMALL LOTS': instruments.lasting
      .filter(({ sSeries }) => sSeries === 'SM')
      .slice(0, 2)
      .map((share) => cartOrder(share, share.nRegularLot)),
  }).map(([name, orders], i) => ({
    id: `${CART}${i + 1}`,
    name,
    orders,
    createdBy: 'BROKER',
    modifiedBy: 'BROKER',
    modifiedAt: clock.now() - 2 * DAY,
    timesPlaced: 0,
  }))

/**
 * Puts a cart into the same shape as a call, with side "3", no prices and the cart's id as its
 * group. There is no `scrip`, since it stands for several.
 */
function cartAdvice({ id, name, modifiedAt }: Cart): Recommendation {
  const detail = (sRecoId: string, moment: number) => ({
    sRecoId,
    sRecoGroup: id,
    nBuySell: '3',
    EnteredPrice: '',
    SQPrice: '',
    SLPrice: '',
    sSubTypes: 'Cart',
    sFormattedReco: name,
    dEnteredTime: stamp(moment),
    sURL: '',
  })
  return {
    id,
    buys: true,
    tag: 'Basket',
    at: modifiedAt,
    until: modifiedAt + 30 * DAY,
    // The second one is recommended again.
    details: [...(id === `${CART}2` ? [detail(`${id}F1`, modifiedAt + DAY)] : []), detail(id, modifiedAt)],
  }
}

const added: Recommendation[] = []
export const addRecommendation = (one: Recommendation): void => void added.push(one)
/**
 * Emptied in place, because the array is a constant that the other functions here share.
 */
export const forgetRecommendations = (): void => void (added.length = 0)

/** The latest first. */
export function recommendations(): Recommendation[] {
  // Rounding down makes the newest call the one whose time has just come, never a future one.
  const latest = Math.floor(clock.now() / EVERY)
  // A call without a price becomes an empty list, which `flat` removes, so fewer than 40 may
  // remain.
  const calls = Array.from({ length: KEPT }, (_, i) => advice(latest - i) ?? [])
  // The spread builds a new array, so sorting does not disturb the order of the added entries.
  return [...added, ...calls.flat(), ...recommendedCarts().map(cartAdvice)].sort((a, b) => b.at - a.at)
}
