/*
 * Writes the order book of an instrument as one text message: the fields common to whole quotes
 * first, then one row for each price level. Quantities are converted once, at the start, and
 * everything after works on that copy.
 */
import { clsConstants as c } from '@/core/constants'
import { dayText, timeText } from '../clock'
import type { Level } from '../market/depth'
import type { Instrument } from '../market/instrument'
import type { Quote } from '../market/prices'
import { message, record } from './messages'
import { asCounted, feedTime, quoteFields, scaled } from './quotes'

/** "09:15:03 2025-06-27", unlike all other times of the feed. */
const depthTime = (moment: number) => `${timeText(moment)} ${dayText(moment)}`

/** The quote with the best five bids and offers. */
export function bestFive(instrument: Instrument, published: Quote): string {
  const quote = asCounted(instrument, published)
  const price = (level?: Level) => level && scaled(instrument, level.price)
  // The longer side decides the number of rows. With five bids and two offers there are five, and
  // the last three carry bid fields only, since record drops undefined values.
  const levels = Array.from({ length: Math.max(quote.buy.length, quote.sell.length) }, (_, place) => {
    const bid = quote.buy[place]
    const offer = quote.sell[place]
    return record([
      [c.C_S_TAG_BUYQTY, bid?.quantity],
      [c.C_S_TAG_BUYPRICE, price(bid)],
      [c.C_S_TAG_BUYERS, bid?.orders],
      [c.C_S_TAG_SELLQTY, offer?.quantity],
      [c.C_S_TAG_SELLPRICE, price(offer)],
      [c.C_S_TAG_SELLERS, offer?.orders],
    ])
  })
  return message(
    c.C_S_MSGCODE_BESTFIVE_RESPONSE,
    feedTime(quote.lastTime),
    [...quoteFields(instrument, quote, depthTime(quote.lastTime)), [c.C_S_TAG_NOOFRECORDS, levels.length]],
    levels,
  )
}
