import { heldFunds } from '@/account/fund-holdings'
import { clsConstants } from '@/core/constants'
import {
  TransactionService,
  type MFHoldingRow,
  type MFOrderRow,
  type MFSchemeRow,
  type SchemeFilter,
} from '@/services'
import { asHeld } from '@/services/figures'

export type FundOrderType = 'lumpsum' | 'sip' | 'redeem' | 'swp' | 'stp' | 'switch'

/** A holding with the units that can be sold. */
export type HeldScheme = ReturnType<typeof asHeld>

/** The `scripdata` of the fund order entry. */
export type SchemeOrder = MFSchemeRow & {
  /** Decides the side too: "lumpsum" and "sip" buy, the others sell. */
  orderType: FundOrderType
  /** The user's holdings of the scheme; missing when there are none. */
  portfolio?: HeldScheme[]
  /** The account and the way of holding, when the caller starts from a holding. */
  client_account_no?: MFHoldingRow['client_account_no']
  transaction_mode?: string
  /** Opened from a new fund offer. */
  page_name?: 'nfo'
  /** The order that is changed; `changeOrder` sets both. */
  transactionType?: typeof clsConstants.C_S_OE_TRANSACTION_TYPE_MOD_TEXT
  orderFields?: MFOrderRow
}

/** The record for the fund order entry, from a row of the scheme master. */
export function orderOf(scheme: MFSchemeRow, orderType: FundOrderType): SchemeOrder {
  const portfolio = heldFunds()
    .filter(({ scheme_code }) => scheme_code === scheme.scheme_code)
    .map(asHeld)
  return portfolio.length ? { ...scheme, orderType, portfolio } : { ...scheme, orderType }
}

/** Why the order entry cannot open: the gateway knows no such scheme, or gave no answer. */
export const noScheme = 'No scheme data available for selected scheme.'
export const schemeNotLoaded = 'The scheme could not be loaded.'

/**
 * Looks a scheme up and returns the record for the fund order entry, to which a caller may add its own fields, or else
 * the reason to show.
 */
export async function schemeOrder(
  filter: Omit<SchemeFilter, 'pageNo' | 'pageSize'>,
  orderType: FundOrderType,
): Promise<SchemeOrder | string> {
  // Without a code the gateway would find another scheme.
  if (!filter.schemeCode && !filter.txtSchemeCode) return noScheme
  const request = { ...filter, pageNo: '', pageSize: '' }
  const reply = await TransactionService.getSchemeMaster(request).catch(() => undefined)
  if (!reply) return schemeNotLoaded
  const [scheme] = (reply.status === 'success' && reply.data) || []
  return scheme ? orderOf(scheme, orderType) : noScheme
}

/** The record to change a purchase, a redemption or a SIP that is still open; undefined without its scheme. */
export async function changeOrder(
  order: MFOrderRow,
  orderType: 'lumpsum' | 'redeem' | 'sip',
): Promise<SchemeOrder | undefined> {
  const found = await schemeOrder({ schemeCode: order.scheme_code }, orderType)
  if (typeof found === 'string') return undefined
  const transactionType = clsConstants.C_S_OE_TRANSACTION_TYPE_MOD_TEXT
  return { ...found, transactionType, orderFields: { ...order } }
}
