import type { SideText } from '@/core/constants'
import type { Numeric } from '@/market/numbers'
import type { OrderRequest } from './orders'

export type OrderCart = {
  ordercartId: Numeric
  /** In capitals. */
  ordercartName: string
  orders: CartOrder[]
  version: string
  createdBy: string
  modifiedBy: string
  executedNoTime: number
  /** ISO 8601 */
  modifiedAt: string
}

/** To be saved: the orders are JSON text, and a new cart has no id yet. */
export type OrderCartToSave = Omit<OrderCart, 'orders' | 'ordercartId' | 'modifiedAt'> & {
  ordercartId?: Numeric
  orders: string
}

export type CartOrder = { scripDetail: OrderCartScrip; requestBody?: OrderRequest }

export type OrderCartScrip = {
  symbol: string
  _Series: string
  _InstrumentName: string
  _ExchangeName: string
  _ExpiryDate: string
  _OptionType: string
  _StrikePrice: string
  MarketLot: number
  PriceTick: number
  DecimalLocator: Numeric
  SecurityDesc: string
  ISIN: string
  TransactionType: SideText
  OrderType: string
  Quantity: Numeric
  Price: Numeric
  TriggerPrice: Numeric
  ProductType: string
  sSurvMeasureDescription: string | null
  is_amo: boolean
  disclosed_quantity: number
  validity: string
  validity_days?: number
  order_identifier?: string
  scripDet: { token: Numeric; _MktSegId: number; _MapMktSegId: number }
  maturityDate?: Numeric
  expiryInMilliSec?: Numeric
}

export type CartPlacement = { ordercartId: Numeric; ordercartName: string; orders: OrderRequest[] }
