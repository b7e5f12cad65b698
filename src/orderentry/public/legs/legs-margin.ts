import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { g } from '@/core/state'
import { multilegBrokerageLegs, multilegMarginLegs, type SpreadLegDetail } from '@/exchange/orders/spread-leg'
import { calculateCVF, marginRequest } from '@/exchange/orders/value'
import type { MarginLeg } from '@/services'
import { lookUpScrips, rowOfKey } from '@/services/scrips'
import { OrderMargin } from '../margin/order-margin'

interface LegsSource {
  scrip: clsScripDetail
  /** As in `MarginSource`. */
  basis(): string
  /** The legs with the lots and prices for which the margin is wanted. */
  legs(): SpreadLegDetail[]
  /** Changes a leg of the margin request. */
  amend?(leg: MarginLeg, index: number): MarginLeg
}

/** The margin and the charges of a spread or multileg order. */
export class LegsMargin extends OrderMargin {
  private scrip: clsScripDetail

  constructor({ scrip, basis, legs, amend = (leg) => leg }: LegsSource) {
    super({
      scrip: () => this.scrip,
      basis: () => (g.User.isGuestUser ? '' : basis()),
      request: () => marginRequest(multilegMarginLegs(legs()).map(amend), c.C_S_MESSAGETYPE_MULTILEG_ORDER),
      brokerageLegs: () => multilegBrokerageLegs(legs(), calculateCVF(this.scrip)),
    })
    this.scrip = scrip
  }

  /** A scrip that was made from an order lacks the multipliers of its price, which the charges depend on. */
  async lookUpMultipliers() {
    const [listed] = await lookUpScrips([rowOfKey(this.scrip.scripDet)]).catch(() => [])
    if (listed) this.scrip = listed
  }
}
