import type { FirebaseAnalyticsPlugin } from '@capacitor-firebase/analytics'
import { nativePart, plugin } from './plugin'
import { onPhone } from './runtime'
import { simulated } from './simulated/simulated-device'

/** Reports to the analytics service what is used. In a browser the reports stay in `phone.state.analytics`. */
export interface Analytics {
  enable(): Promise<void>
  /** Null removes the id, and likewise a property. */
  user(id: string | null): Promise<void>
  property(name: string, value: string | null): Promise<void>
  event(name: string, params?: Record<string, unknown>): Promise<void>
  screen(name: string, className?: string): Promise<void>
  /** Clears the analytics data stored on the phone. */
  reset(): Promise<void>
}

const load = nativePart<'FirebaseAnalytics', FirebaseAnalyticsPlugin>('FirebaseAnalytics')

const phoneAnalytics: Analytics = {
  enable: () => plugin(load, ({ FirebaseAnalytics }) => FirebaseAnalytics.setEnabled({ enabled: true })),
  user: (userId) => plugin(load, ({ FirebaseAnalytics }) => FirebaseAnalytics.setUserId({ userId })),
  property: (key, value) =>
    plugin(load, ({ FirebaseAnalytics }) => FirebaseAnalytics.setUserProperty({ key, value })),
  event: (name, params) =>
    plugin(load, ({ FirebaseAnalytics }) => FirebaseAnalytics.logEvent({ name, params })),
  screen: (screenName, screenClassOverride) =>
    plugin(load, ({ FirebaseAnalytics }) =>
      FirebaseAnalytics.setCurrentScreen({ screenName, screenClassOverride }),
    ),
  reset: () => plugin(load, ({ FirebaseAnalytics }) => FirebaseAnalytics.resetAnalyticsData()),
}

const note = async (event: string, params?: Record<string, unknown>) => {
  simulated.analytics.push({ event, params })
  if (simulated.analytics.length > 500) simulated.analytics.shift()
}

const simulatedAnalytics: Analytics = {
  enable: () => note('enable'),
  user: (id) => note('user', { id }),
  property: (name, value) => note('property', { [name]: value }),
  event: note,
  screen: (name, className) => note('screen', { name, className }),
  reset: async () => void simulated.analytics.splice(0),
}

export const analytics: Analytics = onPhone ? phoneAnalytics : simulatedAnalytics
