import { clsConstants as c, type OrderType, type PriceTab } from '@/core/constants'

interface Traits {
  /** The price tab that stands for it in every form. */
  tab?: PriceTab
  /** It waits for its trigger. */
  isStopLoss?: true
  /** It has no limit. */
  isAtMarket?: true
}

/** All order types, and what is decided by them. What is left out is no. */
const orderTypes: Record<OrderType, Traits> = {
  RL: { tab: c.C_S_ORDER_LIMIT_TEXT },
  'RL-MKT': { tab: c.C_S_ORDER_MARKET_TEXT, isAtMarket: true },
  SL: { tab: c.C_S_ORDER_SLLIMIT_TEXT, isStopLoss: true },
  'SL-MKT': { tab: c.C_S_ORDER_SLMARKET_TEXT, isStopLoss: true, isAtMarket: true },
  CA: {},
}

/** Nothing is true of "" and of types that only other channels know. */
const traitsOf = (orderType: string): Traits => orderTypes[orderType as OrderType] ?? {}

export const isStopLoss = (orderType = '') => traitsOf(orderType).isStopLoss === true
export const isAtMarket = (orderType = '') => traitsOf(orderType).isAtMarket === true

/** Returns undefined for an order type that has no tab. */
export const priceTabOf = (orderType: string) => traitsOf(orderType).tab
export const orderTypeOf = (tab: PriceTab) =>
  (Object.keys(orderTypes) as OrderType[]).find((orderType) => priceTabOf(orderType) === tab)!

export const takesPrice = (tab: PriceTab) => !isAtMarket(orderTypeOf(tab))
export const takesTrigger = (tab: PriceTab) => isStopLoss(orderTypeOf(tab))
