import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { settings } from '@/core/settings'
import { clsTradingMethod } from '@/market'

export type TabName =
  | 'Overview'
  | 'Events'
  | 'Recommendations'
  | 'Alerts'
  | 'Analytics'
  | 'Futures'
  | 'OptionChain'
  | 'CompanyInfo'

const cash: number[] = [c.C_V_NSE_CASH, c.C_V_BSE_CASH, c.C_V_MSX_CASH, c.C_V_OFS_IPO_BONDS]
const commoditiesAndCurrencies: number[] = [
  c.C_V_MCX_DERIVATIVES,
  c.C_V_NCDEX_DERIVATIVES,
  c.C_V_NSECOMM_DERIVATIVES,
  c.C_V_BSECOMM_DERIVATIVES,
  c.C_V_NSX_DERIVATIVES,
  c.C_V_BSECDX_DERIVATIVES,
  c.C_V_MSX_DERIVATIVES,
]

/** Shares and bonds; everything else is a contract, with the details of one. */
export const isSecurity = ({ scripDet }: clsScripDetail) => cash.includes(scripDet.MktSegId)
export const isCommodityOrCurrency = ({ scripDet }: clsScripDetail) =>
  commoditiesAndCurrencies.includes(scripDet.MktSegId)
/** These contracts are shown without the company behind them. Those on BSE's shares are shown with it. */
export const hidesCompany = (scrip: clsScripDetail) =>
  scrip.scripDet.MktSegId === c.C_V_NSE_DERIVATIVES || isCommodityOrCurrency(scrip)

const withPriceProtection: number[] = [
  c.C_V_NSE_DERIVATIVES,
  c.C_V_NSX_DERIVATIVES,
  c.C_V_NSECOMM_DERIVATIVES,
  c.C_V_BSE_DERIVATIVES,
  c.C_V_BSECDX_DERIVATIVES,
  c.C_V_BSECOMM_DERIVATIVES,
]
/** Whether the exchange executes orders only within a range of prices, the LPPR. */
export const hasPriceProtection = ({ scripDet }: clsScripDetail) =>
  withPriceProtection.includes(scripDet.MktSegId)

/** Whether a scrip has futures and options of its own that the user may see. */
export const hasDerivatives = ({ FOExists, Spread }: clsScripDetail) =>
  clsTradingMethod.getAllowedDerivativeExchange() && Number(FOExists) === 1 && !Number(Spread)

/** The tabs for a scrip, in their order. */
export function headerTabs(scrip: clsScripDetail, withDerivatives: boolean, isComCurScrip: boolean) {
  const tabs: [tabName: TabName, displayName: string, showTab: boolean][] = [
    ['Overview', 'Overview', true],
    ['Events', 'Events', settings.corporateDataMode !== 0 && !isComCurScrip],
    ['Recommendations', 'Recommendations', true],
    ['Alerts', 'Alerts', true],
    ['Analytics', 'Analysis', true],
    ['Futures', 'Futures', withDerivatives],
    ['OptionChain', 'Option Chain', withDerivatives],
    ['CompanyInfo', hidesCompany(scrip) ? 'Contract Information' : 'Company Information', true],
  ]
  return tabs.filter(([, , showTab]) => showTab).map(([value, text]) => ({ value, text }))
}
