import { toastservice } from '@/core/dialogs'
import type { WatchlistProfileEntry } from '@/core/records'
import { g } from '@/core/state'
import { lifecycle } from '@/platform/lifecycle'
import { closeSheetsWhenCovered, go } from '@/ui/stack'
import { isHeldByNotices } from '../public/user/landing-page'
import { confirmSession } from '../session/session-check'
import { hasConfiguration } from '../start/kept-data'

/** What a shared watchlist's link carries, encrypted. */
interface SharedLink {
  data?: WatchlistProfileEntry & { sRedirectUrl?: unknown }
}

/** The only screen that a link may open. Others could be made to show whatever the link's author wants. */
const linkedScreen = 'create-watch-list-global'

/** A link that starts the app arrives before the configuration, which holds the key to decrypt it. */
let waiting: string | undefined

export function setUpDeepLinks() {
  lifecycle.onLink((url) => {
    waiting = url
    void openWaitingLink()
  })
}

/** To be called whenever a configuration has come, and before the first screen is chosen. */
export async function openWaitingLink() {
  if (!waiting || !hasConfiguration()) return
  const url = waiting
  waiting = undefined
  await openLink(url)
}

/** Opens the shared watchlist, or keeps it until after the login. Shows a toast when the link cannot be read. */
export async function openLink(url: string) {
  // Messengers append parameters of their own, so the value ends at the next "&" or "#".
  const data = [...url.matchAll(/\bdata=([^&#]*)/g)].at(-1)?.[1]
  if (data === undefined) return
  const profile = (await readLink(data))?.data
  if (!profile || String(profile.sRedirectUrl).replace(/^\//, '') !== linkedScreen) {
    toastservice.showAtBottom('This link could not be opened. It may be incomplete.')
    return
  }
  await confirmSession()
  const isLoggedIn = g.User.OCToken !== ''
  if (!isLoggedIn) g.deepLinkLoggedOutUser = true
  g.deepLinkWatchListObj = { profile, url: linkedScreen }
  // On the login screen a former guest is still one, but without a session.
  const isGuest = g.User.isGuestUser && g.User.sessionId !== ''
  if (!isGuest && (!isLoggedIn || isHeldByNotices())) return
  go(linkedScreen, { profile })
  closeSheetsWhenCovered()
}

async function readLink(data: string): Promise<SharedLink | undefined> {
  try {
    const { TripleDESDecrypt } = await import('@/core/common/triple-des')
    const text = TripleDESDecrypt(decodeURIComponent(data))
    return JSON.parse(text) as SharedLink
  } catch {
    return undefined
  }
}
