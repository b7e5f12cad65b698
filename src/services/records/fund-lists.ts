import type { Numeric } from '@/market/numbers'

/** A watchlist of mutual funds, which the gateway calls a profile. */
export type MFWatchlistProfile = {
  profile_id: Numeric
  profile_name: string
  is_system_profile: 'Y' | 'N'
  is_default: 'Y' | 'N'
  scheme_list: ListedScheme[]
}

export type MFWatchlistProfiles = {
  UserDefinedProfiles: MFWatchlistProfile[]
  SystemDefinedProfiles: MFWatchlistProfile[]
}

export type ListedScheme = { exchange_code: Numeric; scheme_code: string }

/** A scheme of a list, as its details give it. */
export type MFProfileScheme = ListedScheme & {
  text_scheme_code: string
  scheme_name: string
  scheme_type: string
  amc_code: string
  amc_name: string
  option_code: string
  option_name: string
  isin: string
  nav: number
  nav_date: string
  min_purchase_amount_for_new_investors: number
}

export type MFProfileRequest = {
  /** "-1" for a new list. */
  profile_id: Numeric
  profile_name: string
  scheme_list: ListedScheme[]
  default_type: 'Y'
  /** Adds the schemes, or puts them in the place of the old ones. */
  update_type: 'A' | 'R'
}

export type CreatedMFProfile = { ProfileDetail: { nProfileId: Numeric; sProfileName: string }[] }
