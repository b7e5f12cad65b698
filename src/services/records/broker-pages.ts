import { id, maybe, record, text, type Read } from '@/core/kinds'

/** A page or an app that the broker recommends. */
export const exchangeLink = record({
  sLinkTitle: text,
  sLinkDescription: text,
  /** A web address, or an app's id in its store. */
  sLinkAddress: text,
  /** None: a web page. 1: an app in both stores, 2: for Android, 3: for iOS. */
  sLinkMode: maybe(id),
})
export type ExchangeLink = Read<typeof exchangeLink>

export const branch = record({
  sBranchName: text,
  sCity: text,
  sBranchAddress: text,
  sPincode: text,
  sContactPerson: text,
  /** Several numbers are separated by commas. */
  sContactNumber: text,
  sLatitude: text,
  sLongitude: text,
})
export type BranchRow = Read<typeof branch>
