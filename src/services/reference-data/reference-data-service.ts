import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import { path, query, type ApiResponse } from '../gateway'
import type {
  BannedScripStatus,
  ContractInfoRequest,
  ContractInfoResult,
  NoticeItem,
  NoticeSummary,
  OFSScrip,
  PriceBandRule,
  ScripToCheck,
  SecurityInfoRequest,
  SecurityInfoResult,
  SegmentVersion,
} from '../records'
import { get, post } from './calls'

export * from './broker-pages'
export * from './charts'
export * from './derivatives'
export * from './order-limits'
export * from './pulse'
export * from './screeners'
export * from './span-margin'

/** How far from the last price orders may go; the app-wide state keeps the rules. */
export async function getLTPPriceBandMaster() {
  const reply = await get<PriceBandRule[]>('getLTPPriceBandMaster', `${g.LocalComId}v1/getLTPPriceBandMaster`)
  if (reply.status) g.arrLTPPriceBandMaster = reply.data ?? []
  return reply
}

export const getAddendumAndNotices = (loginType: string) =>
  get<NoticeItem[]>(
    'getAddendumAndNotices',
    `v1/addendumAndNotices${query({ market_allowed: g.User.loginAllowed, login_type: loginType })}`,
  )

export const updateAddendumAndNotice = (noticeId: Numeric, action: 'ACCEPT' | 'REJECT') =>
  post('updateAddendumAndNotice', 'v1/addendumAndNotice', {
    notice_id: noticeId,
    accept_or_reject_action: action,
    client_mac_address: '',
  })

export const getAddendumAndNoticesSummary = () =>
  get<NoticeSummary[]>('getAddendumAndNoticesSummary', 'v1/userAddendumAndNoticesSummary')

/** Which of these contracts may not be traded at present; the rows come as `result`. */
export const getBannedScripStatus = (scrips: {
  scrip_info: ScripToCheck[]
}): Promise<ApiResponse & { result?: BannedScripStatus[] }> =>
  post('getBannedScripStatus', `${g.LocalComId}v1/getBannedScripStatus`, scrips)

export const getSecurityInfo = (
  share: SecurityInfoRequest,
): Promise<ApiResponse & { result?: SecurityInfoResult }> =>
  post('getSecurityInfo', `${g.LocalComId}v1/getSecurityInfo`, share)

export const getContractInfo = (
  contract: ContractInfoRequest,
): Promise<ApiResponse & { result?: ContractInfoResult }> =>
  post('getContractInfo', `${g.LocalComId}v1/getContractInfo`, contract)

/** Asks CDSL to send the user a new PIN for its authorisation page. */
export const generateTPIN = (account: { boid: string; pan: string; dpid: string; dp_type: string }) =>
  post('generateTPIN', `${g.LocalComId}${g.versionId}/generateTPIN`, account)

export const getOFSScrips = () =>
  get<OFSScrip[]>('getOFSScrips', `${g.LocalComId}v1/scripmaster${query({ exchanges: c.C_S_NSE_OTS_API })}`)

export const getSegmentVersionDetails = () =>
  get<SegmentVersion[]>(
    'getSegmentVersionDetails',
    path`${g.versionId}/segmentVersion` + query({ source: 'Zolt' }),
  )
