import { atMost } from '@/core/at-most'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { safely } from '@/core/screen'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { SocketIoServiceService } from '@/feed'
import { root } from '@/ui/stack'
import { renewScripMaster } from '../initialize/scrip-database'
import { holdUntilLanding, navigatetoLandingPage } from '../public/user/landing-page'
import { admit } from './admission'
import { subscribeAlerts } from './alert-hook'
import { takeChartSource } from './chart-source'
import { openPrices, setExchangeRules } from './live-channels'
import { getAddendumAndNotices, startLoads } from './loads'
import { StartPauseResume } from './pause-resume'
import { notificationSubscription } from './push-topics'
import type { LoginResponse } from './records'
import { rememberLogin } from './saved/saved-login'
import { fillUser } from './user-record'

/** Identifies this run of the app to the message socket: its start time without separators. */
export const reqId = ((now) =>
  [now.getHours(), now.getMinutes(), now.getSeconds(), now.getMilliseconds()].join(''))(new Date())

/** The longest wait, after a successful login, for the data that the first screen needs. */
const firstScreenTimeout = 20_000

/** True while the session of this reply is the current one. It can end at any moment of its set-up. */
const isActive = ({ data }: LoginResponse) =>
  Boolean(data?.access_token) && g.User.sessionId === data?.access_token

/** Runs one step of the set-up. A failure is logged and does not stop the later steps. */
const step = (method: string, work: () => unknown) => safely('AuthenticationService', method, undefined, work)

/**
 * Creates the session from an accepted login and opens its first screen. Never rejects, so that a logged-in user always
 * reaches a screen. Unanswered notices come first; their screen continues to the landing page.
 */
export async function openSession(reply: LoginResponse) {
  if (!(await beginSession(reply))) return
  const [mustAnswer] = await Promise.all([hasNotices(), syncWatchlists(reply)])
  if (!isActive(reply)) return
  if (mustAnswer) root('addendum-and-notice')
  else await navigatetoLandingPage()
}

/** Creates the session and opens its sockets. Returns true when the session is active afterwards. */
export async function beginSession(reply: LoginResponse) {
  if (!reply.data?.access_token) {
    toastservice.showAtBottom('Oops something went wrong. Unable to proceed.')
    return false
  }
  holdUntilLanding()
  await setUserDetails(reply)
  if (isActive(reply)) void InitiateSocketConnection(reply)
  return isActive(reply)
}

/** Sets up everything that the first screen needs, except the watchlists. */
export async function setUserDetails(reply: LoginResponse) {
  const { data } = reply
  if (!data || !(await admit((user) => fillUser(user, data)))) return
  g.mfAllowed = String(g.User.ClientFacilityTemplate.getItem('MUTUALFUND')) === '1'
  step('setExchangeRules', setExchangeRules)
  step('openPrices', openPrices)
  // The first screen needs to know whether to offer fingerprint login, but a slow sensor must not delay it.
  await atMost(2000, Promise.resolve(step('rememberLogin', () => rememberLogin(data))))
  if (!isActive(reply)) return
  g.User.logonSuccessFlag = true
  if (g.mfAllowed) g.pubsub.publish('MF_ALLOWED')
  for (const topic of ['MENU_SHOW_HIDE', 'MENU_DYNAMIC', 'LOGIN_SUCCESS'] as const) g.pubsub.publish(topic)
  step('StartPauseResume', StartPauseResume)
  step('subscribeAlerts', subscribeAlerts)
  step('takeChartSource', takeChartSource)
  step('startLoads', startLoads)
  step('renewScripMaster', renewScripMaster)
  step('analytics', () => AnalyticsService.init(g.loginType))
}

/** Orders and alerts of the session arrive over this socket. */
export async function InitiateSocketConnection({ data }: LoginResponse) {
  if (!data) return
  const { access_token: jToken, others } = data
  await step('InitiateSocketConnection', () =>
    SocketIoServiceService.initSocket({ jToken, jRequestID: reqId, messageSocket: others.messageSocket }),
  )
}

/**
 * Syncs the user's watchlists and waits for them: briefly when the phone has a copy, longer when it has none. A later
 * result reaches the screens as "SYNC_COMPLETE".
 */
export async function syncWatchlists(reply: LoginResponse) {
  const { APPSyncID, watchlistProfile } = g.User
  const hasLists = [...watchlistProfile.values()].some((list) => list.sUserId === APPSyncID)
  const synced = AppsyncDbService.signingCognitoForTradingUser()
  // The chosen push topics are part of the synced preferences.
  void synced.then(() => isActive(reply) && notificationSubscription())
  const isSynced = await atMost(hasLists ? 2000 : firstScreenTimeout, synced)
  if (!isActive(reply)) return
  g.watchlistSyncFailed = !isSynced
  g.watchlistSyncDone = true
}

/** A timeout or failure counts as no notices; they are shown at the next login instead. */
const hasNotices = () =>
  g.isAddendumAndNoticeEnable && atMost(firstScreenTimeout, getAddendumAndNotices()).catch(() => false)
