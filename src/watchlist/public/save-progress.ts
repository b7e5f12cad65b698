import { ref } from 'vue'
import { toastservice } from '@/core/dialogs'
import { safely } from '@/core/screen'
import { g } from '@/core/state'
import { modal } from '@/ui/overlays'
import { root } from '@/ui/stack'
import type { Step } from '../progress/steps'
import WatchlistProgressSheet from '../progress/watchlist-progress-sheet.vue'
import type { WatchlistParams } from '../watchlist.routes'

export const tryAgain = 'Something went wrong, Kindly Try Again'

interface Options {
  /** The step that is shown when the save has succeeded. */
  end?: Step
  /** The toast that is shown when it has failed. A function is asked then. */
  failure?: string | (() => string)
}

/**
 * Runs `save` while the progress sheet is shown, and returns its result. If `save` rejects or returns a falsy value,
 * the user gets a toast and stays on the screen.
 */
export async function saveWithProgress<T>(
  first: Step,
  save: () => Promise<T>,
  { end = '1', failure = tryAgain }: Options = {},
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
  // The session has ended meanwhile: the caller must not navigate away from the sign-in screen.
  if (User !== g.User) return undefined
  if (!saved) toastservice.showAtBottom(typeof failure === 'string' ? failure : failure())
  return saved
}

/** Opens the watchlist screen anew. */
export const showWatchlists = (params: WatchlistParams = {}) => root('watchlist', params)
