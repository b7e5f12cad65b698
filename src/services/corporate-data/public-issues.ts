import { rows } from '@/core/kinds'
import { issueGroup, issueRegistrar } from '../records/companies/corporate-issues'
import { anyRows, oops, post, read } from './calls'

const failed = { failure: oops }

/** "/page/size/" */
export const getAllIpoList = read('getAllIpoList', '*ipoDetails', { ...failed, result: rows(issueGroup) })
/** "/company code/" */
export const getRegistrarIpoInfo = read('getRegistrarIpoInfo', '*ipoRegistrarName', {
  ...failed,
  result: issueRegistrar,
})

export const getOpenIpoList = read('getOpenIpoList', '*GetIPOData', { result: anyRows, ...failed })
export const getCloseIpoList = read('getCloseIpoList', '*GetIPOData', { result: anyRows, ...failed })
export const getForthComingIpoList = read('getForthComingIpoList', '*GetIPOData', {
  result: anyRows,
  ...failed,
})
export const getIpoFpoSynopsisData = read('getIpoFpoSynopsisData', '*GetIPOSynopsisData', {
  result: anyRows,
  ...failed,
})

export const getOpenFpoList = post('getOpenFpoList', 'GetFPOData', { result: anyRows, ...failed })
export const getCloseFpoList = post('getCloseFpoList', 'GetFPOData', { result: anyRows, ...failed })
export const getForthComingFpoList = post('getForthComingFpoList', 'GetFPOData', {
  result: anyRows,
  ...failed,
})
