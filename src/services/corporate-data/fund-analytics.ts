import { rows } from '@/core/kinds'
import { schemeFacts, schemePerformance, schemePortfolio } from '../records/mutual-funds/fund-analytics'
import { read } from './calls'

// All take a query: "?mfschemecode=" and the scheme's `text_scheme_code`.

export const getMFSchemePerformance = read('getMFSchemePerformance', '/mutualfund/scheme/performance*', {
  result: rows(schemePerformance),
})
export const getMFSchemeRelatedData = read('getMFSchemeRelatedData', '/mutualfund/scheme/related/data*', {
  result: rows(schemeFacts),
})
/** Here "&type=0" follows. */
export const getMFSchemePortfolio = read('getMFSchemePortfolio', '/mutualfund/scheme/portfolio*', {
  result: schemePortfolio,
})
