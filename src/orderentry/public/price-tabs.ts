import { clsConstants as c, type PriceTab, type SideText } from '@/core/constants'
import type { Option } from '@/ui/components'

export const priceTabs: readonly Option<PriceTab>[] = [
  { value: c.C_S_ORDER_LIMIT_TEXT, text: 'Limit' },
  { value: c.C_S_ORDER_MARKET_TEXT, text: 'Market' },
  { value: c.C_S_ORDER_SLLIMIT_TEXT, text: 'SL' },
  { value: c.C_S_ORDER_SLMARKET_TEXT, text: 'SL-M' },
]

export const triggerHintOf = (side: SideText) =>
  side === c.C_S_ORDER_BUY_TEXT
    ? 'Buys once the price rises to the trigger.'
    : 'Sells once the price falls to the trigger.'
