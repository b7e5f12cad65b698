import { toastservice } from '@/core/dialogs'
import { AnalyticsService, logError } from '@/core/log'
import { g } from '@/core/state'
import { AppsyncDbService, forgetLastUser } from '@/core/sync'
import { SocketIoServiceService } from '@/feed'
import { root } from '@/ui/stack'
import { noticesScreen } from '../screen-names'
import { atMost } from '../start/at-most'
import { keptDataIsBack } from '../start/kept-data'
import { subscribeAlerts } from './alert-hook'
import { navigatetoLandingPage } from './landing-page'
import { openPrices, setExchangeRules } from './live-channels'
import { getAddendumAndNotices, startLoads } from './loads'
import { StartPauseResume } from './pause-resume'
import { notificationSubscription } from './push-topics'
import type { LoginData, LoginResponse } from './records'
import { rememberLogin } from './saved-login'
import { fillUser } from './user-record'

/** Names this run of the app to the message socket: the time at which it began, without separators. */
export const reqId = ((now) =>
  [now.getHours(), now.getMinutes(), now.getSeconds(), now.getMilliseconds()].join(''))(new Date())

/**
 * Makes the session from an accepted login and opens its first screen. It never rejects: whom the gateway has let in
 * gets to a screen.
 */
export async function openSession(reply: LoginResponse) {
  if (await beginSession(reply)) await showFirstScreen()
}

/** True when the session stands: meanwhile the client may have left, or somebody else may have come. */
export async function beginSession(reply: LoginResponse) {
  const token = reply.data?.access_token
  if (!token) {
    toastservice.showAtBottom('Oops something went wrong. Unable to proceed.')
    return false
  }
  await setUserDetails(reply)
  if (g.User.sessionId !== token) return false
  await InitiateSocketConnection(reply)
  await bringLists()
  return g.User.sessionId === token
}

/** All that a session needs before its first screen, but for the lists. */
export async function setUserDetails({ data = {} }: LoginResponse) {
  g.IsSessionExpiredGateway = false
  fillUser(g.User, data)
  const { sessionId } = g.User
  // Before anything is loaded: what is kept of another client must not meet the data of this one.
  await keptDataIsBack()
  await forgetFormerClient(data)
  if (g.User.sessionId !== sessionId) return

  g.mfAllowed = String(data.others?.facilities.MUTUALFUND) === '1'
  await step('setExchangeRules', setExchangeRules)
  await step('openPrices', openPrices)
  await step('rememberLogin', () => rememberLogin(data))
  if (g.User.sessionId !== sessionId) return
  g.User.logonSuccessFlag = true
  for (const topic of ['MENU_SHOW_HIDE', 'MENU_DYNAMIC', 'MF_ALLOWED', 'LOGIN_SUCCESS'] as const) {
    if (topic !== 'MF_ALLOWED' || g.mfAllowed) g.pubsub.publish(topic)
  }
  StartPauseResume()
  subscribeAlerts()
  startLoads()
  void AnalyticsService.init(g.loginType)
}

/** A database that does not answer must not keep the client out, nor the former one's data in. */
async function forgetFormerClient(data: LoginData) {
  const forgetting = forgetLastUser().then(() => true)
  if (await atMost(15_000, forgetting)) return
  g.ClearGlobalObjects()
  fillUser(g.User, data)
  // It also drops the lists that will have come by then.
  void forgetting.then(AppsyncDbService.signingCognitoForTradingUser)
}

/** A step may fail and be reported; the next ones go on. */
async function step(method: string, work: () => unknown) {
  try {
    await work()
  } catch (error) {
    logError('AuthenticationService', method, error)
  }
}

/** Orders and alerts of the session arrive over this socket. */
export function InitiateSocketConnection({ data }: LoginResponse) {
  return step('InitiateSocketConnection', () =>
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
async function bringLists() {
  const { APPSyncID, watchlistProfile } = g.User
  const hasLists = [...watchlistProfile.values()].some((list) => list.sUserId === APPSyncID)
  const patience = new Promise((resolve) => setTimeout(resolve, hasLists ? 2_000 : 15_000))
  const synced = AppsyncDbService.signingCognitoForTradingUser()
  // Which push topics the client wants stands in his preferences.
  void synced.then(notificationSubscription)
  await Promise.race([synced, patience])
  g.watchlistSyncDone = true
}

/** What must be answered comes first: that screen goes on to the landing page itself. */
async function showFirstScreen() {
  const mustAnswer = g.isAddendumAndNoticeEnable && (await getAddendumAndNotices().catch(() => false))
  if (mustAnswer) root(noticesScreen)
  else await navigatetoLandingPage()
}
