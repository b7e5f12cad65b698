/*
 * Decides which tabs the search shows. permissions() works out afresh at each call which markets
 * are open to the person, and segmentTabs() joins that with the scopes in which the text was
 * found. A tab for scrips needs both.
 */
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { Scope } from '@/core/database'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'

/** The tabs of the search. */
export type Segment = 'ALL' | 'EQUITIES' | 'FUTSTK' | 'OPTSTK' | 'COMMODITY' | 'CURRENCY' | 'MUTUALFUND'

const commodityMarkets = [
  ...[c.C_V_NCDEX_DERIVATIVES, c.C_V_NCDEX_SPOT, c.C_V_MCX_DERIVATIVES, c.C_V_MCX_SPOT],
  ...[c.C_V_ICEX_DERIVATIVES, c.C_V_BSECOMM_DERIVATIVES, c.C_V_NSECOMM_DERIVATIVES],
]
const currencyMarkets = [c.C_V_NSX_DERIVATIVES, c.C_V_BSECDX_DERIVATIVES, c.C_V_MSX_DERIVATIVES]

/** What the person may see of the markets. */
export const permissions = () => ({
  isEquity: clsTradingMethod.getAllowedEquityExchange(),
  isDerivatives: clsTradingMethod.getAllowedDerivativeExchange(),
  isCommodity: commodityMarkets.some((segment) => CommonMethods.isMktDataAllowed(segment)),
  isCurrency: currencyMarkets.some((segment) => CommonMethods.isMktDataAllowed(segment)),
  isMF: g.mfAllowed,
})

/** The tabs in which a text has hits and the person may look. */
export function segmentTabs(
  scopes: readonly Scope[],
  allowed: ReturnType<typeof permissions>,
  withFunds: boolean,
) {
  const has = (scope: Scope, isAllowed: boolean) => isAllowed && scopes.includes(scope)
  // The order here is the order on the screen. ALL needs no hit, and funds have no scope, so
  // withFunds stands in for one. With scopes EQUITIES and FUT, both allowed, and no funds, the
  // tabs are ALL, EQUITIES and FUTSTK.
  const tabs: [value: Segment, text: string, isThere: boolean][] = [
    ['ALL', 'all', true],
    ['EQUITIES', 'Equity', has('EQUITIES', allowed.isEquity)],
    ['FUTSTK', 'Futures', has('FUT', allowed.isDerivatives)],
    ['OPTSTK', 'Options', has('OPT', allowed.isDerivatives)],
    ['COMMODITY', 'Commodity', has('COMMDTY', allowed.isCommodity)],
    ['CURRENCY', 'Currency', has('CURNCY', allowed.isCurrency)],
    ['MUTUALFUND', 'Mutual funds', allowed.isMF && withFunds],
  ]
  return tabs.filter(([, , isThere]) => isThere).map(([value, text]) => ({ value, text }))
}
