import type { Read } from '@/core/kinds'
import type { sipScrips, sipSettings } from '@/services/records/equity-sips'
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

export type EquitySipSettings = Read<typeof sipSettings>
export type EquitySipScripMaster = Read<typeof sipScrips>

/** A list of orders that the client keeps for later. */
export interface OrderCart {
  ordercartId?: number | string
  ordercartName?: string
  modifiedAt?: number | string
  orders?: GatewayRow[]
  /** Only a cart that the broker recommends has one. */
  recoId?: string
}
