import type { SchemePerformance, SchemePortfolio, SchemeRelatedData } from '../records'
import { read } from './calls'

// All take a query: "?mfschemecode=" and the scheme's `text_scheme_code`.

export const getMFSchemePerformance = read<SchemePerformance[]>(
  'getMFSchemePerformance',
  '/mutualfund/scheme/performance*',
)
export const getMFSchemeRelatedData = read<SchemeRelatedData[]>(
  'getMFSchemeRelatedData',
  '/mutualfund/scheme/related/data*',
)
/** Here "&type=0" follows. */
export const getMFSchemePortfolio = read<SchemePortfolio>(
  'getMFSchemePortfolio',
  '/mutualfund/scheme/portfolio*',
)
