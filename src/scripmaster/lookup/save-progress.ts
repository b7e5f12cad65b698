import { ref } from 'vue'
import { clsConstants } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { busy, modal } from '@/ui/overlays'
import { root } from '@/ui/stack'
import { loaderOf } from './parts-of-others'

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

/** The sheet that tells how a save gets on. It reads the code of the step from `status`; "1" is the end. */
export async function openProgress(code: string) {
  const status = ref(code)
  const sheet = await loaderOf('watchlist-status')?.()
  const opened = sheet ? modal(sheet.default, { status }, { mustAnswer: true }) : busy()
  return { status, close: () => opened.close() }
}

/** Where a saved list is seen; it must not show the old rows. */
export function showWatchlists(params?: object) {
  g.reloadWatchlist = true
  root(clsConstants.C_S_PAGE_ROUTE_WATCHLIST, params)
}

/**
 * Saves a watchlist and shows it. False when it could not be stored: then the person stays where he is, with all that
 * he has picked.
 */
export async function saveWithProgress(code: string, save: () => Promise<boolean>) {
  const progress = await openProgress(code)
  const isStored = await save().catch(() => false)
  if (isStored) {
    progress.status.value = '1'
    await pause(1000)
  }
  await progress.close()
  if (isStored) showWatchlists()
  else toastservice.showAtBottom('The watchlist could not be saved. Please try again.')
  return isStored
}
