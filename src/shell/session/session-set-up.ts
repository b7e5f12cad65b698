import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { safely } from '@/core/screen'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { SocketIoServiceService } from '@/feed'
import { root } from '@/ui/stack'
import { atMost } from '../start/at-most'
import { admit } from './admission'
import { subscribeAlerts } from './alert-hook'
import { navigatetoLandingPage } from '../public/landing-page'
import { openPrices, setExchangeRules } from './live-channels'
import { getAddendumAndNotices, startLoads } from './loads'
import { StartPauseResume } from './pause-resume'
import { notificationSubscription } from './push-topics'
import type { LoginResponse } from './records'
import { rememberLogin } from './saved-login'
import { fillUser } from './user-record'

/** Names this run of the app to the message socket: the time at which it began, without separators. */
export const reqId = ((now) =>
  [now.getHours(), now.getMinutes(), now.getSeconds(), now.getMilliseconds()].join(''))(new Date())

/** The longest that a client whom the gateway has let in waits for what his first screen needs. */
const patience = 15_000

/** The client may leave, or the gateway end his session, at any moment of its set-up. */
const stands = ({ data }: LoginResponse) =>
  Boolean(data?.access_token) && g.User.sessionId === data?.access_token

/** A step may fail and be reported; the next ones go on. */
const step = (method: string, work: () => unknown) => safely('AuthenticationService', method, undefined, work)

/**
 * Makes the session from an accepted login and opens its first screen. It never rejects: whom the gateway has let in
 * gets to a screen. Notices that must be answered come first; that screen goes on to the landing page itself.
 */
export async function openSession(reply: LoginResponse) {
  if (!(await beginSession(reply))) return
  const [mustAnswer] = await Promise.all([hasNotices(), bringLists(reply)])
  if (!stands(reply)) return
  if (mustAnswer) root('addendum-and-notice')
  else await navigatetoLandingPage()
}

/** Makes the session and opens its sockets. True when it stands. */
export async function beginSession(reply: LoginResponse) {
  if (!reply.data?.access_token) {
    toastservice.showAtBottom('Oops something went wrong. Unable to proceed.')
    return false
  }
  await setUserDetails(reply)
  if (stands(reply)) void InitiateSocketConnection(reply)
  return stands(reply)
}

/** All that a session needs before its first screen, but for the lists. */
export async function setUserDetails(reply: LoginResponse) {
  const { data = {} } = reply
  if (!(await admit((user) => fillUser(user, data)))) return
  g.mfAllowed = String(g.User.ClientFacilityTemplate.getItem('MUTUALFUND')) === '1'
  step('setExchangeRules', setExchangeRules)
  step('openPrices', openPrices)
  // The first screen wants to know whether to offer the fingerprint, but a sensor that sleeps must not hold it up.
  await atMost(2000, Promise.resolve(step('rememberLogin', () => rememberLogin(data))))
  if (!stands(reply)) return
  g.User.logonSuccessFlag = true
  if (g.mfAllowed) g.pubsub.publish('MF_ALLOWED')
  for (const topic of ['MENU_SHOW_HIDE', 'MENU_DYNAMIC', 'LOGIN_SUCCESS'] as const) g.pubsub.publish(topic)
  step('StartPauseResume', StartPauseResume)
  step('subscribeAlerts', subscribeAlerts)
  step('startLoads', startLoads)
  step('analytics', () => AnalyticsService.init(g.loginType))
}

/** Orders and alerts of the session arrive over this socket. */
export async function InitiateSocketConnection({ data }: LoginResponse) {
  await step('InitiateSocketConnection', () =>
    SocketIoServiceService.initSocket({
      jToken: data?.access_token ?? '',
      jRequestID: reqId,
      messageSocket: data?.others?.messageSocket ?? '',
    }),
  )
}

/**
 * The first screen shows the client's lists, so it waits for them: briefly when the phone still has those of the last
 * login, longer when it has none. What comes later reaches the screens as "SYNC_COMPLETE".
 */
export async function bringLists(reply: LoginResponse) {
  const { APPSyncID, watchlistProfile } = g.User
  const hasLists = [...watchlistProfile.values()].some((list) => list.sUserId === APPSyncID)
  const synced = AppsyncDbService.signingCognitoForTradingUser()
  // Which push topics the client wants stands in his preferences.
  void synced.then(() => stands(reply) && notificationSubscription())
  await atMost(hasLists ? 2000 : patience, synced)
  if (stands(reply)) g.watchlistSyncDone = true
}

/** No answer in time counts as a failed question does: the notices will be there at the next login. */
const hasNotices = () =>
  g.isAddendumAndNoticeEnable && atMost(patience, getAddendumAndNotices()).catch(() => false)
