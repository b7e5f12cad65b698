import { g } from '@/core/state'
import {
  TransactionService,
  withFreeUnits,
  type MFHoldingRow,
  type MFSchemeRow,
  type SchemeFilter,
} from '@/services'

export type FundOrderType = 'lumpsum' | 'sip' | 'redeem' | 'swp' | 'stp' | 'switch'

/** A holding with the units that can be sold. */
export type HeldScheme = ReturnType<typeof withFreeUnits>

/** The `scripdata` of the fund order entry. */
export type SchemeOrder = MFSchemeRow & {
  orderType: FundOrderType
  /** The user's holdings of the scheme; missing when there are none. */
  portfolio?: HeldScheme[]
  /** The account to trade in, when the caller starts from a holding. */
  client_account_no?: MFHoldingRow['client_account_no']
}

/**
 * Looks a scheme up and returns the record for the fund order entry, to which a caller may add its own fields. Returns
 * undefined when the gateway finds no scheme, and rejects when the request fails.
 */
export async function schemeOrder(
  filter: Omit<SchemeFilter, 'pageNo' | 'pageSize'>,
  orderType: FundOrderType,
  holdings: readonly HeldScheme[] = (g.MFPortfolio as MFHoldingRow[]).map(withFreeUnits),
): Promise<SchemeOrder | undefined> {
  const { status, data } = await TransactionService.getSchemeMaster({ ...filter, pageNo: '', pageSize: '' })
  const [scheme] = (status === 'success' && data) || []
  if (!scheme) return undefined
  const portfolio = holdings.filter(({ scheme_code }) => scheme_code === scheme.scheme_code)
  return portfolio.length ? { ...scheme, orderType, portfolio } : { ...scheme, orderType }
}
