import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { nonTransactionService } from '@/services/reference-data'
import { failed, loading, ready, type Loaded } from '@/ui/components'

/** Which version of each exchange's segment the broker runs. */
export class SegmentVersions extends Model {
  isOpen = false
  rows: Loaded<typeof g.segmentVersionNumber> = loading()

  /** Also called when the sheet is dismissed by dragging. */
  setOpen(isOpen: boolean) {
    this.isOpen = isOpen
  }

  showSegmentVersion() {
    this.isOpen = !this.isOpen
    if (this.isOpen) return this.getSegmentVersion()
  }

  /** Loaded once per launch; again only if the list was empty. */
  async getSegmentVersion() {
    if (g.segmentVersionNumber.length) this.rows = ready(g.segmentVersionNumber)
    else {
      this.rows = loading()
      this.rows = await this.load().then(ready, failed('The versions could not be loaded.'))
    }
  }

  private async load() {
    const { status, data } = await nonTransactionService.getSegmentVersionDetails()
    g.segmentVersionNumber = ((status === 'success' && data) || []).map(({ sSegmentName, sVersionNo }) => ({
      SegmentName: sSegmentName,
      VersionNo: sVersionNo,
    }))
    return g.segmentVersionNumber
  }
}
