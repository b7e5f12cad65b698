import type { Numeric } from '@/market/numbers'
import { query } from '../gateway'
import type { MFProfileScheme, MFWatchlistProfiles } from '../records'
import { get, remove } from './calls'

export const getMFProfileList = () =>
  get<MFWatchlistProfiles>('getMFProfileList', 'v1/mutualfund/profile/list')

export const getUserProfileDetails = (ProfileId: Numeric) =>
  get<MFProfileScheme[]>('getUserProfileDetails', `v1/mutualfund/profile/details${query({ ProfileId })}`)

export const deleteMFProfile = (ProfileId: Numeric) =>
  remove('deleteMFProfile', `v1/mutualfund/profile/delete${query({ ProfileId })}`)
