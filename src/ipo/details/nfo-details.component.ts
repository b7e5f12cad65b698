import { changesOf } from '@/account/changes'
import { checkGuestMode } from '@/core/guest-gate'
import { oneAtATime } from '@/core/one-at-a-time'
import { DetailsSheet } from '@/core/widgets/details-sheet'
import { schemeOrder, type FundOrderType, type SchemeOrder } from '@/mutualfunds/public/scheme-order'
import type { NewFund } from '../public/new-funds'

export interface NfoDetailsProps {
  nfoOrder: NewFund
}
export interface NfoDetailsEvents {
  /** With `isRefreshNFOOrdBook` a purchase was made, or may have been, and the host loads its offers again. */
  messageEvent: [message: { closePopUp: true; isRefreshNFOOrdBook: boolean }]
}

/** One new fund offer, with the way into the fund order entry. */
export class NfoDetails extends DetailsSheet<NfoDetailsProps, NfoDetailsEvents> {
  /** What the order entry is opened with; it shows while this is set. */
  scripdata?: SchemeOrder & { page_name: 'nfo' }
  isLoading = false
  private readonly once = oneAtATime()
  private readonly changesSeen = changesOf(['funds'])

  viewMFOrderEntry(orderType: FundOrderType) {
    if (checkGuestMode()) return
    const { amc_code, scheme_type, option_code, scheme_name, scheme_code } = this.props.nfoOrder
    const filter = {
      amcCode: amc_code,
      schemeType: scheme_type,
      schemeCode: '',
      optCode: option_code,
      lstUpdtTime: '',
      schemeName: scheme_name,
      txtSchemeCode: scheme_code,
    }
    return this.once(async () => {
      this.isLoading = true
      const order = await schemeOrder(filter, orderType)
      this.isLoading = false
      if (!this.isShown) return
      if (typeof order === 'string') return order
      this.scripdata = { ...order, page_name: 'nfo' }
      return undefined
    })
  }

  /** The order entry was closed by its own control, or after an order: then the whole sheet closes. */
  closeMFOrderEntry() {
    this.scripdata = undefined
    this.closePopUp()
  }

  onBack() {
    const wasOpen = this.scripdata !== undefined
    this.scripdata = undefined
    return wasOpen
  }

  protected report() {
    const isRefreshNFOOrdBook = this.changesSeen !== changesOf(['funds'])
    this.emit('messageEvent', { closePopUp: true, isRefreshNFOOrdBook })
  }
}
