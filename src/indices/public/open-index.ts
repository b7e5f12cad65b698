import { clsScripKey } from '@/core/records'
import { indexDetailsScreen } from '../indices.routes'

/** The fields that identify an index. */
export type IndexRef = {
  nToken: string | number
  /** The app's own segment id. */
  nMarketSegmentId: number
  sIndexDesc: string
}

/** The key under which the feed knows an index. */
export function indexKeyOf({ nMarketSegmentId, nToken, sIndexDesc }: IndexRef) {
  return Object.assign(new clsScripKey(nMarketSegmentId, nToken), { isIndex: true, sIndexDesc })
}

/** Opens an index's screen, on its constituents unless another tab is given. */
export function openIndexDetails(
  { nToken, nMarketSegmentId, sIndexDesc }: IndexRef,
  optionfuture?: 'OptionChain' | 'Futures',
) {
  indexDetailsScreen.go(JSON.stringify({ nToken, nMarketSegmentId, sIndexDesc }), { optionfuture })
}
