import { clsConstants as c } from '@/core/constants'
import { safely } from '@/core/screen/guard'
import { g, type PriceBand } from '@/core/state'

export interface BandCheck {
  valid: boolean
  /** The order must not go out; otherwise the client may confirm it. */
  isRestrictive: boolean
  errorMsg: string
}

type Amount = number | string

const spots: number[] = [c.C_V_MCX_SPOT, c.C_V_BSECOMM_SPOT, c.C_V_NSECOMM_SPOT]
const futures: string[] = [
  c.C_S_INSTRUMENT_FUTCOM_TEXT,
  c.C_S_INSTRUMENT_FUTSTK_TEXT,
  c.C_S_INSTRUMENT_FUTIRF_TEXT,
  c.C_S_INSTRUMENT_FUTIRD_TEXT,
  c.C_S_INSTRUMENT_FUTIRC_TEXT,
  c.C_S_INSTRUMENT_FUTIRT_TEXT,
  c.C_S_INSTRUMENT_FUTCUR_TEXT,
  c.C_S_INSTRUMENT_OPTFUT_TEXT,
  c.C_S_INSTRUMENT_FUTIDX_TEXT,
]
const limitOrders: string[] = [c.C_S_ORDER_REGULARLOT_TEXT, c.C_S_ORDER_STOPLOSS_TEXT, 'RL']
const marketOrders: string[] = [
  c.C_S_ORDER_REGULARLOT_MARKET_TEXT,
  c.C_S_ORDER_STOPLOSS_MARKET_TEXT,
  'RL-MKT',
]
const twoLegged: string[] = [c.C_S_PRODUCTTYPE_MP_TEXT, c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT]

/**
 * Checks an order's price, and for cover and bracket orders the stop-loss trigger, against the broker's bands
 * around the last traded price. Prices are compared in whole units of the instrument's decimal locator.
 */
export function validateLTPPriceBand(
  segment: number | string,
  symbol: string,
  kind: string,
  instrument: string,
  orderType: string,
  side: string,
  lastPrice: Amount,
  closePrice: Amount,
  orderPrice: Amount,
  lastPriceAgain: Amount,
  decimalLocator: Amount,
  product: string,
  stopLossTrigger?: Amount,
): BandCheck {
  const result: BandCheck = { valid: true, isRestrictive: false, errorMsg: '' }
  return safely('CommonMethods', 'validateLTPPriceBand', result, () => {
    const segmentId = Number(segment)
    const locator = Number(decimalLocator) || c.C_V_NORMAL_DECIMALLOCATOR
    const scaled = (price: Amount) => Math.round(Number(price) * locator)
    const reference = referencePrice()
    if (segmentId === c.C_V_BSECOMM_SPOT || segmentId === c.C_V_NSECOMM_SPOT) return result
    if (segmentId === c.C_V_MCX_SPOT && reference <= 0 && kind !== 'SPREAD') return result

    const band = findBand(segmentId, symbol, kind, instrument, orderType, scaled(reference))
    if (!band) return result
    const decimals = g.ExchManager.returnPrecisionForPrice(segmentId, String(decimalLocator).length - 1)
    const buys = side === c.C_S_ORDER_BUY_TEXT

    const order = breach(band, buys, scaled(reference), scaled(orderPrice))
    if (order) add(orderType === 'SL' ? 'Trigger ' : '', order)
    if (band.additional_validation_for.includes('SL') && twoLegged.includes(product)) {
      // The stop-loss leg trades the other way round.
      const trigger = breach(band, !buys, scaled(reference), stopLossTrigger ? scaled(stopLossTrigger) : 0)
      if (trigger) add('SL Trigger ', trigger)
    }
    return result

    function referencePrice() {
      const last = Number(lastPrice)
      const missing = !lastPrice || Number(lastPriceAgain) <= 0
      if (spots.includes(segmentId)) return missing ? Number(closePrice) : last
      const spreadWithoutTrade = kind === 'SPREAD' && !last && futures.includes(instrument) && missing
      return (kind !== 'SPREAD' && !(last > 0)) || spreadWithoutTrade ? Number(closePrice) : last
    }

    function add(prefix: string, { above, limit }: Breach) {
      const restrictive = band!.alert_type !== 'INFORMATIVE'
      const code = restrictive ? (above ? 'OE125' : 'OE126') : above ? 'OE123' : 'OE124'
      // Rounded into the band, or the price that is named would be refused too.
      const round = above ? Math.floor : Math.ceil
      const shown = (round((limit / locator) * 10 ** decimals) / 10 ** decimals).toFixed(decimals)
      let text = g.dMsgMaster.getItem(code) ?? ''
      for (let times = restrictive ? 2 : 1; times > 0; times--) text = text.replace('{0}', () => shown)
      result.valid = false
      result.isRestrictive = restrictive
      result.errorMsg += (result.errorMsg && '<br />') + prefix + text
    }
  })
}

/** The first band that covers the reference price and applies to this kind of order. */
function findBand(
  segment: number,
  symbol: string,
  kind: string,
  instrument: string,
  orderType: string,
  reference: number,
) {
  const allShares = instrument === c.C_S_INSTRUMENT_EQUITIES_TEXT
  const candidates = g.arrLTPPriceBandMaster.filter(
    (band) =>
      Number(band.market_segment_id) === segment &&
      (allShares ||
        (band.instrument_type !== undefined &&
          instrument.startsWith(band.instrument_type) &&
          ['ALL', kind].includes(band.scrip_instrument))),
  )
  const ownBands = candidates.filter((band) => band.symbol === symbol)
  const bands = ownBands.length ? ownBands : candidates.filter((band) => Number(band.symbol_wise) === 0)
  return bands.find(
    (band) =>
      Number(band.lower_ltp) <= reference &&
      reference <= Number(band.higher_ltp) &&
      (limitOrders.includes(orderType) ||
        (marketOrders.includes(orderType) && band.additional_validation_for.includes('RL-MKT'))),
  )
}

interface Breach {
  above: boolean
  limit: number
}

/** Limits are fractions of binary numbers: a price exactly on one is inside. */
const tolerance = 1e-6

function breach(band: PriceBand, buys: boolean, reference: number, price: number): Breach | undefined {
  const distance = (range: Amount | undefined) =>
    band.validation_type === 'PERCENTAGE' ? (reference * Number(range)) / 10_000 : Number(range)
  const [worst, favourable] = [distance(band.worst_price_range), distance(band.favourable_price_range)]
  const known = ['PERCENTAGE', 'FLAT_PRICE'].includes(band.validation_type)
  const upper = (known ? reference + (buys ? worst : favourable) : 0) + tolerance
  const lower = (known ? reference - (buys ? favourable : worst) : 0) - tolerance
  const checksFavourable = Number(band.favourable_price_range) !== 0
  if ((buys || checksFavourable) && price > upper) return { above: true, limit: upper }
  if ((!buys || checksFavourable) && price < lower) return { above: false, limit: lower }
  return undefined
}
