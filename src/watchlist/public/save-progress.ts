import { ref } from 'vue'
import { toastservice } from '@/core/dialogs'
import { safely } from '@/core/screen'
import { g } from '@/core/state'
import { modal } from '@/ui/overlays'
import { root } from '@/ui/stack'
import type { WatchlistParams } from '../watchlist.routes'
import type { Step } from '../progress/steps'
import WatchlistProgressSheet from '../progress/watchlist-progress-sheet.vue'

export const tryAgain = 'Something went wrong, Kindly Try Again'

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
  const { User } = g
  const status = ref(first)
  const sheet = modal(WatchlistProgressSheet, { status }, { mustAnswer: true })
  const saved = await safely<T | undefined>('WatchlistProgressSheet', 'save', undefined, save)
  if (saved) {
    status.value = end
    await new Promise((resolve) => setTimeout(resolve, end === '3' ? 500 : 1000))
  }
  await sheet.close()
  // The session has ended meanwhile: nothing may lead from the sign-in screen to the lists.
  if (User !== g.User) return undefined
  if (!saved) {
    // A reply that got lost says nothing about what the gateway has now.
    g.reloadWatchlist = true
    toastservice.showAtBottom(failure)
  }
  return saved
}

/** Where a changed list is seen; it must not show the old rows. */
export function showWatchlists(params: WatchlistParams = {}) {
  g.reloadWatchlist = true
  root('watchlist', params)
}
