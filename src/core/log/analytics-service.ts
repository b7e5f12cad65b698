import { g } from '@/core/state'
import { analytics } from '@/platform/analytics'
import { settings } from '@/core/settings'
import { logError } from './log-services'

/** Switches the reports on for the person who has just logged in, when the broker wants them. */
export async function init(loginType: string) {
  if (!settings.reportsAnalytics) return
  try {
    const { userId, userName } = g.User
    await analytics.enable()
    g.isAnalyticsEnabled = true
    await analytics.user(userId)
    await analytics.property('NAME', userName)
    await analytics.event(`LOGIN_${loginType}`, { type: loginType, userID: userId })
  } catch (error) {
    logError('AnalyticsService', 'init', error)
  }
}

export const logActivities = (eventName: string, params?: Record<string, unknown>) =>
  whenEnabled(() => analytics.event(eventName, params))

/** Every screen says so when it is entered: ("INDICE TICKER", "INDICE_TICKER"). */
export const setVisitedScreen = (screenName: string, nameOverride?: string) =>
  whenEnabled(() => analytics.screen(screenName, nameOverride))

export const clearAnalytics = () => analytics.reset().catch(() => {})

/** Nobody waits for these reports, and one that fails is not missed. */
function whenEnabled(report: () => Promise<void>) {
  if (g.isAnalyticsEnabled) report().catch(() => {})
}
