import { toastservice } from '@/core/dialogs'
import { Widget } from '@/core/screen'
import type { AlertList } from './alert-list'
import type { AlertRow } from './alert-rows'

export interface RemoveAlertsProps {
  list: AlertList
  /** The sheet is open while there are any. */
  rows: readonly AlertRow[]
  /** The toast after a failure. The sheet then stays open. */
  failure: string
}

export class RemoveAlerts extends Widget<RemoveAlertsProps, { close: []; removed: [] }> {
  isRemoving = false

  close() {
    if (!this.isRemoving) this.emit('close')
  }

  async remove() {
    if (this.isRemoving) return
    this.isRemoving = true
    const isRemoved = await this.props.list.remove(this.props.rows)
    this.isRemoving = false
    if (!isRemoved) return toastservice.showAtBottom(this.props.failure)
    this.emit('close')
    this.emit('removed')
  }
}
