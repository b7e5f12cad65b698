import { clsConstants } from '@/core/constants'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { root } from '@/ui/stack'
import type { LandingPagePreference } from '../session/records'
import { readRecord } from '../session/stored-record'

const pages: Record<string, 'marketmain' | 'transaction' | 'portfolio'> = {
  2: clsConstants.C_S_PAGE_ROUTE_MARKETMAIN,
  3: clsConstants.C_S_PAGE_ROUTE_TRANSACTION,
  4: clsConstants.C_S_PAGE_ROUTE_PORTFOLIO,
}
const pageOf = (id: number | string) => pages[id] ?? clsConstants.C_S_PAGE_ROUTE_WATCHLIST

/**
 * Where a client begins: what a link has asked for, else the page that he has chosen, else that of the phone, else
 * the broker's choice.
 */
export async function navigatetoLandingPage() {
  if (openLinkedWatchlist()) return
  const { userId, sessionId } = g.User
  const chosen = (await preference(`_${userId}`)) ?? (await preference(''))
  if (g.User.sessionId === sessionId) root(pageOf(chosen?.pageId ?? settings.landingPage))
}

/** In an app that runs inside another one, the choice of a single client does not count. */
export async function openLandingPageOfPhone() {
  root(pageOf((await preference(''))?.pageId ?? settings.landingPage))
}

/** The storage may fail; then the client still has to begin somewhere. */
async function preference(suffix: string) {
  const key = clsConstants.LOCAL_STORAGE_USER_PREFERRED_LANDING_PAGE + suffix
  try {
    return readRecord<LandingPagePreference>(await LocalStorageService.getItem(key))
  } catch (error) {
    logError('AuthenticationService', 'navigatetoLandingPage', error)
    return undefined
  }
}

/** The shared watchlist that a link has asked for while nobody could see it. */
export function openLinkedWatchlist() {
  const link = g.deepLinkWatchListObj
  if (link) root(link.url, { profile: link.profile })
  return link !== undefined
}
