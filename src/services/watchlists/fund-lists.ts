import { asking } from '@/core/http'
import { rows } from '@/core/kinds'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { callsOf, query, unread } from '../gateway'
import type { MFProfileRequest } from '../records'
import { createdFundList, fundLists, schemeOfList } from '../records/mutual-funds/fund-lists'

const { get, post, remove } = callsOf('WatchlistService', () => g.Transactional)

// Watchlists of mutual funds; the gateway calls them profiles. Reads bypass the cache: a list is saved as a
// whole, so saving an old copy would remove the funds added since.

export const getMFProfileWatchlist = () =>
  get('getMFProfileWatchlist', asking('v1/mutualfund/profile/list'), { data: fundLists })

export const getMFUserProfileDetails = (ProfileId: Numeric) =>
  get('getMFUserProfileDetails', asking(`v1/mutualfund/profile/details${query({ ProfileId })}`), {
    data: rows(schemeOfList),
  })

export const createMFProfile = (profile: MFProfileRequest) =>
  post('createMFProfile', 'v1/mutualfund/profile/create', profile, { data: createdFundList })

export const deleteMFProfile = (ProfileId: Numeric) =>
  remove('deleteMFProfile', `v1/mutualfund/profile/delete${query({ ProfileId })}`, unread)
