import { Model } from '@/core/screen'
import type { AppliedChip } from '@/ui/components'
import type { AlertRow } from './alert-rows'

interface Choices {
  category?: AlertRow['category']
  alertType?: string
}

export const categories: Record<NonNullable<AlertRow['category']>, string> = { EQ: 'Equity', FAO: 'F&O' }

/** The "Sort & Filter" sheet of the price alerts, and the choices in force. */
export class AlertFilter extends Model {
  scripAlertFilterPopup = false
  /** What the sheet shows. It takes effect with "Apply". */
  choices: Choices = {}
  scripAlertFilterObject: Choices = {}

  constructor(private readonly kindOf: (row: AlertRow) => string | undefined) {
    super()
  }

  get chips(): AppliedChip[] {
    const { category, alertType } = this.scripAlertFilterObject
    const chip = (field: keyof Choices, text: string | undefined) =>
      text ? [{ text, clear: () => this.removeAlertScripFilter(field) }] : []
    return [...chip('category', category && categories[category]), ...chip('alertType', alertType)]
  }

  accepts(row: AlertRow) {
    const { category, alertType } = this.scripAlertFilterObject
    return (!category || category === row.category) && (!alertType || alertType === this.kindOf(row))
  }

  showScripAlertFilter() {
    this.choices = { ...this.scripAlertFilterObject }
    this.scripAlertFilterPopup = true
  }

  applyScripAlertFilter() {
    this.scripAlertFilterObject = { ...this.choices }
    this.scripAlertFilterPopup = false
  }

  removeAlertScripFilter(field: keyof Choices) {
    const { [field]: _, ...rest } = this.scripAlertFilterObject
    this.scripAlertFilterObject = rest
  }

  clearScripAlertFilter() {
    this.choices = {}
    this.scripAlertFilterObject = {}
    this.scripAlertFilterPopup = false
  }
}
