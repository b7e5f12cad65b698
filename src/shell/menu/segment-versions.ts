import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { nonTransactionService } from '@/services/reference-data'

/** Which version of each exchange's segment the broker runs. */
export class SegmentVersions extends Model {
  isOpen = false
  segmentVersionLoading = false
  segmentVersionData: { SegmentName: string; VersionNo: string }[] = []

  /** The sheet may also be dragged away. */
  setOpen(isOpen: boolean) {
    this.isOpen = isOpen
  }

  showSegmentVersion() {
    this.isOpen = !this.isOpen
    if (this.isOpen) return this.getSegmentVersion()
  }

  /** Asked once per launch, unless there were none. */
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
