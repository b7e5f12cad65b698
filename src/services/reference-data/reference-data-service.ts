import { clsConstants as c } from '@/core/constants'
import { asking } from '@/core/http'
import { rows } from '@/core/kinds'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { isRefused, path, query, readResult, unread } from '../gateway'
import type { ContractInfoRequest, ScripToCheck, SecurityInfoRequest } from '../records'
import { ofsScrip } from '../records/public-issues'
import {
  bannedScripStatus,
  noticeItem,
  noticeSummary,
  priceBand,
  segmentVersion,
} from '../records/reference-data'
import { contractInfo, securityInfo } from '../records/scrip-information'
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
  const reply = await get('getLTPPriceBandMaster', asking(`${g.LocalComId}v1/getLTPPriceBandMaster`), {
    data: rows(priceBand),
  })
  if (reply.status && !isRefused(reply)) g.arrLTPPriceBandMaster = reply.data ?? []
  return reply
}

export const getAddendumAndNotices = (loginType: string) =>
  get(
    'getAddendumAndNotices',
    `v1/addendumAndNotices${query({ market_allowed: g.User.loginAllowed, login_type: loginType })}`,
    { data: rows(noticeItem) },
  )

export const updateAddendumAndNotice = (noticeId: Numeric, action: 'ACCEPT' | 'REJECT') =>
  post(
    'updateAddendumAndNotice',
    'v1/addendumAndNotice',
    {
      notice_id: noticeId,
      accept_or_reject_action: action,
      client_mac_address: '',
    },
    unread,
  )

export const getAddendumAndNoticesSummary = () =>
  get('getAddendumAndNoticesSummary', 'v1/userAddendumAndNoticesSummary', { data: rows(noticeSummary) })

/** Which of these contracts may not be traded at present; the rows come as `result`. */
export const getBannedScripStatus = (scrips: { scrip_info: ScripToCheck[] }) =>
  readResult(
    post('getBannedScripStatus', `${g.LocalComId}v1/getBannedScripStatus`, scrips, unread),
    rows(bannedScripStatus),
  )

export const getSecurityInfo = (share: SecurityInfoRequest) =>
  readResult(post('getSecurityInfo', `${g.LocalComId}v1/getSecurityInfo`, share, unread), securityInfo)

export const getContractInfo = (contract: ContractInfoRequest) =>
  readResult(post('getContractInfo', `${g.LocalComId}v1/getContractInfo`, contract, unread), contractInfo)

/** Asks CDSL to send the user a new PIN for its authorisation page. */
export const generateTPIN = (account: { boid: string; pan: string; dpid: string; dp_type: string }) =>
  post('generateTPIN', `${g.LocalComId}${g.versionId}/generateTPIN`, account, unread)

/** Asked for once a day, so a reply from before midnight would stay until the next one. */
export const getOFSScrips = () =>
  get('getOFSScrips', asking(`${g.LocalComId}v1/scripmaster${query({ exchanges: c.C_S_NSE_OTS_API })}`), {
    data: rows(ofsScrip),
  })

export const getSegmentVersionDetails = () =>
  get('getSegmentVersionDetails', path`${g.versionId}/segmentVersion` + query({ source: 'Zolt' }), {
    data: rows(segmentVersion),
  })
