import { ref } from 'vue'
import { toastservice } from '@/core/dialogs'
import { safely } from '@/core/screen'
import { g } from '@/core/state'
import { modal } from '@/ui/overlays'
import { root } from '@/ui/stack'
import { watchlist, type WatchlistParams } from '../watchlist.routes'
import type { Step } from './steps'
import WatchlistStatusComponent from './watchlist-status.component.vue'

export const tryAgain = 'Something went wrong, Kindly Try Again'

/** The sheet that tells how a save gets on; `status` is the step, "1" the end. */
export function openProgress(first: Step) {
  const status = ref<string>(first)
  const { close } = modal(WatchlistStatusComponent, { status }, { mustAnswer: true })
  return { status, close: () => close() }
}

interface Told {
  /** The step that the end is told by. */
  end?: Step
  /** What the person is told when it did not work. */
  failure?: string
}

/**
 * Runs a save under the sheet. The answer is what the save gives; when it gives nothing, false, or fails, the person
 * has been told and is where he was.
 */
export async function saveWithProgress<T>(
  first: Step,
  save: () => Promise<T>,
  { end = '1', failure = tryAgain }: Told = {},
) {
  const progress = openProgress(first)
  const saved = await safely<T | undefined>('WatchlistStatusComponent', 'save', undefined, save)
  if (saved) {
    progress.status.value = end
    await new Promise((resolve) => setTimeout(resolve, 1000))
  }
  await progress.close()
  if (!saved) toastservice.showAtBottom(failure)
  return saved
}

/** Where a changed list is seen; it must not show the old rows. */
export function showWatchlists(params: WatchlistParams = {}) {
  g.reloadWatchlist = true
  root(watchlist, params)
}
