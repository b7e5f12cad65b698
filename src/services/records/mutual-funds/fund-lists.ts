import { amount, count, id, oneOf, record, rows, text, token, typed, type Read } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'

const listedScheme = record({ exchange_code: id, scheme_code: text })
export type ListedScheme = Read<typeof listedScheme>

/** A watchlist of mutual funds, which the gateway calls a profile. */
export const fundList = record({
  profile_id: token,
  profile_name: typed,
  is_system_profile: oneOf('Y', 'N'),
  is_default: oneOf('Y', 'N'),
  scheme_list: rows(listedScheme),
})
export type MFWatchlistProfile = Read<typeof fundList>

export const fundLists = record({
  UserDefinedProfiles: rows(fundList),
  SystemDefinedProfiles: rows(fundList),
})

/** A scheme of a list, as its details give it. */
export const schemeOfList = record({
  exchange_code: id,
  scheme_code: text,
  text_scheme_code: text,
  scheme_name: text,
  scheme_type: text,
  amc_code: text,
  amc_name: text,
  option_code: text,
  option_name: text,
  isin: text,
  nav: amount,
  nav_date: text,
  min_purchase_amount_for_new_investors: count,
})
export type MFProfileScheme = Read<typeof schemeOfList>

export type MFProfileRequest = {
  /** "-1" for a new list. */
  profile_id: Numeric
  profile_name: string
  scheme_list: ListedScheme[]
  default_type: 'Y'
  /** Adds the schemes, or puts them in the place of the old ones. */
  update_type: 'A' | 'R'
}

export const createdFundList = record({
  ProfileDetail: rows(record({ nProfileId: token, sProfileName: typed })),
})
