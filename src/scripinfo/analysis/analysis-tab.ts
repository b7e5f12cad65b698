import type { clsScripDetail } from '@/core/records'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { hidesCompany } from '../screen/tabs'

export interface AnalysisProps {
  scrip: clsScripDetail
  shown: boolean
  /** Has no moving averages. */
  isComCurScrip?: boolean
}

export type AnalysisView = 'technical' | 'fundamental'

/** The two views of a scrip's analysis. A view is made when it is first shown, and keeps what it has loaded. */
export class AnalysisTab extends Widget<AnalysisProps> {
  readonly isGuestMode = g.User.isGuestUser
  readonly hasFundamentals = settings.corporateDataMode !== 0
  analyticMode: AnalysisView = 'technical'
  hasOpened: Record<AnalysisView, boolean> = { technical: this.props.shown, fundamental: false }

  onCreate() {
    this.observe(
      () => this.props.shown,
      (shown) => shown && this.analyticChange('technical'),
    )
  }

  get options() {
    return [
      { value: 'technical', text: 'Technical' },
      { value: 'fundamental', text: 'Fundamental', disabled: hidesCompany(this.props.scrip) },
    ] as const
  }

  analyticChange(view: AnalysisView) {
    this.analyticMode = view
    this.hasOpened[view] = true
  }

  isShown(view: AnalysisView) {
    return this.props.shown && this.analyticMode === view
  }
}

/** The two lower levels of the broker's corporate data lack some of the sections. */
export const hasAllSections = () => ![0, 1].includes(settings.corporateDataMode)
