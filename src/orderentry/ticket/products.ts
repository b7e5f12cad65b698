import { CommonMethods } from '@/core/common'
import { clsConstants as c, type Product } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import type { clsScripDetail } from '@/core/records'
import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { hasExits, productIs, productWith } from '@/exchange/orders/products'
import { clsTradingMethod } from '@/market'
import type { Option } from '@/ui/components'
import { choose } from '@/ui/overlays'
import { orderPreferenceFor } from '../public/order-preferences'
import { ProductDescriptionPipe } from './pipes'
import type { PopupOrderEntry } from './ticket.page'

export const MULTILEG = 'MULTILEGORDER'

function listedProducts({ ExchangeName, scripDet }: clsScripDetail): Product[] {
  const segment = Number(scripDet.MktSegId)
  const granted = g.User.exchangeWiseProductTypes[CommonMethods.getExchangeName(segment)]
  if (!granted && segment === c.C_V_OFS_IPO_BONDS) return [c.C_S_PRODUCTTYPE_OFS_TXT]
  return granted ?? g.ExchManager.populateProductTypes(ExchangeName, segment, false)
}

/** The products of single orders that the user may choose for a scrip. */
export const grantedProducts = (scrip: clsScripDetail) =>
  listedProducts(scrip).filter((product) => !productIs(product, 'ownForm'))

const codeOf = (product: string) =>
  clsTradingMethod.getProductTypeValue(
    product === c.C_S_PRODUCTTYPE_PTST_MAIN_TEXT ? c.C_S_PRODUCTTYPE_PTST_TEXT : product,
  )

/** Finds a product under its own name or its twin's: order rows say INTRADAY where the login lists MARGIN. */
export function matchProduct(offered: Product[], product = '') {
  const code = codeOf(product)
  return (
    offered.find((one) => one === product) ?? (code ? offered.find((one) => codeOf(one) === code) : undefined)
  )
}

/** What takes the place of a product that is not offered. */
export const firstPlain = (offered: Product[]) =>
  offered.find((product) => !hasExits(product)) ?? offered[0] ?? ''

/** The broker's default product for the segment, if one is configured. */
const brokersProduct = (segment: number) =>
  Object.entries(settings.defaultProducts ?? {}).find(
    ([exchange]) =>
      g.User.exchangesList.includes(exchange) &&
      clsTradingMethod.getMktSegFromApiExchangeName(exchange) === segment,
  )?.[1]

export const nameOf = (product: string) => {
  const brokers = g.User.dynamicproductTypes?.length && clsTradingMethod.getDynamicProductTypeName(product)
  return (brokers !== product && brokers) || clsTradingMethod.getProductTypeName(product) || product
}

/** "" where the description would only repeat the name. */
function descriptionOf(product: string) {
  const description = clsTradingMethod.getProductTypeDescription(product) || ProductDescriptionPipe(product)
  return description === nameOf(product) ? '' : description
}

/** The product tabs of the ticket. */
export class TicketProducts extends Model {
  arrProductTypes: Product[] = []
  /** False after a handed product was refused, which frees the tabs of a re-order. */
  isCRPProdTypeExist = true
  /** The product with which the ticket was opened. A user who may leave it can always return to it. */
  private readonly first: Product | ''

  constructor(private readonly page: PopupOrderEntry) {
    super()
    this.first = page.chosen.product
  }

  get arrProductTypesUI(): Option<Product>[] {
    return this.arrProductTypes.map((value) => ({
      value,
      id: `segment-${value}`,
      text: nameOf(value),
      detail: descriptionOf(value),
      disabled: !this.isEnabled(value),
    }))
  }

  private isEnabled(product: Product) {
    const { draft, mode, flags } = this.page
    if (product === draft.product || matchProduct([product], this.first)) return true
    if (mode.modifyFlag || mode.isFromNetposition) return false
    if (flags.hasProductType || !this.isCRPProdTypeExist) return true
    return product === c.C_S_PRODUCTTYPE_DELIVERY_TEXT || product === MULTILEG
  }

  /** Lists the products of the draft's scrip. */
  fill() {
    const { chosen, draft, mode, objOEDetail } = this.page
    // A cart line has no place for a stop-loss.
    const granted = grantedProducts(draft.scrip).filter((one) => !mode.isOrderCart || !hasExits(one))
    // A SIP tab on its own would hide that the user has no products on this exchange.
    const offered = listedProducts(draft.scrip).length ? [...granted, ...this.page.ownFormProducts()] : []
    const wanted = chosen.product
    // An order that exists, or one that sells what is held, must never turn into another product.
    const isFixed = mode.isModifyLike && (!mode.isHolding || draft.side === c.C_S_ORDER_SELL_TEXT)
    const isHandedForm = productIs(wanted, 'ownForm') && wanted === objOEDetail.productType
    if (wanted && (isFixed || isHandedForm) && !matchProduct(offered, wanted)) offered.push(wanted)
    this.arrProductTypes = offered

    if (!wanted) chosen.product = this.fetchDefaultProductType()
    else if (offered.length && !matchProduct(offered, wanted)) {
      toastservice.showAtBottom(
        `${wanted} product type is restricted, Please select from available product types.`,
      )
      this.isCRPProdTypeExist = false
    }
  }

  /** The user's default for the segment, else the broker's. */
  private fetchDefaultProductType() {
    const { scrip, side } = this.page.draft
    const segment = Number(scrip.scripDet.MktSegId)
    // Many accounts may only buy by SIP, and a tap on "Sell" must not open a purchase.
    const isSale = side === c.C_S_ORDER_SELL_TEXT
    const offered = this.arrProductTypes.filter((one) => !isSale || one !== c.C_S_PRODUCTTYPE_SIP_TXT)
    const match = (product?: string) => matchProduct(offered, product)
    return (
      match(orderPreferenceFor(segment)?.productType) ??
      match(brokersProduct(segment)) ??
      firstPlain(this.arrProductTypes)
    )
  }

  prodTypeSegmentChanges(product: Product | '') {
    const { page } = this
    if (!product || product === page.draft.product || !this.arrProductTypes.includes(product)) return
    if (!this.isEnabled(product)) return
    Object.assign(page.chosen, { product, startsAtMarket: product === productWith.cover })
    page.reset('validity')
    page.exits.uncheck()
    page.pricing.prefill()
  }

  /** Moves to the next (1) or previous (-1) tab that is enabled. */
  onProductTypeSwipe(step: 1 | -1) {
    const products = this.arrProductTypes.filter(this.isEnabled)
    const at = products.findIndex((one) => one === this.page.draft.product)
    const next = at < 0 ? undefined : products[at + step]
    if (next) this.prodTypeSegmentChanges(next)
  }

  private get isWithoutProducts() {
    const { mode, objOEDetail } = this.page
    return !this.arrProductTypes.length && !mode.isHolding && !objOEDetail.isHoldingScrip
  }

  private get hasAnyProducts() {
    return Object.values(g.User.exchangeWiseProductTypes).some((products) => products.length)
  }

  /** Closes the ticket of a user who has no products on any exchange. */
  async showNoProductTypePopup() {
    if (!this.isWithoutProducts || this.hasAnyProducts) return
    await this.tell(
      'For NSE & BSE exchanges, No product types are allowed, you will be redirected to watchlist page.',
    )
    this.page.closePopUp()
  }

  /** Where the scrip's exchange has no products, leads to another of its listings that has some. */
  async offerOtherExchange(listings: clsScripDetail[], moveTo: (listing: clsScripDetail) => unknown) {
    const other = listings.find((listing) => grantedProducts(listing).length)
    if (!this.isWithoutProducts || !other) return
    const here = this.page.draft.scrip.displayExchange
    const agreed = await this.tell(
      `For ${here} exchange, No product types are allowed, you will be redirected to ${other.displayExchange} exchange.`,
    )
    if (agreed) moveTo(other)
    else this.page.closePopUp()
  }

  private tell(message: string) {
    return choose({ title: 'Order Entry', message, buttons: [{ text: 'Got it', value: true }] })
  }
}
