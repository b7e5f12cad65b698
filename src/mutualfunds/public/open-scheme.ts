import { ParamService } from '@/core/browser'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import type { MFSchemeRow, SchemePerformance } from '@/services'
import { schemeInfoScreen, type SchemeInfoParam } from '../mutualfunds.routes'

/** Opens a scheme's screen. Without `performance` the screen loads the returns itself. */
export function mfScripInfo(scheme: SchemeInfoParam, performance?: SchemePerformance) {
  // Always assigned, so that the screen never finds the returns of the previous scheme.
  ParamService.mfPerformanceData = performance
  schemeInfoScreen.go(scheme)
}

/** Opens the orders screen on the mutual fund orders. */
export function openMFOrderBook(scrip: MFSchemeRow) {
  ordersScreen.root({ type: 'mutualfund', reqBody: {}, mode: 'all', scrip })
}
