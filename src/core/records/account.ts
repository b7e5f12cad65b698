import type { Read } from '@/core/kinds'
import type { depositoryAccount, dynamicProductType, fundLimits } from '@/services/records/login'

/** A row of a gateway list whose fields only its own screens read. */
export type GatewayRow = Record<string, unknown>

/** A depository account for the authorisation of sales; the authorisation adds what is to be sold. */
export type DepositoryAccount = Read<typeof depositoryAccount> & {
  ISIN?: string
  QuantityToHold?: number | string
  SecurityDescription?: string
  nSettlementType?: number | string
}

/** A product under the broker's own name for it. */
export type DynamicProductType = Pick<BrokersProduct, 'sDefaultProductType' | 'sDescription'> &
  Partial<BrokersProduct>
type BrokersProduct = Read<typeof dynamicProductType>

/** Limits of money transfers, as decimal texts; what is missing has no limit. */
export type FundLimits = Partial<Read<typeof fundLimits>>

/** The products of one segment, joined with "$". */
export interface ProductGrant {
  nMarketSegmentId: number | string
  sProductType: string
}

/** The balances as last loaded; an empty record asks for a new load. */
export interface FundsDetails {
  productWisefundsDetails?: GatewayRow[]
  periodicityWisefundsDetails?: GatewayRow[]
}

/** Which kinds of messages are waiting in the notification hub: 1 for each that is. */
export interface NotificationFlags {
  recommendations?: number
  alerts?: number
  ordermessages?: number
}

export interface EquitySipFrequency {
  installment_min: number | string
  installment_max: number | string
  specific_dates?: (number | string)[]
  specific_week_days?: (number | string)[]
}

export interface EquitySipSettings {
  allowed_transaction_type?: string | string[]
  eqsip_min_amount?: number | string
  /** By "DAILY", "WEEKLY", "FORTHNIGHTLY" and "MONTHLY". */
  frequency_details?: Record<string, EquitySipFrequency>
}

export interface EquitySipScripMaster {
  allowed_series?: { exchange: string; series: string }[]
  allowed_scripts?: { exchange: string; series: string; symbol: string }[]
}

/** A list of orders that the client keeps for later. */
export interface OrderCart {
  ordercartId?: number | string
  ordercartName?: string
  modifiedAt?: number | string
  orders?: GatewayRow[]
  /** Only a cart that the broker recommends has one. */
  recoId?: string
}
