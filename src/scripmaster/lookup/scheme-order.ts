/*
 * Gathers what a fund's order entry needs and opens the order book. The scheme is looked up at the
 * gateway by its code, and the person's holdings of it are added from shared state. Their sellable
 * units and amount are written onto the shared holding objects themselves.
 */
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { ParamService } from '@/core/browser'
import { g } from '@/core/state'
import { TransactionService, type MFHoldingRow, type MFSchemeRow } from '@/services'
import { root } from '@/ui/stack'

/** What can be sold of a holding: the units that no order holds, and their worth. */
function withFreeUnits(holding: MFHoldingRow) {
  const blocked =
    holding.transaction_mode === c.C_S_MF_TRANSMODE_DEMAT_VALUE
      ? holding.demat_blocked_units
      : holding.physical_blocked_units
  // With 100 actual_units, 30 of them blocked and a nav of 12.5, the result is 70.0000 units worth
  // 875.0000. An actual_units of 0 counts as 0; only null or undefined falls back to total_unit.
  const units = Number(holding.actual_units ?? holding.total_unit) - Number(blocked)
  return Object.assign(holding, {
    actual_order_units: units.toFixed(4),
    actual_order_amount: (units * Number(holding.nav)).toFixed(4),
  })
}

/** What the order entry of a fund is given; nothing when the gateway does not know the scheme. */
export async function schemeOrder({ scheme_code }: MFSchemeRow, orderType: string) {
  const none = {
    amcCode: '',
    schemeType: '',
    optCode: '',
    lstUpdtTime: '',
    schemeName: '',
    txtSchemeCode: '',
  }
  const filter = { ...none, schemeCode: scheme_code, pageNo: '', pageSize: '' }
  const { status, data } = await TransactionService.getSchemeMaster(filter)
  // Another status, absent data and an empty result all leave scheme undefined.
  const [scheme] = (status === 'success' && data) || []
  if (!scheme) return undefined
  const portfolio = (g.MFPortfolio as MFHoldingRow[])
    .filter((holding) => holding.scheme_code === scheme_code)
    .map(withFreeUnits)
  return { ...scheme, orderType, ...(portfolio.length ? { portfolio } : {}) }
}

export function openMFOrderBook(scrip: MFSchemeRow) {
  ParamService.myParam = { type: 'mutualfund', reqBody: {}, mode: 'all', scrip }
  root(c.C_S_PAGE_ROUTE_TRANSACTION)
}

/** "2024-03-05" → "05 Mar '24" */
export function getFormattedDate(text: string) {
  const date = new Date(text)
  if (!text || Number.isNaN(date.getTime())) return text
  const day = String(date.getDate()).padStart(2, '0')
  return `${day} ${CommonMethods.getAlphaMonth(date.getMonth())} '${String(date.getFullYear()).slice(-2)}`
}
