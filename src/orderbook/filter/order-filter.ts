import type { Order } from '@/account/order-rows'
import { Model } from '@/core/screen'
import { CamelCasePipe, DynamicProductPipe } from '@/core/widgets'
import { isUpsideDown } from '@/core/widgets/amount-range'
import { OrderStatusTextPipe } from '@/orderactions/public/order-status'
import { orderTypeNames } from '@/orderactions/public/prepare-rows'
import type { AppliedChip } from '@/ui/components'
import { distinct } from '@/ui/components/filters/distinct'
import {
  boundsOf,
  narrowByValues,
  noChoices,
  typesOf,
  type OrderChoices,
  type OrdersFilterObject,
} from './narrow-orders'

type ListDimension = 'cartOrders' | 'orderTypeName'

export const orderTypeText = (key: string) => orderTypeNames[key] ?? key

const copyOf = (choices: OrderChoices) => JSON.parse(JSON.stringify(choices)) as OrderChoices

/** The "Sort & Filter" sheet of the order lists, and the choices in force. */
export class OrderFilter extends Model {
  showFilterPopup = false
  /** What the sheet shows. It takes effect with "Apply". */
  choices = noChoices()
  applied = noChoices()

  constructor(private readonly loaded: () => readonly Order[]) {
    super()
  }

  get allProductType() {
    return distinct(this.loaded().map((order) => order.displayProductType))
  }

  get allExchangeListOrders() {
    return distinct(this.loaded().map((order) => order.displayExchange))
  }

  /** A chosen type or cart stays on offer when no order has it any more, so that it can be taken back. */
  get orderTypes() {
    return distinct([
      ...narrowByValues(this.loaded(), this.applied).flatMap(typesOf),
      ...this.choices.orderTypeName,
    ])
  }

  get cartNames() {
    const names = narrowByValues(this.loaded(), this.applied).map((order) => order.fullCartName)
    return distinct([...names, ...this.choices.cartOrders])
  }

  get canApply() {
    const { minOrderPriceFilter: min, maxOrderPriceFilter: max } = this.choices
    return !isUpsideDown({ min, max })
  }

  get chips(): AppliedChip[] {
    const { ordersFilterObject: chosen, cartOrders, orderTypeName } = this.applied
    const { min, max } = boundsOf(this.applied)
    const chip = (label: string, value: string, ...what: Parameters<OrderFilter['removeOrdersFilter']>) => ({
      text: `${label} : ${value}`,
      clear: () => this.removeOrdersFilter(...what),
    })
    const single = (
      label: string,
      key: keyof OrdersFilterObject,
      text: (value: string) => string | undefined,
    ) => (chosen[key] ? [chip(label, text(chosen[key]) ?? '', key)] : [])
    const amount = min && max ? `${min} - ${max}` : min ? `Min ${min}` : `Max ${max}`
    return [
      ...single('Alphabetically', 'sortalpha', (direction) => (direction === 'asc' ? 'A-Z' : 'Z-A')),
      ...single('Order Type', 'transactionType', CamelCasePipe),
      ...single('Product Type', 'productType', DynamicProductPipe),
      ...single('Exchange', 'exchangeType', String),
      ...single('Order Status', 'orderStatus', OrderStatusTextPipe),
      ...(min || max ? [chip('Amount', amount, 'orderValue')] : []),
      ...cartOrders.map((name) => chip('Cart Orders', name, 'cartOrders', name)),
      ...orderTypeName.map((key) => chip('Order Type', orderTypeText(key), 'orderTypeName', key)),
    ]
  }

  get isFilterApply() {
    return this.chips.length > 0
  }

  setOrdersFilter<D extends keyof OrdersFilterObject>(dimension: D, value: OrdersFilterObject[D]) {
    this.choices.ordersFilterObject[dimension] = value
  }

  toggle(dimension: ListDimension, value: string) {
    const chosen = this.choices[dimension]
    this.choices[dimension] = chosen.includes(value)
      ? chosen.filter((one) => one !== value)
      : [...chosen, value]
  }

  applySortFilter() {
    this.applied = copyOf(this.choices)
    this.showFilterPopup = false
  }

  removeOrdersFilter(dimension: keyof OrdersFilterObject | ListDimension | 'orderValue', value?: string) {
    const rest = copyOf(this.applied)
    if (dimension === 'orderValue') rest.minOrderPriceFilter = rest.maxOrderPriceFilter = ''
    else if (dimension === 'cartOrders' || dimension === 'orderTypeName')
      rest[dimension] = rest[dimension].filter((one) => one !== value)
    else delete rest.ordersFilterObject[dimension]
    this.applied = rest
    this.choices = copyOf(rest)
  }

  clearFilter() {
    this.choices = noChoices()
    this.applied = noChoices()
  }
}
