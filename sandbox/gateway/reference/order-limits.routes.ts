/*
 * Tells what an order may ask for: price bands, banned scrips, surveillance grades and the limits
 * of cover and bracket orders. Most routes first turn the segment and token of the call into an
 * instrument, by id or by mask, and then build plain rows from it and from the market's
 * restrictions. The bands are a fixed table that depends on no scrip.
 */
import { C_V_CRP_PRODTYPE_MASKBRACKETORDER } from '@/core/constants/products'
import { locatorOf, type Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { prices } from '../../market/prices'
import { restrictions } from '../../market/restrictions'
import { segments } from '../../market/segments'
import { fieldsOf, listOf } from '../gateway'
import { byId, byMask, known, reference, result } from './reference'

/**
 * The ban is kept by symbol, so it holds for all contracts of that symbol in this segment at once.
 * An unknown scrip counts as not banned.
 */
const isBanned = (instrument: Instrument | undefined): boolean =>
  instrument?.nSegmentId === segments.nseFo.id && restrictions.banned.has(instrument.sSymbol)

/**
 * A stage's place is its grade. The empty text at 0 keeps 'I' at 1, and it lets an empty
 * description end up as no grade, just as a word that is not in the list does with -1.
 */
const stages = ['', 'I', 'II', 'III', 'IV']

/** How closely the exchange watches a share; "no grade" is 0 on one exchange and 100 on the other. */
function grade({ nSegmentId, sSurvMeasureDescription }: Instrument): number {
  // Only the last word counts: a description that ends in 'III' gives 3.
  const stage = stages.indexOf(sSurvMeasureDescription.split(' ').at(-1) ?? '')
  return stage > 0 ? stage : nSegmentId === segments.bse.id ? 100 : 0
}

/**
 * The names in double angle brackets go out as they stand; nothing here fills them in.
 */
const notice =
  '<<Scrip Name>> (<<Series/Group>>) on <<Exchange>> is under additional surveillance, grade <<Grade Number>>. Do you want to go on?'

/**
 * Almost all values are sent as text. The base price is the close in the instrument's smallest
 * units: with a locator of 100, a close of 3900.5 becomes '390050'. Rounding takes away what the
 * multiplication leaves behind the point.
 */
const limits = (instrument: Instrument) => ({
  nIsMatching: '1',
  nDecimalLocator: String(locatorOf(instrument)),
  nMinDiffTriggerPricePercentage: '500',
  nMinDiffLimitPricePercentage: '10',
  nMinDiffLimitTriggerPricePercentage: '20',
  nDPRPercentage: '1000',
  nProfitPricePercentage: '1000',
  nDPRValidationOn: '1',
  PriceTick: String(instrument.nPriceTick),
  nBasePrice: String(Math.round(prices.close(instrument) * locatorOf(instrument))),
  ExpiryValue: instrument.nExpiryDate1,
  StrikePriceValue: instrument.nStrikePrice1,
  nTradingAllowed: '1',
  nProductType: String(C_V_CRP_PRODTYPE_MASKBRACKETORDER),
})

/** All strikes of an option's expiry, the lowest first. */
const strikesBeside = (option: Instrument) =>
  instruments
    .bySymbol(option.sSymbol)
    .filter(
      (row) =>
        row.nSegmentId === option.nSegmentId &&
        row.nExpiryDate1 === option.nExpiryDate1 &&
        row.sOptionType === option.sOptionType,
    )
    .sort((a, b) => a.nStrikePrice - b.nStrikePrice)
    .map((row) => ({ StrikePrice: row.nStrikePrice1 }))

/**
 * One rule for a kind of instrument in a segment. Several rules may share both, as the two for
 * options do, and then the last price decides between them.
 */
interface Band {
  segment: number
  instrument: string
  kind: 'PERCENTAGE' | 'FLAT_PRICE'
  /**
   * The unit depends on `kind`: 500 is 5% as a percentage, while 2000 is 20 rupees as a flat
   * price. The two option rules meet without a jump: at a last price of 5000 paise, 40% is just
   * the 2000 paise of the flat rule.
   */
  worst: number
  favourable: number
  alert: string
  /**
   * The last prices for which the rule holds. A missing end is open, and the route sends 0 or 1e9
   * in its place.
   */
  from?: number
  to?: number
}

/** How far from the last price an order may ask; percentages in hundredths, prices in paise. */
const bands: readonly Band[] = [
  {
    segment: segments.nse.id,
    instrument: 'EQ',
    kind: 'PERCENTAGE',
    worst: 500,
    favourable: 0,
    alert: 'INFORMATIVE',
  },
  {
    segment: segments.bse.id,
    instrument: 'EQ',
    kind: 'PERCENTAGE',
    worst: 500,
    favourable: 0,
    alert: 'INFORMATIVE',
  },
  {
    segment: segments.nseFo.id,
    instrument: 'FUT',
    kind: 'PERCENTAGE',
    worst: 300,
    favourable: 900,
    alert: 'RESTRICTIVE',
  },
  {
    segment: segments.nseFo.id,
    instrument: 'OPT',
    kind: 'FLAT_PRICE',
    worst: 2000,
    favourable: 0,
    alert: 'RESTRICTIVE',
    to: 5000,
  },
  {
    segment: segments.nseFo.id,
    instrument: 'OPT',
    kind: 'PERCENTAGE',
    worst: 4000,
    favourable: 0,
    alert: 'RESTRICTIVE',
    from: 5000,
  },
  {
    segment: segments.mcx.id,
    instrument: 'FUT',
    kind: 'PERCENTAGE',
    worst: 300,
    favourable: 0,
    alert: 'INFORMATIVE',
  },
]

export const routes = [
  reference('GET', 'v1/getLTPPriceBandMaster', () => ({
    status: true,
    data: bands.map(({ segment, instrument, kind, worst, favourable, alert, from = 0, to = 1e9 }) => ({
      market_segment_id: segment,
      instrument_type: instrument,
      scrip_instrument: 'ALL',
      symbol: '',
      symbol_wise: 0,
      lower_ltp: from,
      higher_ltp: to,
      additional_validation_for: '',
      validation_type: kind,
      worst_price_range: worst,
      favourable_price_range: favourable,
      alert_type: alert,
    })),
  })),

  /** One scrip; the answer's only field has no name. */
  reference('GET', 'v1/getBannedScripStatus/:segment/:token', ({ params }) =>
    result([{ '': isBanned(byId(params.segment, params.token)) ? 1 : 0 }]),
  ),
  reference('POST', 'v1/getBannedScripStatus', ({ body }) =>
    result(
      listOf(fieldsOf(body).scrip_info).flatMap((one) => {
        const { mktSegmentId, token } = fieldsOf(one)
        // A scrip that is not found gives no row, so the answer can be shorter than the question;
        // callers have to match rows by their contents and not by place.
        const contract = byId(mktSegmentId, token)
        return contract
          ? [
              {
                nBanFlag: isBanned(contract) ? 1 : 0,
                sSymbol: contract.sSymbol,
                nExpiryDate: contract.nExpiryDate1,
                nStrikePrice: contract.sOptionType ? contract.nStrikePrice1 : -1,
                sOptionType: contract.sOptionType || 'XX',
              },
            ]
          : []
      }),
    ),
  ),
  reference('GET', 'v1/getGSMGradeCategory/:mask/:token', ({ params }) =>
    result([
      [{ nIssueRate: grade(known(byMask(params.mask, params.token))) }],
      [{ sResponseString: notice }],
    ]),
  ),

  /** What a cover or bracket order may ask for. Spreads have neither. */
  reference('GET', 'v1/getMarginPlusParams/:mask/:token/*details', ({ params }) => {
    // An unknown scrip is refused here, before anything is read from it.
    const instrument = known(byMask(params.mask, params.token))
    // Where such orders are not allowed, the answer is still a success, with `nIsMatching` '0' and
    // no limits at all.
    const allowed = !instrument.nSpread && !restrictions.withoutExits.has(instrument.sSymbol)
    return result([allowed ? limits(instrument) : { nIsMatching: '0' }])
  }),
  reference('GET', 'v1/getMarginPlusParamsForOptions/:mask/:token/*details', ({ params }) => {
    // Two lists come back: a single row about the underlying, then the strikes with the same
    // symbol, segment, expiry and side as this option.
    const option = known(byMask(params.mask, params.token))
    const nAssetToken = String(option.nAssetToken)
    return result([[{ nAssetToken, nWarningPercent: nAssetToken }], strikesBeside(option)])
  }),
]
