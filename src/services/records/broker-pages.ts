import type { Numeric } from '@/market/numbers'

/** A page or an app that the broker recommends. */
export type ExchangeLink = {
  sLinkTitle: string
  sLinkDescription: string
  /** A web address, or an app's id in its store. */
  sLinkAddress: string
  /** None: a web page. 1: an app in both stores, 2: for Android, 3: for iOS. */
  sLinkMode?: Numeric | null
}

export type BranchRow = {
  sBranchName: string
  sCity: string
  sBranchAddress: string
  sPincode: string
  sContactPerson: string
  /** Several numbers are separated by commas. */
  sContactNumber?: string
  sLatitude: string
  sLongitude: string
}
