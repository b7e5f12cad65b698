import { CROSS_PAIR, DOLLAR } from '../market/currencies'
import { locatorOf, type Instrument } from '../market/instrument'
import { segments } from '../market/segments'

/** In these segments an order for 1 is an order for one contract, not for one unit. */
const countedInLots = new Set<number>(
  [
    segments.mcx,
    segments.nsel,
    segments.icex,
    segments.msx,
    segments.msxFo,
    segments.msxCurrency,
    segments.nseCurrency,
    segments.bseCurrency,
    segments.nseCommodity,
    segments.bseCommodity,
  ].map(({ id }) => id),
)

export const isCountedInLots = (instrument: Instrument): boolean => countedInLots.has(instrument.nSegmentId)

/** The scrip master keeps the general numerator and denominator in its two margin columns. */
const generalFactor = ({ nAVMBuyMargin, nAVMSellMargin }: Instrument) => nAVMBuyMargin / nAVMSellMargin || 1

/** Rupees for one unit of the currency in which a contract is priced. */
export const referenceRateOf = ({ sSymbol }: Instrument): number => (sSymbol === CROSS_PAIR ? DOLLAR : 1)

/** Rupees that one of the ordered quantity is worth at a price of one rupee. */
export const multiplierOf = (instrument: Instrument): number =>
  (isCountedInLots(instrument) ? instrument.nRegularLot * generalFactor(instrument) : 1) *
  (instrument.nPriceNum / instrument.nPriceDen || 1) *
  referenceRateOf(instrument)

export const valueOf = (instrument: Instrument, quantity: number, price: number): number =>
  quantity * price * multiplierOf(instrument)

export const isShare = (instrument: Instrument): boolean => !instrument.nExpiryDate

/** Four decimals where the market has them. */
export const priceText = (instrument: Instrument, price: number): string =>
  price.toFixed(locatorOf(instrument) > 100 ? 4 : 2)

/** Money is kept in whole paise. */
export const paise = (amount: number): number => Math.round(amount * 100) / 100
