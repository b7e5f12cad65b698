import { clsConstants as c } from '@/core/constants'
import { toWhole, type Numeric } from '../figures/numbers'

const orderTypes = new Map<number, string>([
  [c.C_V_ORDER_REGULARLOT, c.C_S_ORDER_REGULARLOT_TEXT],
  [c.C_V_ORDER_REGULARLOT_MARKET, c.C_S_ORDER_REGULARLOT_MARKET_TEXT],
  [c.C_V_ORDER_STOPLOSS, c.C_S_ORDER_STOPLOSS_TEXT],
  [c.C_V_ORDER_STOPLOSS_MARKET, c.C_S_ORDER_STOPLOSS_MARKET_TEXT],
  [c.C_V_ORDER_CALLAUCTION, c.C_S_ORDER_CALLAUCTION_TEXT],
])

/** Exchanges that take an order of their call auction as a limit order. */
const auctionsAsLimit: [code: number, exchange: string][] = [
  [c.C_V_ORDER_CALLAUCTION, c.C_S_NSEL_EXCHANGE_TEXT],
  [c.C_V_ORDER_CALLAUCTION, c.C_S_MCX_EXCHANGE_TEXT],
  [c.C_V_ORDER_MCXSXEQ_CALLAUCTION, c.C_S_MSX_EXCHANGE_TEXT],
]

/** The text of an order-type code: "RL-MKT"; "" for an unknown one. */
export function getOrderType(code: Numeric, exchange: string) {
  const asLimit = auctionsAsLimit.some(([auction, at]) => auction === toWhole(code) && at === exchange)
  return asLimit ? c.C_S_ORDER_REGULARLOT_TEXT : (orderTypes.get(toWhole(code)) ?? '')
}

const validities = new Map<number, string>([
  [c.C_V_ORDER_VALID_TILL_DAY, c.C_S_VALUE_DAY],
  [c.C_V_ORDER_GTD, c.C_S_VALUE_GTD],
  [c.C_V_ORDER_GTC, c.C_S_VALUE_GTC],
  [c.C_V_ORDER_IOC, c.C_S_VALUE_IOC],
  [c.C_V_ORDER_FOK, c.C_S_VALUE_FOK],
  [c.C_V_ORDER_EOS, c.C_S_VALUE_EOS],
  [c.C_V_ORDER_EOSESS, c.C_S_VALUE_EOSESS],
  [c.C_V_ORDER_EOTODY, c.C_S_VALUE_EOTODY],
  [c.C_V_ORDER_EOSTLM, c.C_S_VALUE_EOSTLM],
])

const everywhere = [c.C_V_ORDER_VALID_TILL_DAY, c.C_V_ORDER_GTD, c.C_V_ORDER_GTC, c.C_V_ORDER_IOC]
const withSession = [...everywhere, c.C_V_ORDER_EOS]
const withFillOrKill = [...withSession, c.C_V_ORDER_FOK]
const knownIn = new Map<number, number[]>([
  [c.C_V_NSE_CASH, withSession],
  [c.C_V_MSX_CASH, withSession],
  [c.C_V_OFS_IPO_BONDS, withSession],
  [c.C_V_BSE_CASH, [c.C_V_ORDER_EOSESS, c.C_V_ORDER_EOTODY, c.C_V_ORDER_EOSTLM, c.C_V_ORDER_IOC]],
  [c.C_V_DSE_CASH, withFillOrKill],
  [c.C_V_MSX_FAO, withFillOrKill],
  [c.C_V_MSX_DERIVATIVES, withFillOrKill],
  [c.C_V_NSX_DERIVATIVES, withFillOrKill],
  [c.C_V_BSECDX_DERIVATIVES, withFillOrKill],
  [c.C_V_MCX_DERIVATIVES, withFillOrKill],
  [c.C_V_NSEL_DERIVATIVES, withFillOrKill],
  [c.C_V_NMCE_DERIVATIVES, withFillOrKill],
])

/** The text of a validity code: "DAY"; "" for one that the segment does not know. */
export function getValdDesc(segment: Numeric, code: Numeric) {
  const known = knownIn.get(toWhole(segment)) ?? everywhere
  return known.includes(toWhole(code)) ? (validities.get(toWhole(code)) ?? '') : ''
}

const validityDescriptions = new Map<string, string>([
  [c.C_S_VALUE_DAY, 'Till Today'],
  [c.C_S_VALUE_EOTODY, 'Till Today'],
  [c.C_S_VALUE_GTD, 'Till Date'],
  [c.C_S_VALUE_GTC, 'Till Cancel'],
  [c.C_S_VALUE_IOC, 'Trade or Cancel'],
  [c.C_S_VALUE_FOK, 'Trade or Cancel'],
  [c.C_S_VALUE_EOS, 'Till Session'],
  [c.C_S_VALUE_EOSESS, 'Till Session'],
])

/** "DAY" → "Till Today"; a validity without a description is its own. */
export const getValidityTypeDescription = (validity: string) =>
  validityDescriptions.get(validity.trim()) ?? validity.trim()

const statuses = new Map<string, string>([
  [c.C_S_ORDERSTATUS_OMSXMITTED, c.C_S_ORDERSTATUS_OMSXMITTED_TEXT],
  [c.C_S_ORDERSTATUS_EXCHANGEXMITTED, c.C_S_ORDERSTATUS_EXCHANGEXMITTED_TEXT],
  [c.C_S_ORDERSTATUS_PENDING, c.C_S_ORDERSTATUS_PENDING_TEXT],
  [c.C_S_ORDERSTATUS_CANCELLED, c.C_S_ORDERSTATUS_CANCEL_TEXT],
  [c.C_S_ORDERSTATUS_EXECUTED, c.C_S_ORDERSTATUS_EXECUTED_TEXT],
  [c.C_S_ORDERSTATUS_ADMINPENDING, c.C_S_ORDERSTATUS_ADMINPENDING_TEXT],
  [c.C_S_ORDERSTATUS_OMSREJECT, c.C_S_ORDERSTATUS_OMSREJECT_TEXT],
  [c.C_S_ORDERSTATUS_ORDERERROR, c.C_S_ORDERSTATUS_ORDERERROR_TEXT],
  [c.C_S_ORDERSTATUS_FROZEN, c.C_S_ORDERSTATUS_FROZEN_TEXT],
  [c.C_S_ORDERSTATUS_MINIADMINPENDING, c.C_S_ORDERSTATUS_MINIADMINPENDING_TEXT],
  [c.C_S_ORDERSTATUS_ADMINACCEPT, c.C_S_ORDERSTATUS_ADMINACCEPT_TEXT],
  [c.C_S_ORDERSTATUS_ADMINREJECT, c.C_S_ORDERSTATUS_ADMINREJECT_TEXT],
  [c.C_S_ORDERSTATUS_ADMINMODIFY, c.C_S_ORDERSTATUS_ADMINMODIFY_TEXT],
  [c.C_S_ORDERSTATUS_ADMINCANCEL, c.C_S_ORDERSTATUS_ADMINCANCEL_TEXT],
  [c.C_S_ORDERSTATUS_AMOSUBMITTED, c.C_S_ORDERSTATUS_AMOSUBMITTED_TEXT],
  [c.C_S_ORDERSTATUS_AMOCANCELLED, c.C_S_ORDERSTATUS_AMOCANCELLED_TEXT],
  [c.C_S_ORDERSTATUS_DEVICEXMITTED, c.C_S_ORDERSTATUS_DEVICEXMITTED_TEXT],
  [c.C_S_ORDERSTATUS_GATEWAYXMITTED, c.C_S_ORDERSTATUS_GATEWAYXMITTED_TEXT],
  [c.C_S_ORDERSTATUS_GATEWAYREJECT, c.C_S_ORDERSTATUS_GATEWAYREJECT_TEXT],
  [c.C_S_ORDERSTATUS_BOCOMPLETED, c.C_S_ORDERSTATUS_BOCOMPLETED_TEXT],
  [c.C_S_ORDERSTATUS_BOSTOPPED, c.C_S_ORDERSTATUS_BOSTOPPED_TEXT],
  [c.C_S_ORDERSTATUS_BOCONVERTED, c.C_S_ORDERSTATUS_BOCONVERTED_TEXT],
  [c.C_S_ORDERSTATUS_NOT_INITIATED, c.C_S_ORDERSTATUS_NOTINITIATED_TEXT],
])

/** The text of a status code, ready to be followed by more: "PENDING ". */
export const getOrderStatus = (code: Numeric) => `${statuses.get(String(code)) ?? ''} `

const requests = new Map<number, string>([
  [c.C_V_ORDER_REQUEST_ENTRY, 'New '],
  [c.C_V_ORDER_REQUEST_MODIFY, 'Modify '],
  [c.C_V_ORDER_REQUEST_CANCEL, 'Cancel '],
])

/** "New Order Ack. " or "Cancel Order Resp. " */
export function getRequestType(request: Numeric, messageCode: Numeric) {
  const kind = toWhole(messageCode) === c.C_V_MSGCODES_ORDER_ACKNOWLEDGEMENT ? 'Ack. ' : 'Resp. '
  return `${requests.get(toWhole(request)) ?? ''}Order ${kind}`
}

// The second blank of two of them is how the platform writes them.
const legs = new Map<string, string>([
  [String(c.C_V_BRACKET_MAIN_LEG_INDICATOR), ' MAIN LEG'],
  [String(c.C_V_BRACKET_SL_LEG_INDICATOR), ' SL LEG'],
  [String(c.C_V_BRACKET_PROFIT_LEG_INDICATOR), ' PROFIT LEG'],
  [String(c.C_V_BRACKET_SL_RESV_LEG_INDICATOR), '  SL LEG'],
  [String(c.C_V_BRACKET_PROFIT_RESV_LEG_INDICATOR), ' PROFIT LEG'],
  [String(c.C_V_BRACKET_PARTIAL_PROFIT_LEG_INDICATOR), '  Square Off LEG'],
])

/** Which leg of a bracket order a message is about; "" for other products. */
export const getLegIndicatorText = (productCode: string, leg: Numeric) =>
  productCode === c.C_S_PRODUCTTYPE_BRACKET_VALUE ? (legs.get(String(leg)) ?? '') : ''
