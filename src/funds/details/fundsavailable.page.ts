import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import type { Screens } from '@/ui/stack'
import { groupSections, limitSections, limitTotals } from './sections'

export class FundsavailablePage extends Screen<Screens['fundsavailable']> {
  /** The open section or group. */
  fundsDetailId?: number = Number(this.params.id)

  onCreate() {
    void AnalyticsService.setVisitedScreen('FUNDS AVAILABLE', 'FUNDS_AVAILABLE')
  }

  /** Undefined when nothing was handed over. */
  get sections() {
    const { groups, periodicity } = this.params
    return groups ? groupSections(groups) : periodicity && limitSections(periodicity.data)
  }

  get totals() {
    return this.params.periodicity && limitTotals(this.params.periodicity.data)
  }

  /** A second tap closes a section, but not a buying-power group. */
  showHideDiv(id: number) {
    this.fundsDetailId = id === this.fundsDetailId && !this.params.groups ? undefined : id
  }
}
