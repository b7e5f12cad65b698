/*
 * Loads the broker's branches when the page is created and offers them for calling or finding on a
 * map. The rows are held in a load state that a getter filters by city when it is read. The full
 * list stays untouched, so clearing the search brings it back without another request.
 */
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { browser } from '@/platform/browser'
import { phoneKind } from '@/platform/runtime'
import type { BranchRow } from '@/services/records'
import { nonTransactionService } from '@/services/reference-data'
import { openContact } from '@/shell/public/broker/contact'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import type { Screens } from '@/ui/stack'

export type Branch = BranchRow & { id: number; contactArray: string[] }

/**
 * The id is the row's index in the unfiltered reply, so it does not shift while searching. A
 * contact field such as '111, 222,' becomes ['111', '222']; the blank after the last comma is
 * dropped.
 */
const branchOf = (row: BranchRow, id: number): Branch => ({
  ...row,
  id,
  contactArray: row.sContactNumber
    .split(',')
    .map((number) => number.trim())
    .filter(Boolean),
})

/** The broker's numbers, and its branches by city. */
export class BranchListPage extends Screen<Screens['branch-list']> {
  readonly contactUs = this.params.contactUs ?? []
  filterTerm = ''
  /** The branch whose numbers are shown. */
  selectedCallUs?: Branch
  showContactUsPopUp = false
  private branches: Loaded<Branch[]> = loading()

  onCreate() {
    void AnalyticsService.setVisitedScreen('Contact Us', 'BRANCH_LIST')
    return this.getBranchDetails()
  }

  /** The branches whose city contains the search text. Blanks alone are no search. */
  get branchList(): Loaded<Branch[]> {
    const { data } = this.branches
    if (!data || !this.filterTerm.trim()) return this.branches
    const wanted = this.filterTerm.toUpperCase()
    return {
      ...this.branches,
      data: data.filter(({ sCity }) => sCity.toUpperCase().includes(wanted)),
    }
  }

  async getBranchDetails() {
    this.branches = loading()
    try {
      const { status, result } = await nonTransactionService.getBranchDetails()
      // Sends a refusal through the same catch as a failed request, so both show one message.
      if (!status) throw new Error('The gateway refused the branches.')
      this.branches = ready((result ?? []).map(branchOf))
    } catch {
      this.branches = failed<Branch[]>('The branches could not be loaded.')()
    }
  }

  callUs(branch: Branch) {
    const [number, ...others] = branch.contactArray
    // A single number is dialled at once. With several numbers, or none, the popup opens instead.
    if (number && !others.length) return this.showPhoneDialer(number)
    this.selectedCallUs = branch
    this.showContactUsPopUp = true
  }

  showPhoneDialer(value: string) {
    return openContact({ type: 'tel', value })
  }

  /** iOS has no map app for "geo:" addresses. */
  locateUs({ sLatitude, sLongitude, sBranchAddress }: Branch) {
    const place = `${sLatitude},${sLongitude}`
    // An address may hold characters such as & or #, which would otherwise cut the query short.
    const query = encodeURIComponent(sBranchAddress)
    return browser.openOutside(
      phoneKind === 'ios' ? `https://maps.apple.com/?ll=${place}&q=${query}` : `geo:${place}?q=${query}`,
    )
  }
}
