import type { SchemePerformance } from '@/services'
import { schemeInfoScreen, type SchemeInfoParam } from '../mutualfunds.routes'

/** Opens a scheme's screen. Without `performance` the screen loads the returns itself. */
export function mfScripInfo(scheme: SchemeInfoParam['scheme'], performance?: SchemePerformance) {
  schemeInfoScreen.go({ scheme, mfPerformanceData: performance })
}
