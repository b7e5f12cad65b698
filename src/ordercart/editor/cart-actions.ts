import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { back, go } from '@/ui/stack'
import { isSameCart, nameOf } from '../cart/cart'
import { deleteCart, saveCart } from '../cart/saved-carts'
import { backToCartList } from '../public/open-cart'
import type { AddScripOrdercartPage } from './add-scrip-ordercart.page'

type EditorSheet = 'menu' | 'name' | 'question'
type Question = 'Delete' | 'Clone' | 'Customize'

/** The editor's menu, and the sheets that it leads to. */
export class CartActions extends Model {
  sheet: EditorSheet | '' = ''
  question: Question = 'Delete'
  cartNewName = ''
  renameOrderCart = false

  constructor(private readonly page: AddScripOrdercartPage) {
    super()
  }

  /** A sheet also reports its closing when another has taken its place. */
  setSheet(sheet: EditorSheet, isOpen: boolean) {
    if (isOpen) this.sheet = sheet
    else if (this.sheet === sheet) this.sheet = ''
  }

  addNewScrips() {
    this.sheet = ''
    const most = settings.ordersPerCart
    if (this.page.cartScripList.length >= most)
      return toastservice.showAtBottom(`You cannot add more than ${most} orders in single cart.`)
    g.User.createNewCartFlag = true
    go('lookup')
  }

  removeScrips() {
    this.sheet = ''
    go('select-scrip-ordercart', { purpose: 'remove' })
  }

  ask(question: Question) {
    if (question !== 'Customize' && !this.page.ordercartName)
      return toastservice.showAtBottom(`Please save your cart and then ${question.toLowerCase()} it.`)
    this.question = question
    this.sheet = 'question'
  }

  async confirmQuestion() {
    if (this.question !== 'Delete') return go('select-scrip-ordercart', { purpose: 'clone' })
    if (!(await deleteCart(this.page.cart)) || !this.page.isShown) return
    back()
    backToCartList()
  }

  askName(isRename: boolean) {
    this.cartNewName = this.page.cart.ordercartName ?? ''
    this.renameOrderCart = isRename && this.cartNewName !== ''
    this.sheet = 'name'
  }

  /** The name sheet's "Save". A new cart goes on to its confirmation. */
  async saveOrderCart() {
    if (this.sheet !== 'name') return
    const { cart, placing } = this.page
    const name = this.cartNewName.trim()
    const objection = this.objectionTo(name)
    if (objection) return toastservice.showAtBottom(objection)
    this.sheet = ''
    // "Rename Cart" gets here without the checks of the editor's button.
    const goesOn = !cart.ordercartId && placing.checkQuantities()
    this.page.takeLastPrices()
    await Promise.all([saveCart(cart, name), goesOn && placing.ordercartConfirm()])
  }

  private objectionTo(name: string) {
    if (/[^a-z\d\s]/i.test(name)) return 'Special characters are not allowed.'
    if (!name) return 'Please enter cart name.'
    const others = g.User.allOrdercartList.filter((saved) => !isSameCart(saved, this.page.cart))
    return others.map(nameOf).includes(name.toUpperCase())
      ? 'Looks like this cart name is already exists. Try using a different name.'
      : ''
  }
}
