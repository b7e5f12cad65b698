import { isMultileg, Kind, type GTDOrder, type NormalOrder, type Order } from '@/account/order-rows'
import { clsConstants as c } from '@/core/constants'
import { DynamicProductPipe, FormattedNumbersPipe } from '@/core/widgets'
import { toNumber } from '@/market/figures/numbers'
import { GTDDatePipe, timeOfOrder } from '@/orderactions/public/order-dates'
import { isRejected, OrderStatusTextPipe } from '@/orderactions/public/order-status'
import { legPriceText } from '@/orderactions/public/order-terms'
import { priceText } from '@/ui/components'
import { isLargeFont } from '@/ui/design/look'

/** What a row shows below its heading and its quantity line. */
export interface RowTexts {
  tags: string[]
  /** The order's time, a good-till-date order's last day, or a SIP's frequency. */
  when: string
  /** A bracket order's exits, or what has been traded. */
  note?: string
  /** Why the order was refused. */
  reason?: string
  isBracket?: boolean
}

function tradedText({
  transaction_type,
  traded_quantity,
  qtyCaption,
  average_trade_price,
}: NormalOrder | GTDOrder) {
  if (!traded_quantity || !transaction_type) return undefined
  const price = toNumber(average_trade_price) ? ` @ ₹${FormattedNumbersPipe(average_trade_price)}` : ''
  return `${transaction_type === 'BUY' ? 'Bought' : 'Sold'} : ${traded_quantity} ${qtyCaption}${price}`
}

function singleTexts(order: NormalOrder | GTDOrder): RowTexts {
  const isBracket = order.product_type === c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT
  const { stoploss_price, profit_price } = order.bracket_details
  const tags = [
    DynamicProductPipe(order.displayProductType),
    order.legName ?? '',
    order.orderTypeDisplayName,
    order.is_amo_order ? 'AMO' : '',
    isBracket && order.status === c.C_S_ORDERSTATUS_EXECUTED_TEXT ? 'Entry filled' : '',
  ]
  const isGTD = order.kind === Kind.gtd || order.validity === 'GTD'
  return {
    tags: tags.filter(Boolean),
    when: isGTD ? `GTD ${GTDDatePipe(order)}` : timeOfOrder(order),
    note: isBracket
      ? `SL @ ${legPriceText(stoploss_price)} & BP @ ${priceText(profit_price)}`
      : tradedText(order),
    reason: isRejected(order.status) ? order.error_reason : undefined,
    isBracket,
  }
}

export function rowTextsOf(order: Order): RowTexts {
  if (order.kind === Kind.sip) return { tags: ['EQ SIP'], when: order.frequency_desc }
  if (!isMultileg(order)) return singleTexts(order)
  return {
    tags:
      order.kind === Kind.spread
        ? [DynamicProductPipe(order.displayProductType)]
        : [order.leg_no_3 ? '3 Leg' : '2 Leg', 'Multileg'],
    when: timeOfOrder(order),
    reason: isRejected(order.status) ? order.reason : undefined,
  }
}

/** Three lines in the normal font. */
export const plainRowHeight = 80

/** Returns the height of a row of three lines that cannot wrap: a plain order for shares of which nothing has traded. */
export function fixedHeightOf(order: Order) {
  const isPlain =
    !isLargeFont.value &&
    order.kind === Kind.normal &&
    ['DELIVERY', 'INTRADAY'].includes(order.displayProductType) &&
    ['Open', 'Cancelled'].includes(OrderStatusTextPipe(order.status)) &&
    order.order_type.startsWith('RL') &&
    order.validity !== 'GTD' &&
    order.symbol.length <= 12 &&
    !(order.displayScripDesc || order.traded_quantity || order.is_amo_order || order.ordercartName)
  return isPlain ? plainRowHeight : undefined
}
