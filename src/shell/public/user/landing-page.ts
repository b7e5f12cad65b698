import { clsConstants } from '@/core/constants'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { current, root } from '@/ui/stack'
import type { LandingPagePreference } from '../../session/records'
import { readRecord } from '../../session/saved/stored-record'

const pages: Record<string, 'marketmain' | 'transaction' | 'portfolio'> = {
  2: clsConstants.C_S_PAGE_ROUTE_MARKETMAIN,
  3: clsConstants.C_S_PAGE_ROUTE_TRANSACTION,
  4: clsConstants.C_S_PAGE_ROUTE_PORTFOLIO,
}
const pageOf = (id: number | string) => pages[id] ?? clsConstants.C_S_PAGE_ROUTE_WATCHLIST

/** The screen on which the client has logged in. The notices or the landing page will replace it. */
let entrance: typeof current.value

/** To be called when a session begins. */
export const holdUntilLanding = () => void (entrance = current.value)

/**
 * True from a login until its notices are answered, or known to be none. They cannot be skipped, so whatever else wants
 * to open a screen then has to wait for the landing page.
 */
export const isHeldByNotices = () =>
  current.value === entrance || current.value?.name === 'addendum-and-notice'

/** The client for whom tapped messages and links wait, or "" when they are for whoever logs in. */
let waitsFor = ''

/** Forgets what waits for another client. What is tapped now waits for this one. */
export function keepOnlyFor(userId: string) {
  if (waitsFor && waitsFor !== userId) {
    g.deepLinkWatchListObj = g.pushOEObj = undefined
    g.deepLinkLoggedOutUser = false
    g.pushRedirectState = ''
  }
  waitsFor = userId
}

/**
 * Opens the first screen after a login: a linked watchlist, else the landing page chosen by the user, else the one
 * stored for the device, else the broker's default.
 */
export async function navigatetoLandingPage() {
  const { userId, sessionId } = g.User
  keepOnlyFor(userId)
  // This client's landing page opens the rest.
  waitsFor = ''
  const chosen = (await preference(`_${userId}`)) ?? (await preference(''))
  // A link may have come meanwhile.
  if (g.User.sessionId !== sessionId || openLinkedWatchlist()) return
  root(pageOf(chosen?.pageId ?? settings.landingPage))
}

/** Opens the landing page that the user has chosen, else the watchlist. */
export async function openPreferredPage() {
  const chosen = (await preference(`_${g.User.userId}`)) ?? (await preference(''))
  root(pageOf(chosen ? chosen.pageId || settings.landingPage : ''))
}

/** Inside a host app, the per-user choice is ignored. */
export async function openLandingPageOfPhone() {
  root(pageOf((await preference(''))?.pageId ?? settings.landingPage))
}

/** A storage failure counts as no preference, so that a first screen still opens. */
async function preference(suffix: string) {
  const key = clsConstants.LOCAL_STORAGE_USER_PREFERRED_LANDING_PAGE + suffix
  try {
    return readRecord<LandingPagePreference>(await LocalStorageService.getItem(key))
  } catch (error) {
    logError('AuthenticationService', 'navigatetoLandingPage', error)
    return undefined
  }
}

/** Opens the shared watchlist of a link that arrived before the login. Returns false if there is none. */
export function openLinkedWatchlist() {
  const link = g.deepLinkWatchListObj
  if (link) root(link.url, { profile: link.profile })
  return link !== undefined
}
