import { toastservice } from '@/core/dialogs'
import { Screen } from '@/core/screen'
import { AppsyncDbService } from '@/core/sync'
import { failed, loading, ready, type Loaded } from '@/ui/components'

export type Direction = 'minus' | 'plus'

/** A percentage one higher or lower, not below 0, with two decimals. */
export const stepped = (percentage: string, direction: Direction) =>
  Math.max(0, (Number(percentage) || 0) + (direction === 'plus' ? 1 : -1)).toFixed(2)

export const reportFailedSave = () =>
  toastservice.showAtBottom('Unable to save your preferences, please try again.')

/** A screen that edits the user's preference document. It shows no defaults in place of one that it could not read. */
export abstract class PreferencesScreen extends Screen {
  form: Loaded<true> = loading()
  isSaving = false

  /** Fills the form from `g.User.userPreference`. */
  protected abstract showStored(): unknown

  async load() {
    this.form = loading()
    if (!(await AppsyncDbService.loadPreferences())) {
      this.form = failed<true>('Unable to load your preferences.')()
      return
    }
    await this.showStored()
    this.form = ready(true)
  }
}
