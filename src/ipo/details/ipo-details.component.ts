import { g } from '@/core/state'
import type { BidHandover } from '@/funds/public/pay-bid'
import type { Issue } from '../public/issues'
import { DetailsSheet } from './details-sheet'

export interface IpoDetailsProps {
  order: Issue
  pageSource: BidHandover['pageSource']
}
export interface IpoDetailsEvents {
  /** With `isRefreshIPOOrdBook` an application was placed, changed or cancelled, and the host loads its issues again. */
  messageEvent: [message: { isRefreshIPOOrdBook: boolean }]
}

/** One public issue and the client's applications for it. */
export class IpoDetails extends DetailsSheet<IpoDetailsProps, IpoDetailsEvents> {
  onCreate() {
    g.IPOOrderConfirm = false
  }

  protected report() {
    this.emit('messageEvent', { isRefreshIPOOrdBook: g.IPOOrderConfirm })
  }
}
