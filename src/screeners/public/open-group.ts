import type { ScreenerGroupRow } from '@/services/records'
import {
  bulkBlockScreen,
  institutionsScreen,
  mergersScreen,
  premiumScreen,
  resultsScreen,
  type ScreenerParam,
  type SegmentNumber,
} from '../screeners.routes'
import { firstSegment, screenerPermissions } from './permissions'
import { isDerivativesGroup } from './scan-list'

type Opener = (param: ScreenerParam) => void

/** The groups that have a screen of their own, by their names in capitals. */
const openers = new Map<string, Opener>([
  ['FII/DII/MF ACTIVITY', (param) => institutionsScreen.go(param)],
  ['BULK/BLOCK DEALS', (param) => bulkBlockScreen.go(param)],
  ['MERGER & ACQUISITION', (param) => mergersScreen.go(param)],
  ['PREMIUM / DISCOUNT', (param) => premiumScreen.go(param)],
])

/** Opens the screen of a screener group. `segment` is the one that the caller's screen has selected, if any. */
export function openGroup(group: ScreenerGroupRow, segment?: SegmentNumber) {
  const allowed = screenerPermissions()
  const segSelcted = isDerivativesGroup(group) ? 2 : (segment ?? firstSegment(allowed))
  const open = openers.get(group.GroupName.toUpperCase()) ?? ((param) => resultsScreen.go(param))
  open({ ...allowed, segSelcted, scannerItem: group })
}
