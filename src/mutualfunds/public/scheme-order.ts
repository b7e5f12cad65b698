import { ParamService } from '@/core/browser'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { TransactionService, withFreeUnits, type MFHoldingRow, type MFSchemeRow } from '@/services'
import { go, root } from '@/ui/stack'

/** What the order entry of a fund is given; nothing when the gateway does not know the scheme. */
export async function schemeOrder({ scheme_code }: MFSchemeRow, orderType: string) {
  const filter = { schemeCode: scheme_code, pageNo: '', pageSize: '' }
  const { status, data } = await TransactionService.getSchemeMaster(filter)
  const [scheme] = (status === 'success' && data) || []
  if (!scheme) return undefined
  const portfolio = (g.MFPortfolio as MFHoldingRow[])
    .filter((holding) => holding.scheme_code === scheme_code)
    .map(withFreeUnits)
  return { ...scheme, orderType, ...(portfolio.length ? { portfolio } : {}) }
}

/** The fund's screen fetches the returns itself; those of another fund must not be waiting for it. */
export function mfScripInfo(scheme: MFSchemeRow) {
  ParamService.myParam = scheme
  ParamService.mfPerformanceData = undefined
  go('mfschemeinfo')
}

export function openMFOrderBook(scrip: MFSchemeRow) {
  ParamService.myParam = { type: 'mutualfund', reqBody: {}, mode: 'all', scrip }
  root(c.C_S_PAGE_ROUTE_TRANSACTION)
}

/** "2024-03-05" → "05 Mar '24", wherever the phone is. */
export function getFormattedDate(text: string) {
  const date = new Date(String(text).replace(/^(\d{4}-\d\d-\d\d).*/, '$1T00:00'))
  if (!text || Number.isNaN(date.getTime())) return text
  const day = String(date.getDate()).padStart(2, '0')
  return `${day} ${CommonMethods.getAlphaMonth(date.getMonth())} '${String(date.getFullYear()).slice(-2)}`
}
