import { asking } from '@/core/http'
import type { Numeric } from '@/market/numbers'
import { query } from '../gateway'
import type { MFProfileScheme, MFWatchlistProfiles } from '../records'
import { get, remove } from './calls'

// Lists are saved as a whole, so a kept reply would take back what has been added since.

export const getMFProfileList = () =>
  get<MFWatchlistProfiles>('getMFProfileList', asking('v1/mutualfund/profile/list'))

export const getUserProfileDetails = (ProfileId: Numeric) =>
  get<MFProfileScheme[]>(
    'getUserProfileDetails',
    asking(`v1/mutualfund/profile/details${query({ ProfileId })}`),
  )

export const deleteMFProfile = (ProfileId: Numeric) =>
  remove('deleteMFProfile', `v1/mutualfund/profile/delete${query({ ProfileId })}`)
