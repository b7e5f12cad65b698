/*
 * Holds two sets of choices, at most one value per field: a draft that the sheet edits and the set
 * in force. Opening the sheet copies the set in force into the draft, and applying copies it back,
 * so a draft that is closed without applying changes nothing. The chips and the test for a row
 * read only the set in force.
 */
import { Model } from '@/core/screen'
import { CamelCasePipe } from '@/core/widgets'
import type { AppliedChip } from '@/ui/components'
import { distinct } from '@/ui/components/filters/distinct'
import type { Recommendation } from './recommendation'

type Field = 'transactionType' | 'recommendationType' | 'recoTags'
type Choices = Partial<Record<Field, string>>

const fields: Record<Field, { heading: string; chip: string; of: (one: Recommendation) => string }> = {
  transactionType: { heading: 'Order', chip: 'Order : ', of: ({ transactionType }) => transactionType },
  recommendationType: {
    heading: 'Recommendation type',
    chip: 'Recommendation type : ',
    // Goes by the first step alone, so a recommendation without steps counts as a single scrip.
    of: ({ steps }) => (steps[0]?.cartId ? 'Order Cart' : 'Single Scrip'),
  },
  recoTags: { heading: 'Broker Tags', chip: 'Broker Tags: ', of: ({ tag }) => tag },
}
const names = Object.keys(fields) as Field[]

/** The "Sort & Filter" sheet of the recommendations, and the choices in force. */
export class RecoFilter extends Model {
  recoFilterPopup = false
  /** What the sheet shows. It takes effect with "Apply". */
  choices: Choices = {}
  recoFilterObject: Choices = {}

  /**
   * Takes a function because RecommendationList builds the filter before its pages exist.
   */
  constructor(private readonly loaded: () => readonly Recommendation[]) {
    super()
  }

  get sections() {
    const rows = this.loaded()
    return names
      .map((field) => ({
        field,
        heading: fields[field].heading,
        values: distinct(rows.map(fields[field].of)),
      }))
      .filter(({ values }) => values.length)
  }

  get isFilterApply() {
    return this.chips.length > 0
  }

  get chips(): AppliedChip[] {
    return names.flatMap((field) => {
      const value = this.recoFilterObject[field]
      if (!value) return []
      const text = fields[field].chip + CamelCasePipe(value)
      return { text, clear: () => this.removeRecoFilter(field) }
    })
  }

  /**
   * A row must match every field that has a choice. RecommendationList passes this method on
   * without its object, so it has to work when called that way.
   */
  accepts(one: Recommendation) {
    return names.every((field) => {
      const wanted = this.recoFilterObject[field]
      return !wanted || fields[field].of(one) === wanted
    })
  }

  showRecoFilter() {
    this.choices = { ...this.recoFilterObject }
    this.recoFilterPopup = true
  }

  setRecoFilter(field: Field, value: string) {
    this.choices[field] = value
  }

  applyRecoSortFilter() {
    this.recoFilterObject = { ...this.choices }
    this.recoFilterPopup = false
  }

  /**
   * The draft is left alone, since showRecoFilter copies it afresh.
   */
  removeRecoFilter(field: Field) {
    const { [field]: _, ...rest } = this.recoFilterObject
    this.recoFilterObject = rest
  }

  clearRecoFilter() {
    this.choices = {}
    this.recoFilterObject = {}
    this.recoFilterPopup = false
  }
}
