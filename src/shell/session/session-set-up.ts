import { markRaw } from 'vue'
import { toastservice } from '@/core/dialogs'
import { HttpService } from '@/core/http'
import { AnalyticsService, logError } from '@/core/log'
import { g } from '@/core/state'
import { AppsyncDbService, forgetLastUser } from '@/core/sync'
import { clsExchManager } from '@/exchange'
import { SocketIoServiceService } from '@/feed'
import { subscribeAlerts } from './alert-hook'
import { showFirstScreen } from './landing-page'
import { startLoads } from './loads'
import { StartPauseResume } from './pause-resume'
import { notificationSubscription } from './push-topics'
import type { LoginResponse } from './records'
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
  const token = reply.data?.access_token
  if (!token) return toastservice.showAtBottom('Oops something went wrong. Unable to proceed.')
  await setUserDetails(reply)
  // Meanwhile the client may have left, or somebody else may have come.
  if (g.User.sessionId !== token) return
  InitiateSocketConnection(reply)
  await bringLists()
  if (g.User.sessionId === token) await showFirstScreen()
}

/** All that a session needs before its first screen, but for the lists. */
export async function setUserDetails({ data = {} }: LoginResponse) {
  g.IsSessionExpiredGateway = false
  fillUser(g.User, data)
  const { sessionId } = g.User
  // Before anything is loaded: what is kept of another client must not meet the data of this one.
  await forgetLastUser()
  if (g.User.sessionId !== sessionId) return

  g.mfAllowed = String(data.others?.facilities.MUTUALFUND) === '1'
  await step('ExchManager', setExchangeRules)
  await step('rememberLogin', () => rememberLogin(data))
  if (g.User.sessionId !== sessionId) return
  g.User.logonSuccessFlag = true
  for (const topic of ['MENU_SHOW_HIDE', 'MENU_DYNAMIC', 'MF_ALLOWED', 'LOGIN_SUCCESS'] as const) {
    if (topic !== 'MF_ALLOWED' || g.mfAllowed) g.pubsub.publish(topic)
  }
  StartPauseResume()
  subscribeAlerts()
  startLoads()
  void notificationSubscription()
  void AnalyticsService.init(g.loginType)
}

/** The order rules follow the rights in the user record, so each login and each guest gets new ones. */
export function setExchangeRules() {
  g.ExchManager = markRaw(new clsExchManager(HttpService, null))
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
  void step('InitiateSocketConnection', () =>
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
  await Promise.race([AppsyncDbService.signingCognitoForTradingUser(), patience])
  g.watchlistSyncDone = true
}
