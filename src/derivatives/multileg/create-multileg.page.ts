import { CommonMethods } from '@/core/common'
import { toastservice } from '@/core/dialogs'
import { checkGuestMode } from '@/core/guest-gate'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { legOfRow } from '@/exchange/orders/spread-leg'
import type { CartScrip } from '@/ordercart/public/default-order'
import { dayAndMonth, fewestLegs, mostLegs } from '@/orderentry/public/legs/leg-facts'
import { checkMayTrade, openOrder } from '@/orderentry/public/open-order'
import { strikeLabel } from '@/scrips/public/scrip-names'
import { TransactionService } from '@/services'
import type { ChainContract } from '../public/chain-contract'
import type { ChainSource } from '../public/chain-input'

/** "26 DEC 600 CE" */
export const legText = ({ row, type }: ChainContract) =>
  `${dayAndMonth(row.nExpiryDate1)} ${strikeLabel(row.nStrikePrice1)} ${type}`

/** Options of one underlying are picked here, for a multileg order or for an order cart. */
export class CreateMultilegPage extends Screen<{ source?: ChainSource }> {
  readonly derivativeCart = settings.cartFromOptionChain
  readonly title = this.derivativeCart ? 'Create Order Cart' : 'Multileg Order'
  /** The picked contracts, of any expiry; the newest first. */
  arrList: ChainContract[] = []
  /** What the cart selector is adding. */
  cartScripObjects?: CartScrip[]

  onCreate() {
    if (this.derivativeCart && !g.User.allOrdercartList.length) void this.getAllCartDetails()
  }

  private async getAllCartDetails() {
    const { User } = g
    const reply = await TransactionService.getAllOrdercarts()
    if (reply.status === 'success' && Array.isArray(reply.data)) User.allOrdercartList = reply.data
  }

  get legKeys() {
    return this.arrList.map(({ id }) => id)
  }

  get isFull() {
    return this.arrList.length >= (this.derivativeCart ? settings.ordersPerCart : mostLegs)
  }

  checkUncheck(contract: ChainContract) {
    if (this.legKeys.includes(contract.id)) this.removeLeg(contract)
    else if (!this.isFull) this.arrList = [contract, ...this.arrList]
  }

  removeLeg({ id }: ChainContract) {
    this.arrList = this.arrList.filter((leg) => leg.id !== id)
  }

  openMultiLegEntry() {
    if (checkGuestMode('order')) return
    const [newest] = this.arrList
    if (!newest) return
    const { scripDetail } = CommonMethods.getScripObject(newest.row)
    if (this.derivativeCart) {
      if (checkMayTrade(scripDetail)) this.cartScripObjects = this.arrList.map(cartScripOf)
    } else if (this.arrList.length < fewestLegs) toastservice.showAtBottom('Minimum 2 legs are required')
    else
      openOrder('B', scripDetail, {
        fields: { productType: 'MULTILEGORDER', spread: this.arrList.map(legOf), hasLegsFromBelow: true },
      })
  }

  closeOrderCart() {
    this.cartScripObjects = undefined
  }
}

const legOf = ({ row, tick }: ChainContract) =>
  legOfRow(row, { legprice: tick.LTP, selmarketlegPrice: tick.LTP })

const cartScripOf = ({ row, tick }: ChainContract): CartScrip => ({
  scripDetail: CommonMethods.getScripObject(row).scripDetail,
  LTP: tick.LTP,
})
