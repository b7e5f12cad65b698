import { CommonMethods } from '@/core/common'
import type { WatchlistProfileEntry } from '@/core/records'
import { g } from '@/core/state'
import { lifecycle } from '@/platform/lifecycle'
import { go } from '@/ui/stack'
import { hasConfiguration } from '../start/kept-data'

/** What a shared watchlist's link carries, encrypted. */
interface SharedLink {
  data?: WatchlistProfileEntry & { sRedirectUrl?: unknown }
}

/** The one screen to which a link may lead: others would show whatever the link's author wants. */
const linkedScreen = 'create-watch-list-global'

/** The link that started the app comes before the configuration, which has the key to it. */
let waiting: string | undefined

export function setUpDeepLinks() {
  lifecycle.onLink((url) => {
    waiting = url
    openWaitingLink()
  })
}

/** To be called whenever a configuration has come, and before the first screen is chosen. */
export function openWaitingLink() {
  if (!waiting || !hasConfiguration()) return
  const url = waiting
  waiting = undefined
  openLink(url)
}

/** Opens the shared watchlist at once, or keeps it for the moment when there is somebody who can see it. */
export function openLink(url: string) {
  const profile = readLink(url)?.data
  if (!profile || String(profile.sRedirectUrl).replace(/^\//, '') !== linkedScreen) return
  const isLoggedIn = g.User.OCToken !== ''
  if (!isLoggedIn) g.deepLinkLoggedOutUser = true
  g.deepLinkWatchListObj = { profile, url: linkedScreen }
  if (isLoggedIn || g.User.isGuestUser) go(linkedScreen, { profile })
}

function readLink(url: string): SharedLink | undefined {
  const at = url.lastIndexOf('data=')
  if (at < 0) return undefined
  try {
    const text = CommonMethods.TripleDESDecrypt(decodeURIComponent(url.slice(at + 'data='.length)))
    return JSON.parse(text) as SharedLink
  } catch {
    return undefined
  }
}
