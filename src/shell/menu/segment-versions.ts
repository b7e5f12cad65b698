import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { nonTransactionService } from '@/services/reference-data'

/** Which version of each exchange's segment the broker runs. */
export class SegmentVersions extends Model {
  isOpen = false
  segmentVersionLoading = false
  segmentVersionData: { SegmentName: string; VersionNo: string }[] = []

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
    this.segmentVersionLoading = !g.segmentVersionNumber.length
    if (this.segmentVersionLoading) await this.load().finally(() => (this.segmentVersionLoading = false))
    else this.segmentVersionData = g.segmentVersionNumber
  }

  private async load() {
    const { status, data } = await nonTransactionService.getSegmentVersionDetails()
    this.segmentVersionData = ((status === 'success' && data) || []).map(({ sSegmentName, sVersionNo }) => ({
      SegmentName: sSegmentName,
      VersionNo: sVersionNo,
    }))
    g.segmentVersionNumber = this.segmentVersionData
  }
}
