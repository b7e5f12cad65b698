import type { MarketPrices, OrderDraft } from '@/exchange/orders/draft'
import type { clsScripDetail } from './scrip-detail'

/** What a screen hands to order entry: side, instrument, prefilled figures and the order being changed. */
export class clsOrderEntryFormDetl {
  /** `C_V_ORDER_BUY` or `C_V_ORDER_SELL`. */
  buySell = 0
  /** The page id of the opening screen; says whether this is a new order, a change, a repeat or a square-off. */
  pageSource = 0
  scripDetl: clsScripDetail | null = null
  buyQty = 0
  sellQty = 0
  ltp = 0
  closePrice: number | null = 0
  COL = ''
  recoId: number | string = 0
  orderType = ''
  orderQty = 0
  orderPrice = 0
  orderTrigPrice = 0
  productType = ''
  validity = ''
  /** The days of a good-till-date order. */
  day: number | string = ''
  exchOrderNo = ''
  gwOrderNo = ''
  /** The cart or recommendation that an existing order comes from. */
  cliOrderNo = ''
  /** The client order number of an existing order. */
  clientOrderNo = ''
  cliExchangeOrderID = ''
  orderTime: number | string = 0
  discQty = 0
  protPerc = 0
  OFSMargin = 0

  // The stop-loss and profit legs of a bracket order.
  SLOrderType: number | string = ''
  SLOrderPrice = 0
  SLTrigOrderPrice = 0
  /** By how much the stop follows the price; undefined for a pending order of which the gateway does not tell it. */
  SLJumpPrice: number | undefined = 0
  LTPJumpPrice = 0
  profitOrderPrice = 0
  bracketOrderId = ''
  legIndicator: number | string = ''
  boGWOrderNo = ''
  boModifyBit: number | string = 0

  recoSQprice = 0
  recoSLprice = 0
  buyPrice = 0
  sellPrice = 0
  OrderPage = false
  /** For an order of a cart: puts the changed order in its place. Returns why that is not possible, otherwise "". */
  updateCart?: (order: OrderDraft, prices: MarketPrices) => Promise<string>
  apiExchange = ''
  tradedQty = 0
  /** The legs of a spread or multileg order; `spread` holds a copy for its order entry. */
  spreadDetails: Record<string, unknown>[] = []
  spreadQty: number | string = ''
  qtyOrlot = ''
  spreadPriceDiff = '0'
  /** The same instrument elsewhere: pairs of mapped segment id and token, "1:2885,8:500325". */
  segmentsAllowed = ''
  isamo = false
  /** The client has set `isamo`, which must then not follow the market. */
  hasOwnAmo = false
  reorderFlag = false
  multilegreorderFlag = false
  /**
   * The legs come from the form below, a spread ticket or the strategy builder. It closes together with this one once
   * they have been sent, because it would offer them a second time.
   */
  hasLegsFromBelow = false
  isHoldingScrip = false
  /** The quantity of a cover order's main leg that may still be changed; 0 or false for none. */
  cover_modify_main_qty: number | boolean = false
  disable_bracket_sl_price = false

  declare mode?: string
  declare spread?: Record<string, unknown>[]
  declare sipReOrderDetail?: SipReorder
}

export interface SipReorder {
  no_of_installments: number | string
  frequency_type: string
  invested_qty_or_val: number | string
  investment_type: string
  frequency_details: unknown
  cap_price: number | string
}
