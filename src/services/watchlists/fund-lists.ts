import { asking } from '@/core/http'
import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import { callsOf, query } from '../gateway'
import type { CreatedMFProfile, MFProfileRequest, MFProfileScheme, MFWatchlistProfiles } from '../records'

const { get, post, remove } = callsOf('WatchlistService', () => g.Transactional)

// Watchlists of mutual funds; the gateway calls them profiles. Reads bypass the cache: a list is saved as a
// whole, so saving an old copy would remove the funds added since.

export const getMFProfileWatchlist = () =>
  get<MFWatchlistProfiles>('getMFProfileWatchlist', asking('v1/mutualfund/profile/list'))

export const getMFUserProfileDetails = (ProfileId: Numeric) =>
  get<MFProfileScheme[]>(
    'getMFUserProfileDetails',
    asking(`v1/mutualfund/profile/details${query({ ProfileId })}`),
  )

export const createMFProfile = (profile: MFProfileRequest) =>
  post<CreatedMFProfile>('createMFProfile', 'v1/mutualfund/profile/create', profile)

export const deleteMFProfile = (ProfileId: Numeric) =>
  remove('deleteMFProfile', `v1/mutualfund/profile/delete${query({ ProfileId })}`)
