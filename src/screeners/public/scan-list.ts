import { g } from '@/core/state'
import type { ScreenerGroupRow } from '@/services/records'
import { nonTransactionService } from '@/services/reference-data'
import type { ScreenerPermissions } from '../screeners.routes'

/** Only derivatives have open interest, and one group is about options alone. */
export const isDerivativesGroup = ({ Category, GroupName }: ScreenerGroupRow) =>
  Category.toUpperCase() === 'OI BASED' || GroupName.toUpperCase() === 'MOST ACTIVE INDEX/STOCKS OPTIONS'

/** The groups of a list that the client may see. */
export const offeredGroups = (
  groups: readonly ScreenerGroupRow[],
  { dervAllowed }: Pick<ScreenerPermissions, 'dervAllowed'>,
) => groups.filter((group) => dervAllowed || !isDerivativesGroup(group))

/** The gateway has no results for a group that is switched off. */
const isEnabled = ({ IsEnabled = 0 }: ScreenerGroupRow) => IsEnabled >= 1

/** All enabled screener groups. They are loaded once and shared by all screens. Rejects when they can't be had. */
export async function loadScanList() {
  if (!g.scannerList.length) {
    const { status, result } = await nonTransactionService.getAppZoltScannerDetails()
    if (!status) throw new Error('The gateway refused the list of screeners')
    g.scannerList = (result ?? []).filter(isEnabled)
  }
  return g.scannerList
}
