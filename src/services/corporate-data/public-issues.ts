import { rows } from '@/core/kinds'
import { issueGroup, issueRegistrar } from '../records/corporate-issues'
import { oops, post, read } from './calls'

const failed = { failure: oops }

/** "/page/size/" */
export const getAllIpoList = read('getAllIpoList', '*ipoDetails', { ...failed, result: rows(issueGroup) })
/** "/company code/" */
export const getRegistrarIpoInfo = read('getRegistrarIpoInfo', '*ipoRegistrarName', {
  ...failed,
  result: issueRegistrar,
})

export const getOpenIpoList = read('getOpenIpoList', '*GetIPOData', failed)
export const getCloseIpoList = read('getCloseIpoList', '*GetIPOData', failed)
export const getForthComingIpoList = read('getForthComingIpoList', '*GetIPOData', failed)
export const getIpoFpoSynopsisData = read('getIpoFpoSynopsisData', '*GetIPOSynopsisData', failed)

export const getOpenFpoList = post('getOpenFpoList', 'GetFPOData', failed)
export const getCloseFpoList = post('getCloseFpoList', 'GetFPOData', failed)
export const getForthComingFpoList = post('getForthComingFpoList', 'GetFPOData', failed)
