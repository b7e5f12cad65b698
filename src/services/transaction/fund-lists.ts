import { asking } from '@/core/http'
import { rows } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'
import { query, unread } from '../gateway'
import { fundLists, schemeOfList } from '../records/mutual-funds/fund-lists'
import { get, remove } from './calls'

// Lists are saved as a whole, so a kept reply would take back what has been added since.

export const getMFProfileList = () =>
  get('getMFProfileList', asking('v1/mutualfund/profile/list'), { data: fundLists })

export const getUserProfileDetails = (ProfileId: Numeric) =>
  get('getUserProfileDetails', asking(`v1/mutualfund/profile/details${query({ ProfileId })}`), {
    data: rows(schemeOfList),
  })

export const deleteMFProfile = (ProfileId: Numeric) =>
  remove('deleteMFProfile', `v1/mutualfund/profile/delete${query({ ProfileId })}`, unread)
