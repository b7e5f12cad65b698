import { clock, DAY, stamp } from '../clock'
import type { Cart } from '../exchange/carts'
import { companies } from '../market/companies'
import { locatorOf, toTick, type Instrument } from '../market/instrument'
import { instruments } from '../market/instruments'
import { prices } from '../market/prices'
import { chance } from '../random'
import { firmOfSymbol } from './firms'

/** What the broker's analysts advise; more than one entry when they have said something since. */
export interface Recommendation {
  id: string
  /** Nothing for a whole cart. */
  share?: Instrument
  buys: boolean
  tag: string
  at: number
  until: number
  /** Attributes of the detail's elements. */
  details: Record<string, string>[]
}

const EVERY = DAY / 6
const KEPT = 40
/** A number with this in it belongs to a cart. */
const CART = '1D'

const shares = () =>
  companies.filter(({ weight }) => weight).flatMap(({ symbol }) => firmOfSymbol(symbol)?.nse ?? [])

function advice(number: number): Recommendation | undefined {
  const luck = chance(`advice ${number}`)
  const share = luck.pick(shares())
  const at = number * EVERY
  const buys = luck.next() < 0.7
  const [then] = prices.history(share, at, at + 60_000, 60_000)
  if (!then) return undefined
  const away = (part: number) => toTick(share, then.open * (1 + (buys ? part : -part)))
  const [entry, target, stop] = [then.open, away(0.04), away(-0.02)]
  const call = buys ? 'Long Call' : 'Short Call'
  const detail = (sSubTypes: string, moment: number) => ({
    sRecoId: `R${number}`,
    sRecoGroup: '',
    nBuySell: buys ? '1' : '2',
    EnteredPrice: entry.toFixed(2),
    SQPrice: target.toFixed(2),
    SLPrice: stop.toFixed(2),
    sSubTypes,
    sFormattedReco: `${buys ? 'Buy' : 'Sell'} ${share.sSymbol} @ ${entry.toFixed(2)}`,
    dEnteredTime: stamp(moment),
    sURL: '',
  })
  const reached = buys ? prices.last(share) >= target : prices.last(share) <= target
  return {
    id: `R${number}`,
    share,
    buys,
    tag: luck.pick(['Intraday', 'Short Term', 'Long Term']),
    at,
    until: at + 10 * DAY,
    details: [detail(call, at), ...(reached ? [detail(`${call} - Square Off Triggered`, clock.now())] : [])],
  }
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

const cartAdvice = ({ id, name, modifiedAt }: Cart): Recommendation => ({
  id,
  buys: true,
  tag: 'Basket',
  at: modifiedAt,
  until: modifiedAt + 30 * DAY,
  details: [
    {
      sRecoId: id,
      sRecoGroup: id,
      nBuySell: '3',
      EnteredPrice: '',
      SQPrice: '',
      SLPrice: '',
      sSubTypes: 'Cart',
      sFormattedReco: name,
      dEnteredTime: stamp(modifiedAt),
      sURL: '',
    },
  ],
})

/** The latest first. */
export function recommendations(): Recommendation[] {
  const latest = Math.floor(clock.now() / EVERY)
  const calls = Array.from({ length: KEPT }, (_, i) => advice(latest - i) ?? [])
  return [...calls.flat(), ...recommendedCarts().map(cartAdvice)].sort((a, b) => b.at - a.at)
}
