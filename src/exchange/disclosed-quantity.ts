import { clsConstants as c } from '@/core/constants'
import { EQUITIES } from './instruments'
import { isStopLoss } from './orders/order-types'

type Quantity = number | string | null | undefined
type SegmentId = number | string

const whole = (quantity: Quantity) => parseInt(String(quantity ?? ''), 10) || 0

/** Whether the ticket puts the whole quantity into the field of the disclosed one: never without an order record. */
export function getDiscQtyFillValue(
  segment: SegmentId,
  validity: string,
  orderType: string,
  order?: { ModifyFlag?: unknown },
) {
  if (!order || validity === c.C_S_VALUE_IOC || orderType === c.C_S_ORDER_CALLAUCTION_TEXT) return false
  if (Number(segment) === c.C_V_NSE_DERIVATIVES) return true
  return Number(segment) === c.C_V_NSE_CASH && Boolean(order.ModifyFlag) && !isStopLoss(orderType)
}

/** What goes out when the market may see as much as there is, or nothing was disclosed. */
type Rule = 'none' | 'whole' | 'always none'

const rules = new Map<number, Rule>([
  [c.C_V_NSE_CASH, 'none'],
  [c.C_V_NSE_DERIVATIVES, 'none'],
  [c.C_V_BSE_CASH, 'none'],
  [c.C_V_BSE_DERIVATIVES, 'none'],
  [c.C_V_NSX_DERIVATIVES, 'none'],
  [c.C_V_BSECDX_DERIVATIVES, 'none'],
  [c.C_V_MSX_CASH, 'none'],
  [c.C_V_MSX_FAO, 'none'],
  [c.C_V_DSE_CASH, 'none'],
  [c.C_V_NCDEX_DERIVATIVES, 'none'],
  [c.C_V_MCX_DERIVATIVES, 'whole'],
  [c.C_V_NSEL_DERIVATIVES, 'whole'],
  [c.C_V_MSX_DERIVATIVES, 'whole'],
  [c.C_V_NMCE_DERIVATIVES, 'whole'],
  [c.C_V_UCX_DERIVATIVES, 'whole'],
  [c.C_V_DGCX_DERIVATIVES, 'whole'],
  [c.C_V_BFX_DERIVATIVES, 'whole'],
  [c.C_V_OFS_IPO_BONDS, 'always none'],
])

const withAuctions: number[] = [c.C_V_MCX_DERIVATIVES, c.C_V_NSEL_DERIVATIVES]

/** The disclosed quantity with which an order goes out. */
export function calculateDiscQty(
  quantity: Quantity,
  disclosed: Quantity,
  validity: string,
  segment: SegmentId,
  instrument: string,
) {
  const all = whole(quantity)
  const isTyped = disclosed != null && disclosed !== ''
  const wanted = isTyped ? whole(disclosed) : validity === c.C_S_VALUE_IOC ? 0 : all
  switch (rules.get(Number(segment))) {
    case 'none':
      return wanted >= all ? 0 : wanted
    case 'whole':
      // Auctions of the commodity exchanges disclose nothing.
      if (withAuctions.includes(Number(segment)) && instrument.startsWith('AUC')) return 0
      return wanted > all || wanted === 0 ? all : wanted
    case 'always none':
      return 0
    case undefined:
      return wanted
  }
}

const currencyExchanges: string[] = [
  c.C_S_NSX_EXCHANGE_TEXT,
  c.C_S_BSECDX_EXCHANGE_TEXT,
  c.C_S_DGCX_EXCHANGE_TEXT,
]
const shareExchanges: string[] = [c.C_S_NSE_EXCHANGE_TEXT, c.C_S_MSX_EXCHANGE_TEXT]
const contractsOnShares: number[] = [c.C_V_BSE_DERIVATIVES, c.C_V_MSX_FAO]

/** Whether the first check of the disclosed quantity applies. */
export const isPrimaryValidation = (
  exchange: string,
  instrument: string,
  segment: SegmentId,
  validity: string,
) =>
  validity !== c.C_S_VALUE_IOC &&
  ((shareExchanges.includes(exchange) && instrument === EQUITIES) ||
    currencyExchanges.includes(exchange) ||
    contractsOnShares.includes(Number(segment)))

const withoutFirst: number[] = [
  c.C_V_NSX_DERIVATIVES,
  c.C_V_BSECDX_DERIVATIVES,
  c.C_V_MSX_CASH,
  c.C_V_MSX_FAO,
]
const withSecond: number[] = [c.C_V_NSE_CASH, c.C_V_NSX_DERIVATIVES, c.C_V_BSECDX_DERIVATIVES]

/** Whether the further check of kind "1" or "2" applies. */
export function isSecondaryValidation(segment: SegmentId, kind: string) {
  if (kind === '1') return !withoutFirst.includes(Number(segment))
  return kind === '2' && withSecond.includes(Number(segment))
}
