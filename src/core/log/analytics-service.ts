import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { analytics } from '@/platform/analytics'
import { logError } from './log-services'

/** Enables analytics for the user who has just logged in, if the broker has switched them on. */
export async function init(loginType: string) {
  if (!settings.reportsAnalytics) return
  try {
    const { userId, userName, sessionId } = g.User
    await analytics.enable()
    g.isAnalyticsEnabled = true
    // If the session has ended meanwhile, `clearAnalytics` has run already and nothing would remove the user again.
    if (g.User.sessionId !== sessionId) return
    await Promise.all([
      analytics.user(userId),
      analytics.property('NAME', userName),
      analytics.event(`LOGIN_${loginType}`, { type: loginType, userID: userId }),
    ])
  } catch (error) {
    logError('AnalyticsService', 'init', error)
  }
}

export const logActivities = (eventName: string, params?: Record<string, unknown>) =>
  whenEnabled(() => analytics.event(eventName, params))

/** Called by every screen on entry: ("INDICE TICKER", "INDICE_TICKER"). */
export const setVisitedScreen = (screenName: string, nameOverride?: string) =>
  whenEnabled(() => analytics.screen(screenName, nameOverride))

/** Removes the user's id and name, and the analytics data stored on the phone. */
export async function clearAnalytics() {
  await Promise.allSettled([analytics.user(null), analytics.property('NAME', null), analytics.reset()])
}

/** Sends a report if analytics are enabled. Failures are ignored. */
function whenEnabled(report: () => Promise<void>) {
  if (g.isAnalyticsEnabled) report().catch(() => {})
}
