import type { IssueGroup, IssueRegistrar } from '../records'
import { oops, post, read } from './calls'

const failed = { failure: oops }

/** "/page/size/" */
export const getAllIpoList = read<IssueGroup[]>('getAllIpoList', '*ipoDetails', failed)
/** "/company code/" */
export const getRegistrarIpoInfo = read<IssueRegistrar>('getRegistrarIpoInfo', '*ipoRegistrarName', failed)

export const getOpenIpoList = read('getOpenIpoList', '*GetIPOData', failed)
export const getCloseIpoList = read('getCloseIpoList', '*GetIPOData', failed)
export const getForthComingIpoList = read('getForthComingIpoList', '*GetIPOData', failed)
export const getIpoFpoSynopsisData = read('getIpoFpoSynopsisData', '*GetIPOSynopsisData', failed)

export const getOpenFpoList = post('getOpenFpoList', 'GetFPOData', failed)
export const getCloseFpoList = post('getCloseFpoList', 'GetFPOData', failed)
export const getForthComingFpoList = post('getForthComingFpoList', 'GetFPOData', failed)
