import { toastservice } from '@/core/dialogs'
import { settings } from '@/core/settings'

/** True when a watchlist of scrips or funds can't take one more; the person has been told why. */
export function refusesPick(isThere: boolean, count: number) {
  const most = settings.scripsPerWatchlist
  if (isThere) toastservice.showAtBottom('Scrip already exist in watchlist.')
  else if (count >= most)
    toastservice.showAtBottom(`You Cannot add more than ${most} scrip in single profile.`)
  return isThere || count >= most
}
