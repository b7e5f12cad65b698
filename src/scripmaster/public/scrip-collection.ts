import type { ScripRow } from '@/core/database'
import { askToGoOn } from '@/core/dialogs/question'
import type { Screen } from '@/core/screen'
import { back } from '@/ui/stack'

/** What the add button of a row fills: a watchlist or an order cart that is being put together. */
export interface ScripCollection {
  name: string
  count: number
  /** Every visit begins with it, because what is stored may have changed. */
  reload(): unknown
  has(row: ScripRow): boolean
  /** `isRecent`: the row is one of the recent searches. */
  add(row: ScripRow, isRecent?: boolean): unknown
  remove(row: ScripRow): unknown
  /** Something would be lost on leaving. */
  isChanged: boolean
  question: string
  save(): unknown
}

/** Leaves a screen that fills a collection, and asks first if something would be lost. */
export async function leaveCollection({ lifespan }: Screen, collection?: ScripCollection) {
  if (!collection?.isChanged) return back()
  const isToBeSaved = await askToGoOn('Save scrip(s) ?', collection.question, ['Yes', 'No'])
  // Something else, a push message for example, may have opened or closed a screen meanwhile.
  if (lifespan.isAway) return
  if (isToBeSaved) return collection.save()
  if (isToBeSaved === false) back()
}
