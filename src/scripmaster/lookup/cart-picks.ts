import { CommonMethods } from '@/core/common'
import { clsAppConfigConstants } from '@/core/constants'
import type { ScripRow } from '@/core/database'
import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import type { clsScripDetail, clsScripObject, GatewayRow } from '@/core/records'
import { Model, type Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { alreadyInCart, defaultOrder, refusalOf } from '@/ordercart/public/default-order'
import { backToOpenCart } from '@/ordercart/public/open-cart'
import { isBanned } from '@/orderentry/public/bans'
import type { ScripCollection } from '../public/scrip-collection'

const bannedQuestion = 'Security is in banned list, do you want to add order in cart?'

/** An order's scrip, as far as this screen reads it. */
interface ScripOfOrder {
  scripDet: { token: number | string; _MktSegId?: number }
}

/** A working copy of the open cart's orders. The cart itself changes only in `save`. */
export class CartPicks extends Model implements ScripCollection {
  selectCartScrips: GatewayRow[] = []
  /** What was taken out. Put back, an order keeps its terms: a sale must not return as a purchase. */
  private removed: GatewayRow[] = []
  cartSavingFlag = false
  /** A cart is open; without one a scrip goes into a cart that the user chooses. */
  orderCartObj = false
  ordercartName = ''
  readonly question = 'Do you want to save scrip(s) in Order Cart?'

  /** `cartScrip` is a scrip that is added while no cart is open: the user chooses one for it. */
  constructor(private readonly page: Screen & { cartScrip?: clsScripObject }) {
    super()
  }

  get name() {
    return this.ordercartName || 'Order Cart'
  }

  get count() {
    return this.selectCartScrips.length
  }

  get isChanged() {
    return this.cartSavingFlag
  }

  /** Every visit begins with the cart as it is, but picks stay: a look at a quote must not cost them. */
  reload() {
    if (this.isChanged) return
    const cart = g.User.ordercartItem
    this.orderCartObj = Object.keys(cart).length > 0
    this.ordercartName = cart.ordercartName ?? ''
    this.selectCartScrips = [...(cart.orders ?? [])]
    this.removed = []
    this.cartSavingFlag = false
  }

  private find(segment: number, token: number | string, orders = this.selectCartScrips) {
    return orders.find((order) => {
      const { scripDet } = order.scripDetail as ScripOfOrder
      return scripDet._MktSegId === segment && String(scripDet.token) === String(token)
    })
  }

  private orderOf({ nMarketSegmentId, nToken }: ScripRow) {
    return this.find(clsTradingMethod.GetMarketSegmentID(nMarketSegmentId), nToken)
  }

  has(row: ScripRow) {
    return this.orderOf(row) !== undefined
  }

  add(row: ScripRow, isRecent = false) {
    const scrip = CommonMethods.getScripObject(row)
    const { scripDetail } = scrip
    const { MktSegId, token } = scripDetail.scripDet
    const refuse = toastservice.showAtBottom
    if (refusalOf(scrip)) return refuse(refusalOf(scrip))
    if (!this.orderCartObj) return void (this.page.cartScrip = scrip)
    const most = settings.ordersPerCart
    if (this.count >= most)
      return refuse(`You cannot add more than ${most} ${isRecent ? 'order' : 'scrip'} in single cart.`)
    if (this.find(MktSegId, token)) return refuse(alreadyInCart)
    this.selectCartScrips.push(this.find(MktSegId, token, this.removed) ?? defaultOrder(scrip))
    this.change()
    return this.bannedScriptRequest(scripDetail)
  }

  remove(row: ScripRow) {
    const order = this.orderOf(row)
    if (order) this.removed.push(order)
    this.drop(order)
  }

  private drop(order?: GatewayRow) {
    this.selectCartScrips = this.selectCartScrips.filter((one) => one !== order)
    this.change()
  }

  private change() {
    this.cartSavingFlag = true
  }

  /** Asks the user whether to keep the order if its contract is banned for new positions. */
  private async bannedScriptRequest(scrip: clsScripDetail) {
    // A cart that has been saved meanwhile is asked about when it is placed.
    if (!(await isBanned(scrip)) || this.page.lifespan.isAway) return
    const text = g.dMsgMaster.getItem(clsAppConfigConstants.APP_BANNED_SCRIP_MESSAGE) || bannedQuestion
    if ((await askToGoOn('Order Entry', text, ['Yes', 'No'])) === false)
      this.drop(this.find(scrip.scripDet.MktSegId, scrip.scripDet.token))
  }

  save() {
    if (!this.count) {
      this.cartSavingFlag = false
      return toastservice.showAtBottom('Add at least one scrip to save your order cart')
    }
    g.User.ordercartItem.orders = [...this.selectCartScrips]
    if (this.cartSavingFlag) g.User.showPlaceOrderBtn = false
    this.cartSavingFlag = false
    backToOpenCart()
  }
}
