import type { AlertRow } from '@/alerts/public/alert-rows'
import { Model } from '@/core/screen'
import type { AppliedChip } from '@/ui/components'
import { distinct } from '@/ui/components/filters/distinct'

interface Choices {
  category?: AlertRow['category']
  /** The watched figure: "Last Traded Price". */
  alertType?: string
}

export const categories: [value: AlertRow['category'], text: string][] = [
  ['EQ', 'Equity'],
  ['FAO', 'F&O'],
]

/** The "Sort & Filter" sheet of the price alerts, and the choices in force. */
export class AlertFilter extends Model {
  scripAlertFilterPopup = false
  /** What the sheet shows. It takes effect with "Apply". */
  choices: Choices = {}
  scripAlertFilterObject: Choices = {}

  constructor(private readonly loaded: () => readonly AlertRow[]) {
    super()
  }

  get uniqueAlert() {
    return distinct(this.loaded().map(({ watched }) => watched))
  }

  get chips(): AppliedChip[] {
    const { category, alertType } = this.scripAlertFilterObject
    const chip = (field: keyof Choices, text: string) => ({
      text,
      clear: () => this.removeAlertScripFilter(field),
    })
    return [
      ...categories.filter(([value]) => value === category).map(([, text]) => chip('category', text)),
      ...(alertType ? [chip('alertType', alertType)] : []),
    ]
  }

  accepts({ category, watched }: AlertRow) {
    const wanted = this.scripAlertFilterObject
    return (
      (!wanted.category || wanted.category === category) &&
      (!wanted.alertType || wanted.alertType === watched)
    )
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
