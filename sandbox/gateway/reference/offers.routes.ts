/*
 * Answers the scrip list of the offers market. The rows are made anew for each call from the
 * lasting instruments of that segment, and an offer's first day follows from its place in the
 * filtered list and the present time, so the days move along with the clock.
 */
import { C_S_NSE_OTS_API } from '@/core/constants/market/exchange-names'
import { C_V_OFS_IPO_BONDS } from '@/core/constants/market/segments'
import { clock, DAY, dayText } from '../../clock'
import { Refusal } from '../../http/router'
import { floorOf } from '../../market/fair-price'
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { segments } from '../../market/segments'
import { reference } from './reference'

/** Some were offered in the last days, one is offered today, the rest is still to come. */
const dayOfOffer = (place: number) => {
  // Place 2 is today: on 27 June place 0 gives the 25th and place 3 the 28th.
  const [year, month, day] = dayText(clock.now() + (place - 2) * DAY).split('-')
  return `${day}/${month}/${year}`
}

/**
 * The floor price goes out in hundredths, as the locator of 100 says: 101.5 becomes 10150.
 */
const row = (offer: Instrument, place: number) => ({
  token: offer.nToken,
  marketSegmentId: offer.nSegmentId,
  symbol: offer.sSymbol,
  series: offer.sSeries,
  instrument: offer.sInstrumentName,
  isin: offer.sISINCode,
  securityDescription: offer.sSecurityDesc,
  issuedcapital: String(offer.nIssuedCapital),
  nExpiryDate1: '-1',
  nStrikePrice1: '-1',
  sOptionType: 'NA',
  marketLot: offer.nRegularLot,
  decimalLocator: 100,
  faceValue: offer.sSeries === 'GB' ? 10_000 : 1000,
  floorPrice: Math.round(floorOf(offer) * 100),
  priceTick: offer.nPriceTick,
  issueStartDate: dayOfOffer(place),
  issueStartTime: '09:15',
})

export const routes = [
  /** Only this one market is asked for in this way; all others have the scrip master. */
  reference('GET', 'v1/scripmaster', ({ query }) => {
    // Either the name or the number of the market will do; only a call with neither is refused.
    if (query.exchanges !== C_S_NSE_OTS_API && query.mktSegId !== String(C_V_OFS_IPO_BONDS))
      throw new Refusal(400, 'This market has no such list')
    const offers = instruments.lasting.filter(({ nSegmentId }) => nSegmentId === segments.offers.id)
    return { status: 'SUCCESS', data: offers.map(row) }
  }),
]
