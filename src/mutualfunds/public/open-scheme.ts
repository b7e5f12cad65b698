import { ordersScreen } from '@/orderbook/orderbook.routes'
import type { MFSchemeRow, SchemePerformance } from '@/services'
import { schemeInfoScreen, type SchemeInfoParam } from '../mutualfunds.routes'

/** Opens a scheme's screen. Without `performance` the screen loads the returns itself. */
export function mfScripInfo(scheme: SchemeInfoParam['scheme'], performance?: SchemePerformance) {
  schemeInfoScreen.go({ scheme, mfPerformanceData: performance })
}

/** Opens the orders screen on the mutual fund orders. */
export function openMFOrderBook(scrip: MFSchemeRow) {
  ordersScreen.root({ type: 'mutualfund', reqBody: {}, mode: 'all', scrip })
}
