/*
 * Shows one offer for sale and hands a bid on it to the order ticket as a buy order. The offer's
 * fields are first turned into a scrip record; if none results, a toast says so and no ticket
 * opens. On leaving, the host is only told to close the sheet, with no request to refresh.
 */
import { CommonMethods } from '@/core/common'
import { toastservice } from '@/core/dialogs'
import { DetailsSheet } from '@/core/widgets/details-sheet'
import { openOrder } from '@/orderentry/public/open-order'
import type { Offer } from '@/scrips/public/offers-for-sale'

export interface OfsDetailsProps {
  ofsOrder: Offer
}
export interface OfsDetailsEvents {
  messageEvent: [message: { closePopUp: true }]
}

const scripOf = (offer: Offer) =>
  CommonMethods.getScripObjectOFS({
    mktSegId: offer.marketSegmentId,
    scrip_token: offer.token,
    symbol: offer.symbol,
    series: offer.series,
    instrument: offer.instrument,
    expiry_date: offer.nExpiryDate1,
    strike_price: offer.nStrikePrice1,
    option_type: offer.sOptionType,
    market_lot: offer.marketLot,
    scrip: offer,
  })?.scripDetail

/** One offer for sale. A bid is a buy order, which the order ticket takes. */
export class OfsDetails extends DetailsSheet<OfsDetailsProps, OfsDetailsEvents> {
  /** The order names the scrip. */
  get canBid() {
    // A missing or zero token or segment, or an empty symbol, rules a bid out.
    const { token, marketSegmentId, symbol } = this.props.ofsOrder
    return Boolean(token && marketSegmentId && symbol)
  }

  showPopUpOrderEntry() {
    const scrip = scripOf(this.props.ofsOrder)
    if (scrip) openOrder('B', scrip)
    else toastservice.showAtBottom('Unable to get scrip details.')
  }

  protected report() {
    this.emit('messageEvent', { closePopUp: true })
  }
}
